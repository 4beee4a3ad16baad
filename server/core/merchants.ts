import { RELATION } from '../../src/api/codes.ts'
import { refuse } from './endpoints.ts'
import { picture } from './lists.ts'
import { relation } from './relations.ts'
import { PHONES, type User, userOfPhone } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * The shops and who runs them. A page of the merchant's console lets in who belongs there:
 *
 *     const merchant = staffed(world, user, product.mer_id) // refuses everybody else
 */
export interface Merchant {
  mer_id: number
  name: string
  about: string
  logo: string
  wechat: string
  level: number
  /** Followers of before this world began. */
  followers: number
  /** Breaks that it brought to a full group. */
  completed: number
  owner: number
  editors: number[]
}

/** Everything here is made up. */
const SHOPS: [name: string, about: string][] = [
  ['Lumivex 官方店', '平台自营，全程录像，开箱即公示。'],
  ['极昼卡社', '每晚八点直播拆卡，新秀卡专场常驻。'],
  ['九号球馆', '从实体球馆走出来的卡社，只拆原封原箱。'],
  ['拾光卡铺', '老卡友开的店，慢一点，稳一点。'],
  ['北极星拆卡', '原箱进货单公开，组齐当晚开拆。'],
  ['橙汁卡社', '新手友好，9.9 元也能上车。'],
  ['南巷卡社', '只做新秀，选秀夜同步上新。'],
  ['卡坞', '签字卡、切片卡专场，出货全程录像。'],
  ['追光者', '高端盒子拼团，一份也认真拆。'],
  ['云岭卡盟', '三个直播间轮播，全年无休。'],
  ['老周球星卡', '十五年老店，每张卡都装好卡砖再寄。'],
  ['晚风卡社', '下班后的第一箱，从晚风开始。'],
]

/** They have just opened: no sales, no coupons, and some no words about themselves yet. */
const NEWCOMERS: [name: string, about: string][] = [
  ['七号仓库', '仓库直发，不囤不炒。'],
  ['海盐卡社', '海边小城的卡社，周五开播。'],
  ['半场休息', ''],
  ['纸上球星', '只聊卡，不聊行情。'],
  ['旧时光体育收藏与球星卡交流社（城北店）', '欢迎到店喝茶看卡。'],
  ['麦田拆卡', '第一箱，先拆给自己看。'],
  ['灯塔卡社', ''],
  ['三分线外', '投得进，也拆得出。'],
  ['雪线', '高原上的卡社，物流慢一天。'],
  ['蓝调卡铺', '边放唱片边拆卡。'],
  ['加时赛', '拆到最后一包。'],
  ['小城卡话', ''],
  ['Card & Coffee', '一杯咖啡的时间，拆一盒。'],
  ['青苹果卡社', '学生党专场，份额不过十元。'],
  ['更衣室', '退役球员开的小店。'],
  ['夜航船', '凌晨场，给睡不着的卡友。'],
  ['木棉拆卡', '南方的雨季，记得防潮。'],
  ['第六人', '替补也有春天。'],
  ['白桦卡社', ''],
  ['长镜头', '一镜到底，不剪辑。'],
  ['沙漏卡社', '倒计时归零就开箱。'],
]

/** Those that have something to sell. The platform's own shop first: only its goods can be paid with points. */
export const OFFICIAL_SHOP = 65
export const isOfficial = ({ mer_id }: { mer_id: unknown }) => Number(mer_id) === OFFICIAL_SHOP
export const SHOP_IDS = SHOPS.map((_, index) => (index ? 100 + index : OFFICIAL_SHOP))
/** The one whose owner and editors are people of this world. */
export const STAFFED_SHOP = SHOP_IDS[1]!

export const merchants = slice('shops', (world): Record<number, Merchant> => {
  const uidOf = (phone: string) => userOfPhone(world, phone)?.uid ?? 0
  const all = [...SHOPS, ...NEWCOMERS].map(([name, about], index): Merchant => {
    const mer_id = SHOP_IDS[index] ?? 100 + index
    const isNew = index >= SHOPS.length
    const isStaffed = mer_id === STAFFED_SHOP
    return {
      mer_id,
      name,
      about,
      logo: picture('shop', name),
      wechat: `lumi_${mer_id}`,
      level: 1 + Math.floor(world.random() * 5),
      followers: Math.floor(world.random() * (isNew ? 40 : 9000)) + (isNew ? 0 : 300),
      completed: isNew ? 0 : 20 + Math.floor(world.random() * 600),
      owner: isStaffed ? uidOf(PHONES.merchant) : 0,
      editors: isStaffed ? [uidOf(PHONES.editor), uidOf(PHONES.secondEditor)] : [],
    }
  })
  return Object.fromEntries(all.map((merchant) => [merchant.mer_id, merchant]))
})

export const merchantOf = (world: World, { mer_id }: { mer_id: number }): Merchant => merchants(world)[mer_id]!

export const followers = relation(RELATION.merchant, (world, id) => id in merchants(world))
export const careCount = (world: World, { mer_id, followers: before }: Merchant) =>
  before + followers.count(world, mer_id)

const isStaff = ({ owner, editors }: Merchant, { uid }: User) => owner === uid || editors.includes(uid)

export const merchantsRunBy = (world: World, user: User) =>
  Object.values(merchants(world)).filter((merchant) => isStaff(merchant, user))

export function staffed(world: World, user: User, mer_id: unknown): Merchant {
  const merchant = merchants(world)[Number(mer_id)]
  if (!merchant || !isStaff(merchant, user)) throw refuse(400, '您没有该商家的管理权限')
  return merchant
}
