/*
 * Holds the fixed texts and the assortment as plain data, which seed.ts turns into breaks. The
 * rows of the three lists go through the plan helper, which looks up the way to buy from the tag.
 * Amounts come in two units: price and reductions are in yuan and are converted by the seed, while
 * firstPrice is already in cents and is copied as it stands. The rules and notes are texts for the
 * app to show.
 */
import { STAFFED_SHOP } from '../core/merchants.ts'
import type { Break, Way } from './records.ts'

/** The texts and the assortment that the world starts with. Everything here is made up. */

const DAY = 86_400_000
const HOUR = 3_600_000

/** One break of the assortment: its way to buy, the price of a share in yuan, all shares and those still for sale. */
export interface Plan
  extends Partial<
    Pick<
      Break,
      | 'mer_id'
      | 'limit'
      | 'asks'
      | 'isPaused'
      | 'isLive'
      | 'theme'
      | 'status'
      | 'firstPrice'
      | 'inviteGoal'
      | 'boughtWith'
    >
  > {
  /**
   * The seed takes the first three words, split at spaces, as the series: "2026 极昼 Daybreak 篮球
   * Hobby 原箱 12盒" gives "2026 极昼 Daybreak". The whole title also picks the picture.
   */
  title: string
  /**
   * Also the key into WAYS, so a new tag needs an entry there. Lucky boxes have their own tag
   * here, but the seed gives the finished break 队伍随机 instead.
   */
  tag: string
  way: Way
  /**
   * In yuan, unlike firstPrice: a plan with price 25 and firstPrice 990 costs 25.00, and 9.90 at
   * the first purchase.
   */
  price: number
  total: number
  /**
   * Between 0 and total, since the seed sells total minus left keys. At 0, a plan without a status
   * awaits its opening.
   */
  left: number
  /** Teams differ in price. */
  byTeam?: boolean
  /**
   * Both numbers in yuan, the second being what is taken off: [100, 8] becomes a total of 10000
   * and a price of 800 in cents.
   */
  reductions?: [total: number, price: number][]
  /** Time until the sale ends. */
  endsIn?: number
}

/**
 * Several tags share one way, and the way steers the logic elsewhere: for 'teams' views.ts shows
 * the team prices, and for 'boxes' stock.ts counts the held boxes instead of the shares in unpaid
 * orders.
 */
const WAYS: Record<string, Way> = {
  选队模式: 'teams',
  混合随机: 'left',
  剩余随机: 'left',
  队伍随机: 'boxes',
  随机球队: 'share',
  随机球员: 'share',
  随机卡种: 'share',
  福盒: 'boxes',
}

/**
 * more is spread last, so it can replace the fields set before it. A tag that WAYS lacks leaves
 * way undefined without a type error, because WAYS accepts any string as a key and the ! silences
 * the rest.
 */
const plan = (
  title: string,
  tag: string,
  price: number,
  total: number,
  left: number,
  more: Partial<Plan> = {},
): Plan => ({
  title,
  tag,
  way: WAYS[tag]!,
  price,
  total,
  left,
  ...more,
})

/**
 * A row's position matters beyond its number: the seed also derives from it the shop, unless
 * mer_id is given, the opening time and whether the break has activities. Moving a row changes all
 * of these.
 */
export const ORIGINAL_BOXES: Plan[] = [
  plan('2026 极昼 Daybreak 篮球 Hobby 原箱 12盒', '选队模式', 39.9, 160, 88, {
    byTeam: true,
    reductions: [
      [100, 8],
      [300, 30],
    ],
  }),
  plan('2026 星河 Starriver 总决赛 Hobby 6盒', '队伍随机', 128, 48, 21, { limit: { count: 6 }, theme: 1 }),
  plan('2025-26 金冠 Goldcrown 篮球 单盒', '随机球员', 99, 60, 34, { firstPrice: 6900 }),
  plan('2026 焰火 Skyfire 篮球 零售箱 20盒', '剩余随机', 19.9, 120, 57, { reductions: [[50, 3]] }),
  plan('2026 藏锋 Hiddenedge 签字专版 2盒', '选队模式', 299, 48, 2, { byTeam: true, limit: { count: 2 }, theme: 3 }),
  plan('2026 脉冲 Pulsewave 全明星 原箱 8盒', '随机球队', 59, 100, 71, { firstPrice: 2900, reductions: [[200, 15]] }),
  plan('2025 玄武 Basalt 切片专版 1箱', '队伍随机', 199, 42, 1, { theme: 2 }),
  plan('2026 潮汐 Tideline 复古 Hobby 12盒', '混合随机', 45, 90, 52),
  plan('2025-26 鎏金 Giltline 高端 1盒 5张', '随机卡种', 899, 40, 13, { limit: { count: 5, hours: 24 }, theme: 2 }),
  plan('2026 先锋 Outrider 篮球 巨盒 10盒', '选队模式', 25, 180, 101, { firstPrice: 990 }),
  plan('2026 云岭 Highridge 选秀夜 原箱', '随机球队', 68, 80, 0, { mer_id: STAFFED_SHOP }),
  plan('2025 晶耀 Lumina 篮球 原箱 12盒', '队伍随机', 88, 60, 0, { isLive: true }),
  plan('2025 极昼 Daybreak 季后赛 6盒', '选队模式', 49, 90, 0, { byTeam: true, status: 3 }),
  plan('2025 焰火 Skyfire 篮球 单盒', '随机球员', 29.9, 50, 0, { status: 3 }),
]

/**
 * A status in a row holds whatever left says: 云岭 Highridge 冷门球队车 keeps its status 4 although 32 of
 * its 70 shares are left.
 */
export const CARD_KEYS: Plan[] = [
  plan('极昼 Daybreak 新秀专场 3盒', '随机球员', 9.9, 100, 46, {
    reductions: [
      [30, 2],
      [99, 10],
    ],
  }),
  plan('金冠 Goldcrown 篮球 全队拼箱', '选队模式', 58, 140, 67, { byTeam: true }),
  plan('星河 Starriver 折射狂欢 8盒', '剩余随机', 32, 96, 40),
  plan('脉冲 Pulsewave 客场之夜', '随机球队', 36, 80, 3),
  plan('玄武 Basalt 球衣切片 2盒', '队伍随机', 168, 40, 26, { limit: { count: 4 } }),
  plan('先锋 Outrider 首购 1 元车', '随机卡种', 15, 120, 84, { firstPrice: 100 }),
  plan('鎏金 Giltline 签字夜 单盒', '选队模式', 388, 40, 17, { byTeam: true, asks: 'follow' }),
  plan('潮汐 Tideline 入门车', '混合随机', 12.5, 80, 61),
  plan('藏锋 Hiddenedge 实名高端场', '随机球员', 666, 40, 29, { asks: 'realName', theme: 3 }),
  plan('晶耀 Lumina 银折专场 5盒', '随机卡种', 22, 150, 92, { limit: { count: 10 } }),
  plan('云岭 Highridge 深夜车', '随机球队', 45, 72, 35, { isPaused: true }),
  plan('焰火 Skyfire 篮球 周末满减场', '选队模式', 33, 160, 110, {
    reductions: [
      [99, 10],
      [199, 25],
      [399, 60],
    ],
  }),
  plan('极昼 Daybreak 编号卡专场', '队伍随机', 75, 54, 30, { theme: 1 }),
  plan('星河 Starriver 双签专版 1盒', '随机球员', 256, 44, 8),
  plan('金冠 Goldcrown 老将回忆 4盒', '剩余随机', 27, 66, 31, { endsIn: 40 * 60_000 }),
  plan('玄武 Basalt 黑卡之夜', '随机卡种', 520, 40, 22, { limit: { count: 3 } }),
  plan('脉冲 Pulsewave 控卫专场', '随机球员', 18.8, 60, 44, { inviteGoal: 2 }),
  plan('先锋 Outrider 五大分区', '随机球队', 42, 90, 0, { isLive: true }),
  plan('鎏金 Giltline 新秀签字 3盒', '随机球员', 139, 50, 0, { status: 2, mer_id: STAFFED_SHOP }),
  plan('潮汐 Tideline 全明星车', '选队模式', 35, 100, 0, { byTeam: true, status: 3 }),
  plan('晶耀 Lumina 冬日特别场', '随机卡种', 16, 80, 0, { status: 3, mer_id: STAFFED_SHOP }),
  plan('云岭 Highridge 冷门球队车', '随机球队', 21, 70, 32, { status: 4 }),
  plan('金冠 Goldcrown 原盒券专场', '随机球员', 30, 90, 52, { boughtWith: 'coupon' }),
  plan('晶耀 Lumina 俱乐部专享车', '随机球队', 88, 60, 41, { boughtWith: 'club' }),
]

/**
 * The last of the lists that the seed joins, so a row added at its end leaves the numbers and
 * draws of the other breaks as they are.
 */
export const LUCKY_BOXES: Plan[] = [
  plan('新秀福盒 · 每盒必有一队', '福盒', 29.9, 60, 33, { firstPrice: 1990 }),
  plan('签字福盒 第 12 期', '福盒', 199, 40, 14, { limit: { count: 5 } }),
  plan('豪门球队福盒', '福盒', 49, 48, 27, { reductions: [[100, 12]] }),
  plan('周末福盒 · 小车快发', '福盒', 9.9, 90, 58),
  plan('切片福盒 黑金版', '福盒', 299, 40, 2),
  plan('编号福盒 · 限编 99', '福盒', 128, 42, 0, { mer_id: STAFFED_SHOP }),
  plan('元老福盒 第 3 期', '福盒', 66, 40, 0, { status: 3 }),
  plan('东部赛区福盒', '福盒', 39, 54, 36),
  plan('西部赛区福盒', '福盒', 39, 54, 19),
  plan('海湾赛区福盒', '福盒', 39, 54, 41),
  plan('折射福盒 · 盒盒有光', '福盒', 88, 48, 9, { theme: 1 }),
  plan('深夜福盒 · 十点开盒', '福盒', 19.9, 72, 50, { reductions: [[50, 5]], inviteGoal: 2 }),
]

/** Card types of a checklist, from common to rare, with the print run of the numbered ones and their weight. */
export const KINDS: [name: string, code: string, run: number, weight: number][] = [
  ['基础卡', 'BASE', 0, 40],
  ['新秀卡 RC', 'RC', 0, 18],
  ['银折射', 'SLV', 0, 12],
  ['蓝折射', 'BLU', 199, 9],
  ['紫折射', 'PPL', 99, 6],
  ['球衣切片 Patch', 'PAT', 75, 5],
  ['橙折射', 'ORG', 49, 4],
  ['签字卡 Auto', 'AUT', 25, 3],
  ['签字切片 RPA', 'RPA', 25, 2],
  ['金折射', 'GLD', 10, 1],
]

/**
 * Goes to the breaks whose index divides by 3, and the others get an empty list. They all share
 * this one array, so a change made in place would show in each of them.
 */
export const ACTIVITIES = [
  { title: '组齐即送积分', content: '本期组齐后，按实付金额赠送平台积分，24 小时内到账。' },
  { title: '晒卡返券', content: '收到卡片后在社区晒图，可获得下一期优惠券一张。' },
]

export const PURCHASE_NOTES =
  '1. 本商品为盲盒类商品，售出后不支持七天无理由退换。\n2. 付款后系统立即为您随机卡密，卡密以公示为准。\n3. 未在限定时间内组齐，款项将原路退回。'
export const RULES =
  '1. 组齐后商家在直播间当众拆开原封商品。\n2. 卡片按卡密归属，发货前逐张装入卡套。\n3. 重卡、缺卡以发行商官方清单为准，由商家与平台共同处理。'

/**
 * Split at single spaces: a nickname can't contain one, and two spaces in a row would add an empty
 * name.
 */
export const NICKNAMES =
  '小满 阿哲 卡迷老陈 RookieHunter 橘子汽水 三分雨 夜跑的鱼 Mason 一杯美式 河马先生 听风 大白菜 Kiki 南方姑娘 篮下无敌 半糖 追卡的猫 Leo 球迷小赵 隔壁阿姨 十一号 松鼠 晚睡冠军 Yuki 老街坊 不抽到不睡 鹿鸣 Zed 阳台看海 小黑板 左手投篮 冰镇西瓜'.split(
    ' ',
  )

/**
 * In milliseconds, to be added to or taken from a world's now().
 */
export const times = { DAY, HOUR }

/**
 * Has to stand below PURCHASE_NOTES, as a const can't be read before its own line has run.
 */
export const BOX_RULES = {
  open_time: '组齐后 24 小时内直播开盒',
  open_time_second: '具体时间以商家开播通知为准',
  open_method: '商家在直播间当众拆开原封商品，全程录像',
  give_card_method: '开盒后一个工作日内公布结果，三个工作日内快递寄出',
  group_formation: '所有盒子售完即为组齐；未在期限内组齐，款项原路退回。',
  purchase_notes: PURCHASE_NOTES,
  risk_warning: '盒内卡片随机，请理性消费。未成年人禁止购买。',
  win_lotery: '每个盒子对应一份卡密，中卡概率以卡片列表中的数量为准。',
}
