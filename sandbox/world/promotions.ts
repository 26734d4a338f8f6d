import type { PromotedUser } from '@/common/api'
import { demoPhones, type User } from './users'
import { onDay } from './time'

/** 1 repair masters, 2 personal companies, 3 manufacturing companies. */
type Target = 1 | 2 | 3

type Promotion = PromotedUser & { promoterId: number; promoteTarget: Target }

const people =
  '沐知秋 乔望舒 祁连城 屈子墨 终明朗 边若水 冉再思 越千帆 权思远 逄春生 过云楼 晁补之 桓景行 达子渊'.split(
    ' ',
  )
const places = '南浦 北辰 东篱 西畴 长汀 短亭 青岚 白露 清溪 远岫 云栈 澄湖 石桥 竹里'.split(' ')
const trades = { 2: ['精密加工店', '模具工作室', '钣金铺'], 3: ['机械有限公司', '精工科技有限公司'] }

function promotion(promoterId: number, promoteTarget: Target, index: number): Promotion {
  const trade = promoteTarget === 1 ? undefined : trades[promoteTarget]
  return {
    promoterId,
    promoteTarget,
    createdTime: onDay(
      -index * 6 - promoteTarget,
      `${9 + (index % 8)}:${10 + ((index * 7) % 50)}`.padStart(5, '0'),
    ),
    contactWay: String(13800000500 + promoteTarget * 100 + index),
    userName: promoteTarget === 2 ? undefined : people[(index + promoteTarget) % people.length],
    companyName: trade && places[index % places.length] + trade[index % trade.length],
  }
}

/** Who has registered through the posters of the demo users, the last one first. */
export const createPromotions = (users: User[]): Promotion[] =>
  users
    .filter(({ phone }) => Object.values(demoPhones).includes(phone))
    .flatMap(({ userId }) =>
      ([12, 23, 5] as const).flatMap((count, kind) =>
        Array.from({ length: count }, (_, index) => promotion(userId, (kind + 1) as Target, index)),
      ),
    )
