/*
 * Serves the spares and stock documents of the warehouses, and offers buttons on the control page
 * that play the keeper. A document begins with a request to take spares out or bring them back, is
 * then decided on, and is finally carried out by scanning. Steps on an existing document run
 * through moveOn, whether they come from the app or from a button, so both have the same effects
 * on the world. Lists are filtered first, then cut to one page, and only then shaped for the
 * answer.
 */
import { html } from 'hono/html'
import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { stateInMap, stateOutMap, stockKinds } from '@/common/constant/warehouse'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { handOn } from '../decisions'
import { missing, paged, refuse } from '../envelope'
import type { User } from '../world'
import { company } from '../world/company'
import { followStock } from '../world/purchaseGoods'
import { categoriesIn } from '../world/spareCategories'
import { maySee } from '../world/users'
import {
  carryOut,
  contentOf,
  decideMove,
  documentView,
  findSpares,
  goodsOf,
  lineView,
  requestMove,
  scanAll,
  spareView,
  stockLine,
  stockSources,
  stockState,
  withdrawMove,
  type Scanned,
  type WarehouseDocument,
} from '../world/warehouse'
import { fillWarehouse } from '../world/warehouseSeeds'

type Kind = WarehouseDocument['kind']
/** The app says 0 for stock-in and 1 for stock-out, under several names. */
const kindOf = (recordType: unknown): Kind => (Number(recordType) === stockKinds.in.recordType ? 'in' : 'out')

/**
 * The warehouses of the park. Operators run them; the people of the company see the same spares and documents, take
 * spares out and read what has moved for them.
 */
export function warehouse({ world, control, serve }: Backend) {
  /** Whoever runs the warehouses, or is served by them. */
  const isServed = (user: User) => maySee(user, company)
  // Someone who is not served gets an empty list, not a refusal. Locations are left out here
  // because they have a call of their own.
  const housesFor = (user: User) =>
    (isServed(user) ? world.warehouses : []).map(({ warehouseId, warehouseName }) => ({
      warehouseId,
      warehouseName,
    }))
  // Ids may come as text or number. One that is not numeric becomes NaN, which equals nothing, and
  // so ends in missing like an unknown id.
  const findHouse = (id: unknown) =>
    world.warehouses.find(({ warehouseId }) => warehouseId === Number(id)) ?? missing('备件库')

  serve([api.querySpareTabsList, api.getHouses], ({ user }) => housesFor(user))
  serve(
    [api.queryLocationOptions, api.fetchAdminLocationTreeByWarehouseId, api.fetchLocationTreeByWarehouseId],
    ({ sent }) => findHouse(sent.warehouseId).locations,
  )

  /* Spares */

  const findSpare = (id: unknown) =>
    world.storedSpares.find(({ productId }) => productId === Number(id)) ?? missing('备件')

  serve([api.querySpareList, api.fetchProducts, api.fetchStockProductList], ({ user, sent }) => {
    // Paging comes before spareView, so the view is worked out for the spares of one page only,
    // even when a warehouse holds thousands of kinds.
    const page = paged(isServed(user) ? findSpares(world, { ...sent }) : [], sent)
    return { ...page, records: page.records.map(spare => spareView(world, spare)) }
  })
  serve(api.querySpareBaseInfo, ({ sent }) => spareView(world, findSpare(sent.productId)))
  serve(api.querySpareStockList, ({ sent }) => {
    const recordId = Number(sent.recordInId ?? sent.recordOutId)
    // Lines of stock-in and stock-out documents are searched together, so a recordId has to be
    // unique across both kinds.
    const lines = world.warehouseDocuments.flatMap(document => document.lines)
    // A productId takes precedence and gives all pieces of the spare. Without it, the pieces are
    // those of the one document line with the given record id.
    const { pieces } = sent.productId
      ? findSpare(sent.productId)
      : (lines.find(line => line.recordId === recordId) ?? missing('单据'))
    // toSorted works on a copy, so the newest-first order of the answer does not disturb the order
    // in which the spare or line keeps its pieces.
    return paged(
      pieces.toSorted((one, other) => other.createdTime.localeCompare(one.createdTime)),
      sent,
    )
  })
  serve(api.checkedMaterial, ({ sent }) => {
    // Only the pieces of this one spare are searched, so a code that exists but belongs to another
    // spare is refused as well.
    const piece = findSpare(sent.productId).pieces.find(({ materialCode }) => materialCode === sent.code)
    return piece ?? refuse('该物料码不属于此备件，或已出库')
  })
  /** What has come or gone of one spare. */
  serve(api.pageByproduct, ({ sent }) => {
    const spare = findSpare(sent.productId)
    // newestFirst is declared further down; that works because this handler runs only after the
    // whole set-up is through. Documents that are not done are left out, as nothing has moved for
    // them yet.
    const documents = newestFirst().filter(
      ({ kind, state }) => kind === kindOf(sent.state) && state === stockState.done,
    )
    // Each matching line gives a row of its own, so a document that lists the spare twice appears
    // twice, with the two quantities apart. Spares are compared by identity, which requires lines
    // to hold the stored object and not a copy.
    const movements = documents.flatMap(document =>
      document.lines
        .filter(line => line.spare === spare)
        .map(({ num }) => {
          const { stockInId, stockInNum, stockOutId, stockOutNum } = documentView(world, document)
          const { applicationTime, processingTime, reason, applicant } = document
          return {
            stockInId,
            stockInNum,
            stockOutId,
            stockOutNum,
            applicationTime,
            processingTime,
            applicant: applicant.nickname,
            num,
            reason,
          }
        }),
    )
    return paged(movements, sent)
  })

  /* Documents */

  const newestFirst = () =>
    world.warehouseDocuments.toSorted((one, other) =>
      other.applicationTime.localeCompare(one.applicationTime),
    )

  // The kind is part of the search, so an id is looked up only among documents of that kind. A
  // document the user may not see gives the same answer as one that does not exist.
  function find(user: User, kind: Kind, id: unknown) {
    const document = world.warehouseDocuments.find(one => one.kind === kind && one.id === Number(id))
    return document && maySee(user, document) ? document : missing('单据')
  }

  // A filter that is missing or empty lets every document pass. The fields are text, so a state of
  // '0' is truthy and still filters.
  function search(user: User, kind: Kind, sent: { [field in keyof api.StockDocumentQuery]?: string }) {
    const { appParams = '', warehouseId, state, applicationStartTime: from, applicationEndTime: to } = sent
    // An empty result switches the category filter off. Otherwise one line in a listed category is
    // enough to keep the document.
    const categories = categoriesIn(sent.categoryId)
    // Times are compared as text, which gives the right order only while the bounds and
    // applicationTime are written in the same year-first format. Both bounds are inclusive. The
    // search text may occur in the document number or in the name and model of any line, and an
    // empty one matches the number at once.
    const found = newestFirst().filter(
      document =>
        document.kind === kind &&
        maySee(user, document) &&
        (!warehouseId || document.warehouse.warehouseId === Number(warehouseId)) &&
        (!state || document.state === Number(state)) &&
        (!from || document.applicationTime >= from) &&
        (!to || document.applicationTime <= to) &&
        (!categories.length || document.lines.some(line => categories.includes(String(line.categoryId)))) &&
        [
          document.num,
          ...document.lines.map(({ productName, productModel }) => `${productName} ${productModel}`),
        ].some(text => text.includes(appParams)),
    )
    const page = paged(found, sent)
    return { ...page, records: page.records.map(document => documentView(world, document)) }
  }

  serve(api.queryStockInList, ({ user, sent }) => search(user, 'in', sent))
  serve(api.queryStockOutList, ({ user, sent }) => search(user, 'out', sent))
  serve(api.fetchStockRecordList, ({ user, sent }) => search(user, kindOf(sent.recordType), sent))
  serve(api.queryStockInBaseInfo, ({ user, sent }) => documentView(world, find(user, 'in', sent.stockInId)))
  serve(api.queryStockOutBaseInfo, ({ user, sent }) =>
    documentView(world, find(user, 'out', sent.stockOutId)),
  )
  serve(api.fetchStockRecordDetail, ({ user, sent }) =>
    documentView(world, find(user, kindOf(sent.recordType), sent.stockId)),
  )
  serve([api.queryStockRecord, api.queryStockRecords], ({ user, sent }) => {
    // In this call state tells the kind of document, not how far it has come. kindOf turns
    // everything that is not the stock-in number, a missing value included, into 'out'.
    const document = find(user, kindOf(sent.state), sent.stockId)
    return paged(
      document.lines.map(line => lineView(document, line)),
      sent,
    )
  })

  /* Steps */

  /** Lets a document take a step, and its purchase with it. */
  const moveOn = (user: User, document: WarehouseDocument, step: () => void) =>
    handOn(world, user, () => {
      // The order matters: followStock has to see the document as the step left it. If the step
      // throws, the purchase is not touched.
      step()
      followStock(world, document)
    })

  serve(api.stockAudit, ({ user, sent }) => {
    const document = find(user, kindOf(sent.state), sent.id)
    // Every status other than approved counts as a refusal.
    const agrees = sent.approveStatus === approveStatusEnu.approved
    const decision = { agrees, remark: sent.remark, taskId: sent.taskId }
    moveOn(user, document, () => decideMove(world, document, user, decision))
  })
  serve(api.stockAuditWithdraw, ({ user, sent }) => {
    const document = find(user, kindOf(sent.recordType), sent.stockId)
    moveOn(user, document, () => withdrawMove(world, document, user))
  })

  function submit(user: User, kind: Kind, id: unknown, scans: Scanned[]) {
    // Looking the document up under the user's own rights comes before moveOn, so an unknown or
    // hidden document ends the call before any step begins.
    const document = find(user, kind, id)
    moveOn(user, document, () => carryOut(world, document, user, scans))
  }
  // The first entry names the document for the whole list. With an empty list the id is undefined,
  // and find in submit ends in missing.
  serve(api.submitScanIn, ({ user, sent }) =>
    submit(user, 'in', sent.submitInFormList[0]?.stockInId, sent.submitInFormList),
  )
  serve(api.submitScanOut, ({ user, sent }) =>
    submit(user, 'out', sent.submitOutFormList[0]?.stockOutId, sent.submitOutFormList),
  )

  // Unlike the other lookups this one may return undefined, because a move need not belong to a
  // repair order.
  const findOrder = (id: unknown) => world.outRepairs.find(order => order.id === Number(id))

  serve(api.saveStockOut, ({ user, sent }) => {
    // findHouse does not look at who is asking, so the right to take spares has to be checked
    // here.
    if (!isServed(user)) refuse('无权领用该备件库的备件')
    const warehouse = findHouse(sent.warehouseId)
    // There is no document yet that moveOn could take, so handOn is called directly. A source that
    // is missing, 0 or not numeric becomes byHand. The lines are built before requestMove starts,
    // so one unknown spare stops the request as a whole.
    handOn(world, user, () =>
      requestMove(world, {
        kind: 'out',
        source: Number(sent.source) || stockSources.byHand,
        warehouse,
        applicant: user,
        reason: sent.reason,
        order: findOrder(sent.repairOrderId),
        lines: sent.recordFromList.map(({ productId, num }) => stockLine(findSpare(productId), Number(num))),
      }),
    )
  })
  serve(api.submitRecircle, ({ user, sent }) => {
    const { path, pathName, pathType, recordFromList } = sent
    if (!path) refuse('请拍照确认')
    // A part with a productId is tied to the stored spare. One without is described by its own
    // fields and brings along its locationId. A purchaseId that is missing, 0 or not numeric
    // becomes undefined, so that no NaN or 0 passes for a purchase.
    handOn(world, user, () =>
      requestMove(world, {
        kind: 'in',
        source: stockSources.recycled,
        warehouse: findHouse(sent.warehouseId),
        applicant: user,
        order: findOrder(sent.repairOrderId),
        purchaseId: Number(sent.purchaseId) || undefined,
        photo: { path, pathName, pathType },
        lines: recordFromList.map(part =>
          part.productId
            ? stockLine(findSpare(part.productId), Number(part.num))
            : { ...goodsOf(part), num: Number(part.num), locationId: part.locationId },
        ),
      }),
    )
  })

  /* Colleagues who approve and scan */

  const title = ({ kind, state }: WarehouseDocument) =>
    (kind === 'in' ? stateInMap : stateOutMap).label(state)!.title
  // These are the two states for which the control page has buttons: pending waits for a decision,
  // waiting for the scan.
  const isOpen = ({ state }: WarehouseDocument) =>
    state === stockState.pending || state === stockState.waiting

  // Takes a step in the name of a keeper. The document is looked up directly and not through find,
  // since no signed-in user is there whose rights could limit the search.
  function play(
    { kind, id }: Record<string, string>,
    run: (document: WarehouseDocument, keeper: User) => void,
  ) {
    const document = world.warehouseDocuments.find(one => one.kind === kind && one.id === Number(id))
    if (!document) return missing('单据')
    // The last keeper on the list acts. The assertion relies on every warehouse having at least
    // one.
    const keeper = document.warehouse.keepers.at(-1)!
    moveOn(keeper, document, () => run(document, keeper))
    // The title is read after the step, so the message names the state that the document has
    // reached.
    return `${document.num}：${title(document)}`
  }

  // The part of a button's name after the slash has to match a key in actions, so the two change
  // together. A pending document offers warehouse/agree and warehouse/refuse, a waiting one only
  // warehouse/scan.
  control({
    key: 'warehouse',
    title: '园区仓库',
    render: () =>
      html`${table(
        ['单号', '申请人', '内容', '状态', ''],
        newestFirst()
          .filter(isOpen)
          .map(document => {
            const { kind, id, num, applicant, lines, state } = document
            const buttons =
              state === stockState.pending ? { agree: '同意', refuse: '拒绝' } : { scan: '扫码办理' }
            return [
              num,
              applicant.nickname,
              contentOf(lines),
              title(document),
              Object.entries(buttons).map(([action, label]) =>
                actionButton(`warehouse/${action}`, label, { kind, id }),
              ),
            ]
          }),
      )}${table(
        ['备件库', '备件种类', ''],
        world.warehouses.map(({ warehouseId, warehouseName }) => [
          warehouseName,
          findSpares(world, { warehouseId: String(warehouseId) }).length,
          actionButton('warehouse/fill', '补足到 2000 种', { warehouseId, count: 2000 }),
        ]),
      )}`,
    actions: {
      agree: fields =>
        play(fields, (document, keeper) => decideMove(world, document, keeper, { agrees: true })),
      refuse: fields =>
        play(fields, (document, keeper) =>
          decideMove(world, document, keeper, { agrees: false, remark: '数量与实物不符，请核对' }),
        ),
      // scanAll stands in for the list of scans that the app sends, so the rest runs through
      // carryOut just as with submitScanIn and submitScanOut.
      scan: fields =>
        play(fields, (document, keeper) => carryOut(world, document, keeper, scanAll(document))),
      fill({ warehouseId, count }) {
        const house = findHouse(warehouseId)
        // A count that is missing, 0 or not numeric falls back to 2000. The message below counts
        // the spares afresh and so tells what is there after filling.
        fillWarehouse(world, house, Number(count) || 2000)
        return `${house.warehouseName}：${findSpares(world, { warehouseId }).length}种备件`
      },
    },
  })
}
