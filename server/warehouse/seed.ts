/*
 * Fills a new world with the buyer's first belongings and can add a large collection on demand.
 * Both ways build their products with goods, which joins a merchant's details, a picture and the
 * variants into one record. The table gives only what differs from the defaults, and the points
 * exchange also uses goods for the pieces of a split set.
 */
import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import type { WarehouseProduct } from '../../src/api/warehouse.ts'
import { control } from '../core/control.ts'
import { beginWith, store } from '../core/holdings.ts'
import { picture } from '../core/lists.ts'
import { merchants, OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import { players, teams } from '../core/names.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import type { World } from '../core/world.ts'

/** What people own from the beginning: some of everything that a warehouse can hold. */

interface Given {
  /**
   * Left out, the product belongs to OFFICIAL_SHOP, which also makes it exchangeable for points
   * unless its recycling_type is -1.
   */
  mer_id?: number
  num?: number
  is_base?: 1
  take_num_limit?: number
  /** What there is to choose, such as a size. */
  options?: Record<string, string[]>
  /**
   * Spread last in goods, so it overrides the defaults there, as is_show 0 or recycling_type -1 do
   * in the table.
   */
  more?: Partial<WarehouseProduct>
}

/** All variants are in stock, the second excepted. */
function variants(product_id: number, options: Record<string, string[]>) {
  // Starts from one empty combination and extends it by each option in turn: two colours and three
  // sizes give six keys, from '云白,M' to '墨黑,XL'. Without options the one empty combination
  // remains, so such a product still has a single variant in stock.
  const keys = Object.values(options).reduce<string[][]>(
    (all, values) => all.flatMap((key) => values.map((value) => [...key, value])),
    [[]],
  )
  // The second key of the shirt is '云白,L', so that one is sold out. Values in a key follow the
  // order of attr, and a changed order would change the keys.
  const sku = keys.map((key, at) => [key.join(','), { unique: `${product_id}s${at}`, stock: at === 1 ? 0 : 20 }])
  const attr = Object.entries(options).map(([attr_name, values]) => ({
    attr_name,
    attr_value: values.map((attr) => ({ attr })),
    attr_values: values,
  }))
  return { attr, sku: Object.fromEntries(sku) }
}

export function goods(
  world: World,
  product_id: number,
  store_name: string,
  sell_price: string,
  given: Given = {},
): WarehouseProduct {
  const { mer_id = OFFICIAL_SHOP, options = {}, more } = given
  // The merchant must exist in this world: destructuring an unknown one throws.
  const { name, logo, wechat } = merchants(world)[mer_id]!
  // A name with 卡 or 签 gets a card picture unless it also has 砖, 套 or 盒: '星河 签字卡 2/25' is a card,
  // '磁吸卡砖 35PT' a box.
  return {
    product_id,
    product_type: 0,
    store_name,
    image: picture(/[卡签]/.test(store_name) && !/[砖套盒]/.test(store_name) ? 'card' : 'box', store_name),
    mer_id,
    mer_logo: logo,
    mer_show_name: name,
    contact_code: picture('code', wechat),
    price: sell_price,
    sell_price,
    recycling_type: 1,
    is_show: 1,
    is_prop: 0,
    ...variants(product_id, options),
    ...more,
  }
}

/**
 * Takes the second to fourth shop ids by position, so reordering SHOP_IDS moves the goods below to
 * other shops.
 */
const [, POLAR = 0, HALL = 0, FRAME = 0] = SHOP_IDS
const SHIRT = { 颜色: ['云白', '墨黑'], 尺码: ['M', 'L', 'XL'] }
const CASE = { 规格: ['35PT', '55PT', '100PT'] }
/**
 * Exported because splitting accepts this product id alone; the table uses it too, so both stay in
 * step.
 */
export const SET = 7009

// biome-ignore format: a table
const OWNED: [id: number, name: string, sell_price: string, given?: Given][] = [
  [7001, '磁吸卡砖 35PT', '18.00', { num: 2 }],
  [7002, '星河 签字卡 2/25', '268.00'],
  [7003, '短袖 T 恤「拆到为止」重磅纯棉', '99.00', { num: 3, options: SHIRT }],
  [7004, '软卡套 100 只装', '9.10', { num: 7, is_base: 1 }],
  [7005, '2026-27 赛季 云岭苍鹭 马库斯 新秀签字切片卡 金折射 限量 12/25（评级 9.5，附原厂保护壳与鉴定证书）', '459.00'],
  [7006, '周年纪念徽章（首批）', '29.00', { more: { is_show: 0 } }],
  [7007, '双倍积分道具卡', '13.00', { num: 2, more: { is_prop: 1 } }],
  [7008, '灯塔守护者 手办 18cm', '399.00', { more: { recycling_type: -1 } }],
  [SET, '晨曦 切片卡 三联套装', '390.00', { num: 2 }],
  [7010, '卡片密封袋 加厚', '12.50', { num: 12, is_base: 1, more: { recycle_price: '12.80' } }],
  [7011, '星湾领航员 欧文 银折射', '56.00', { more: { product_type: PRODUCT_TYPE.fancyCard } }],
  [7012, '桌面展示架 单层', '16.90'],
  [7021, '极昼之夜 签字卡 8/10', '320.00', { mer_id: POLAR, num: 2, take_num_limit: 3 }],
  [7022, '极昼纪念卡砖', '25.00', { mer_id: POLAR }],
  [7021, '极昼之夜 签字卡 8/10', '320.00', { mer_id: POLAR }],
  [7021, '极昼之夜 签字卡 8/10', '320.00', { mer_id: POLAR, num: 4 }],
  [7023, '赤岩羚羊 西奥 红折射 1/5', '680.00', { mer_id: HALL, more: { product_type: PRODUCT_TYPE.fancyCard } }],
  [7024, '磁吸卡砖 门店定制款', '22.00', { mer_id: HALL, num: 5, options: CASE }],
  [7025, '拾光收纳盒（停产）', '35.00', { mer_id: FRAME, more: { is_show: 0 } }],
]

// Gives one record for each table row without merging: 7021 comes three times, with 2, 1 and 4
// pieces, so one product can lie in several rows.
beginWith((world) => {
  const { uid = 0 } = userOfPhone(world, PHONES.buyer) ?? {}
  return OWNED.map(([id, name, price, given = {}]) => {
    // Unless the table says otherwise, a row holds one piece and is_base is 0; take_num_limit may
    // stay undefined.
    const { num = 1, is_base = 0, take_num_limit } = given
    return { uid, product: goods(world, id, name, price, given), num, is_base, take_num_limit }
  })
})

/** POST /control/cards { count, phone?, mer_id? }: so many different cards, for somebody who collects a lot. */
control('cards', ({ world }, { count = 2000, phone = PHONES.buyer, mer_id = OFFICIAL_SHOP }) => {
  const user = userOfPhone(world, phone)
  if (!user) throw new Error('Nobody has this phone')
  // A count that is not a number compares as false at once, so nothing is added.
  for (let at = 0; at < Number(count); at++) {
    // Players and teams wrap around at the end of their lists, and the number stays between 1 and
    // 99: card 100 gets 2/99.
    const name = `${players[at % players.length]!.name} ${teams[(at * 7) % teams.length]!.name} ${1 + (at % 99)}/99`
    // Prices run from '5.00' to '94.90' and repeat after 900 cards; the second card costs 5 + 37 /
    // 10, so '8.70'.
    const price = (5 + ((at * 37) % 900) / 10).toFixed(2)
    // The ids start at 60000 on each call, so a second call brings the same ids again.
    store(world, user.uid, goods(world, 60_000 + at, name, price, { mer_id: Number(mer_id) }))
  }
})
