/*
 * Makes up mall orders dated back from the world's present time and hands them over through
 * orderedBefore. goods gives a row, shop joins rows into one merchant's part and works out its
 * price, and ordered adds the parts up into an order. sentBy, presale and asked supply the fields
 * of a part that is shipped, sold in advance or under refund. The first user found gets a list
 * written out case by case; the others share sales partly drawn at random.
 */
import { addressesOf } from '../core/addresses.ts'
import { picture } from '../core/lists.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import { sum } from '../core/money.ts'
import { newOrder, type Order, orderedBefore } from '../core/orders.ts'
import { PHONES, type User, userOfPhone } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { type GoodsOrder, type Item, item, number, type Presale, parcel, type ShopOrder, sells } from './records.ts'
import { COURIERS } from './tracking.ts'
import { goodsTotal } from './views.ts'

/** Orders of before this world began, in every state. Goods of the mall, which has no checkout here yet. */
sells<GoodsOrder>('mall', {})

const HOUR = 3_600_000
const DAY = 24 * HOUR
const STAFFED = SHOP_IDS[1]!
const OTHER = SHOP_IDS[2]!

/** With the first variant of each. */
// biome-ignore format: a table
const GOODS: [name: string, price: number, sku: string, kind?: 'card' | 'box'][] = [
  ['磁吸卡砖 35PT 加厚防刮 签字卡专用保护套（带防尘圈）', 1800, '35PT'],
  ['星河系列 2026 篮球新秀盒 Hobby 原封整盒', 128000, '整盒 · 12 包', 'box'],
  ['九宫格收藏册 真皮款', 16800, '曜石黑,9 格 360 张'],
  ['软卡套 100 只装', 990, '标准尺寸'],
  ['雾城灯塔 队徽限量展示架', 8900, ''],
  ['云岭 签字卡 12/25 哈罗韦尔', 26800, '评级 9.5', 'card'],
  ['卡片密封袋（加厚）', 1250, '100 只'],
  ['晨曦 切片卡 三联套装 凯斯特尔 / 阿什当 / 洛克米尔', 45900, '三张一套', 'card'],
]

/** What each shop sells: whoever buys it again buys it there. */
const SOLD = [
  [OFFICIAL_SHOP, 0, 2],
  [STAFFED, 1, 7],
  [OTHER, 4, 5],
  [OFFICIAL_SHOP, 3, 6],
] as const

/**
 * The index wraps round the table, so 8 gives the first row again; row 7 becomes product 8008. A
 * row without a kind is pictured as a box.
 */
function goods(at: number, num = 1): Item {
  const [name, price, sku, kind = 'box'] = GOODS[at % GOODS.length]!
  const known = {
    product_id: 8001 + (at % GOODS.length),
    product_type: 0,
    store_name: name,
    image: picture(kind, name),
  }
  // The earlier price is a fifth higher, rounded to a whole number: 1800 gives 2160.
  return { ...item(known, num, price), unique: `${known.product_id}v1`, sku, before: Math.round(price * 1.2) }
}

interface Given extends Partial<Order> {
  /** Days ago. */
  days: number
}
/**
 * Goods, coupon, pay and returned are sums over the parts, so the two levels agree. Whatever else
 * is given is spread last and wins: an unpaid order replaces state, paid and channel this way.
 */
function ordered(world: World, user: User, { days, ...more }: Given, shops: ShopOrder[]): GoodsOrder {
  const created = world.now() - days * DAY
  const [address] = addressesOf(world, user.uid)
  const order = newOrder<GoodsOrder>('mall', world, user, {
    shops,
    goods: sum(shops.map(goodsTotal)),
    coupon: sum(shops.map(({ coupon }) => coupon)),
    pay: sum(shops.map(({ pay }) => pay)),
    returned: sum(shops.map(({ returned }) => returned)),
    address: address ?? { ...HOME, uid: user.uid, phone: user.phone, real_name: user.nickname },
    created,
    state: 'paid',
    paid: created + 40_000,
    channel: 'KjAliWap',
    ...more,
  })
  number(world, order)
  return order
}
const HOME = {
  address_id: 0,
  province: '江苏省',
  city: '南京市',
  district: '鼓楼区',
  detail: '中山北路 281 号 3 栋 1204 室（快递放丰巢，晚上 7 点后再打电话）',
  city_id: 0,
  is_default: 1,
} as const

/** What a merchant's part costs follows from its goods. */
function shop(mer_id: number, items: Item[], more: Partial<ShopOrder> = {}): ShopOrder {
  // Read from more as well, so that pay counts the same postage and coupon as the part carries.
  // Two pieces at 1800 and one at 990, with 800 postage and a coupon of 500, come to 4890.
  const [postage, coupon] = [more.postage ?? 0, more.coupon ?? 0]
  const pay = sum(items.map(({ price, num }) => price * num)) + postage - coupon
  // A pay in more replaces the sum: a presale carries its deposit of 30000 here, not the 128000 of
  // its goods.
  return parcel({ mer_id, items, pay, ...more })
}
/**
 * Both numbers are days before now, so arrived has to be the smaller one. Without it the status is
 * 1, with it 3. Courier and parcel number follow from days alone: 2 days give SF1380000015838.
 */
const sentBy = (world: World, days: number, arrived?: number): Partial<ShopOrder> => ({
  status: arrived === undefined ? 1 : 3,
  sent: {
    by: 1,
    name: COURIERS[Math.floor(days * 3) % COURIERS.length]!,
    number: `SF${1380000000000 + Math.floor(days * 7919)}`,
    time: world.now() - days * DAY,
    ...(arrived !== undefined && { arrived: world.now() - arrived * DAY }),
  },
})
/**
 * Opens and ends are days from now, negative for the past: -1 and 4 mean since yesterday and for
 * four more days. The rest of 98000 and the deposit of 30000 make up the 128000 of the box in row
 * 1.
 */
const presale = (world: World, opens: number, ends: number, type: 1 | 2 = 2): Presale => ({
  type,
  rest: 98000,
  opens: world.now() + opens * DAY,
  ends: world.now() + ends * DAY,
  counts: type,
  days: 15,
})
const asked = (world: World, amount: number): Partial<ShopOrder> => ({
  refund: {
    kind: 'money',
    reason: '不想要了 / 拍错了',
    note: '拍重复了，麻烦退一单，谢谢店长',
    pictures: [],
    amount,
    nums: [1],
    time: world.now() - 2 * HOUR,
  },
})

function buyersOrders(world: World, user: User): GoodsOrder[] {
  const open = { state: 'unpaid', paid: 0, channel: '', payUntil: world.now() + 23 * HOUR } as const
  const deposit = { activity: 2, pay: 30000 } as const
  const paid = (days: number, ...shops: ShopOrder[]) => ordered(world, user, { days }, shops)
  // The refund mark has to agree with the pieces: 2 when one of two is refunded, 3 when all are, 0
  // when none. 1 goes with an open request, which asked adds to the part.
  const one = (at: number, refund: Item['refund'], more: Partial<Item> = {}) => ({ ...goods(at), refund, ...more })
  return [
    ordered(world, user, { days: 0.01, ...open }, [
      shop(OFFICIAL_SHOP, [goods(0, 2), goods(3)], { postage: 800, coupon: 500 }),
      shop(STAFFED, [goods(1)]),
    ]),
    ordered(world, user, { days: 0.02, ...open }, [
      shop(STAFFED, [goods(1)], { ...deposit, presale: presale(world, 5, 12) }),
    ]),
    ordered(world, user, { days: 0.03, ...open }, [shop(OTHER, [goods(4)])]),
    paid(0.1, shop(STAFFED, [goods(2), goods(6, 3)], { postage: 800, mark: '请用气泡膜包好，送人的' })),
    paid(0.3, shop(STAFFED, [one(5, 1)], asked(world, 26800))),
    paid(0.8, shop(OTHER, [goods(7)], { delay: 1 })),
    paid(1.2, shop(OFFICIAL_SHOP, [goods(0, 5)], { delay: 2, remark: '与 3 日后的订单合并寄出', isTold: true })),
    paid(1.5, shop(STAFFED, [goods(4)], { code: '608214937' })),
    paid(2, shop(OTHER, [goods(1)], { status: 10, ...deposit, presale: presale(world, -1, 4) })),
    paid(2.2, shop(STAFFED, [goods(1)], { status: 10, ...deposit, presale: presale(world, 3, 9) })),
    paid(2.5, shop(OFFICIAL_SHOP, [goods(2)], sentBy(world, 1.2)), shop(OTHER, [goods(5), goods(4, 2)])),
    paid(3, shop(OFFICIAL_SHOP, [goods(6, 2), goods(0)], sentBy(world, 2))),
    paid(
      4,
      shop(OTHER, [goods(4)], {
        ...sentBy(world, 3),
        sent: { by: 2, name: '周师傅', number: '13700000000', time: world.now() - DAY },
      }),
    ),
    paid(5, shop(STAFFED, [goods(5)], { status: 31 })),
    paid(6, shop(OFFICIAL_SHOP, [goods(3, 4)], { ...sentBy(world, 5, 1), status: 2 })),
    paid(8, shop(OFFICIAL_SHOP, [one(2, 2, { num: 2, refunded: 1 })], { ...sentBy(world, 7, 3), returned: 16800 })),
    paid(9, shop(STAFFED, [one(7, 3, { refunded: 1 })], { status: -1, returned: 45900 })),
    paid(11, shop(OTHER, [one(6, 0, { revoked: true })], { status: -2 })),
    paid(14, shop(STAFFED, [goods(1)], { status: 11, ...deposit, presale: presale(world, -9, -2) })),
    ...Array.from({ length: 14 }, (_, at) => {
      const [mer_id, one, other] = SOLD[at % SOLD.length]!
      const items = [goods(one), goods(other, 1 + (at % 3))]
      // Each is sent a day after the order and arrives four days later: the first was ordered 16
      // days ago, sent 15 and arrived 11 days ago.
      return paid(16 + at * 3, shop(mer_id, items, sentBy(world, 15 + at * 3, 11 + at * 3)))
    }),
  ]
}

/** What the staffed shop has sold to others in two months: its statistics need days. */
function soldBefore(world: World, buyers: User[]): GoodsOrder[] {
  const chance = (below: number) => Math.floor(world.random() * below)
  const unpaid = { state: 'unpaid', paid: 0, channel: '', payUntil: world.now() + 2 * DAY } as const
  const newest: [Partial<Order>, ShopOrder][] = [
    [{}, shop(STAFFED, [{ ...goods(3), refund: 1 }], asked(world, 990))],
    [unpaid, shop(STAFFED, [goods(7), goods(0)], { postage: 800 })],
    [{ ...unpaid, channel: 'offline' }, shop(STAFFED, [goods(1, 2)], { mark: '到店付现金' })],
  ]
  return Array.from({ length: 110 }, (_, at) => {
    // The first eight fall within the last day. After that they lie about 0.58 of a day apart, the
    // last some 59 days back.
    const days = at < 8 ? at / 9 : (at - 7) * 0.58 + world.random() / 3
    const items = [goods(chance(GOODS.length), 1 + chance(2)), ...(chance(3) ? [] : [goods(chance(GOODS.length))])]
    // Up to a day and a half old it is unsent, up to five days on its way, then arrived: six days
    // old means sent five and arrived two days ago.
    const sent = days < 1.5 ? {} : sentBy(world, days - 1, days < 5 ? undefined : days - 4)
    const usual = [{}, shop(STAFFED, items, { postage: chance(2) * 800, ...sent })] as const
    // The first three orders take their content from newest. The random draws for usual run for
    // them too.
    const [more, sold] = newest[at] ?? usual
    return ordered(world, buyers[at % buyers.length]!, { days, ...more }, [sold])
  })
}

orderedBefore((world) => {
  const [buyer, ...others] = [PHONES.buyer, PHONES.secondBuyer, PHONES.thirdBuyer, PHONES.fourthBuyer].flatMap(
    (phone) => userOfPhone(world, phone) ?? [],
  )
  // Without other buyers soldBefore must not run: at % 0 is NaN, and there would be no user to
  // order for.
  return buyer ? [...buyersOrders(world, buyer), ...(others.length ? soldBefore(world, others) : [])] : []
})
