/*
 * Serves the help orders: a list, two views of a single order and the actions that move it on. The
 * endpoints turn the field names and texts of the app into the arguments that the functions of
 * `world/helpOrders` take, and leave the changes to them. Each action goes through `act`, which
 * finds the order and runs the change inside `handOn`. The control page uses the same way to let a
 * colleague agree to an order.
 */
import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { helpStateMap } from '@/common/constant/assist'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { handOn } from '../decisions'
import { missing, paged } from '../envelope'
import {
  auditHelp,
  cancelHelp,
  confirmHelp,
  handleHelp,
  helpersOf,
  helpState,
  helpView,
  supplyHelp,
  type Handling,
  type HelpOrder,
} from '../world/helpOrders'
import type { User } from '../world'

/** Repair teams ask the park's operators for help. */
export function helpOrders({ world, serve, control }: Backend) {
  // Text that isn't a number becomes NaN, equals no id and so ends as missing.
  const find = (id: unknown) => world.helpOrders.find(order => order.id === Number(id)) ?? missing('协助单')

  serve(api.queryAssistList, ({ sent }) => {
    const found = world.helpOrders.filter(({ state }) => !sent.state || state === Number(sent.state))
    // This endpoint is sent `page` and `limit`, which are renamed to what `paged` is given
    // elsewhere.
    return paged(
      found.map(order => helpView(world, order)),
      { current: sent.page, size: sent.limit },
    )
  })
  serve(api.assistDetail, ({ sent }) => helpView(world, find(sent.id)))
  serve(api.assistInfo, ({ sent }) => {
    const { handling, assistants } = find(sent.orderHelpId)
    // The spread comes after `num`, so a recorded handling replaces the −1, which remains as long
    // as there is none.
    return { num: -1, ...handling, helpUser: assistants, outRepairManInfoVOS: assistants }
  })

  const act = (user: User, id: unknown, run: (order: HelpOrder) => void) => {
    // The lookup stands outside the callback, so an unknown id fails before `handOn` is called.
    const order = find(id)
    handOn(world, user, () => run(order))
  }
  serve(api.assistVia, ({ user, sent: { orderHelpId, ...answer } }) =>
    act(user, orderHelpId, order => confirmHelp(world, order, user, answer)),
  )
  // A refusal is the same step as a confirmation, only with a reason in place of the answer.
  serve(api.assistRefuse, ({ user, sent }) =>
    act(user, sent.orderHelpId, order => confirmHelp(world, order, user, { refusal: sent.confirmRefuse })),
  )
  serve(api.assistDeal, ({ user, sent }) => {
    const { price, num, money, picFiles, videoFiles, remark } = sent
    const { projectName, supplierName, supplierPhone, repUserId, outRepairManBackForms } = sent
    // An empty `num` must be caught before the conversion, since `Number('')` is 0. It becomes −1,
    // the value that `assistInfo` also gives for an order without handling.
    const handling: Handling = {
      projectName,
      supplierName,
      supplierPhone,
      price: Number(price),
      money: Number(money),
      num: num === '' ? -1 : Number(num),
      confirmRemark: remark,
      fileImages: picFiles,
      fileVideos: videoFiles,
      repUserId,
      outRepairManBackForms,
    }
    act(user, sent.orderHelpId, order => handleHelp(world, order, user, handling))
  })
  serve(api.assistCancel, ({ user, sent }) => act(user, sent.orderHelpId, cancelHelp))
  // Any status other than approved counts as disagreement.
  serve(api.assistAudit, ({ user, sent }) =>
    act(user, sent.orderHelpId, order =>
      auditHelp(world, order, user, {
        agrees: Number(sent.approveStatus) === approveStatusEnu.approved,
        remark: sent.remark,
        taskId: sent.taskId,
      }),
    ),
  )
  serve(api.assistSupply, ({ user, sent }) =>
    act(user, sent.orderHelpId, order => supplyHelp(world, order, user, sent)),
  )

  // Looked up anew at each call, so it follows the current users. The `!` requires that there is
  // at least one helper.
  const colleague = () => helpersOf(world.users).at(-1)!

  control({
    key: 'helpOrders',
    title: '协助单',
    render: () =>
      table(
        ['协助单', '申请人', '原因', '状态', ''],
        world.helpOrders.map(({ id, num, applicant, reason, state }) => [
          num,
          applicant.realName!,
          reason,
          helpStateMap.label(state)!.title,
          state === helpState.auditing ? actionButton('helpOrders/agree', '同意', { id }) : '',
        ]),
      ),
    actions: {
      agree({ id }) {
        // The colleague is both the user who acts and the one whose audit is recorded.
        act(colleague(), id, order => auditHelp(world, order, colleague(), { agrees: true }))
        return '已同意'
      },
    },
  })
}
