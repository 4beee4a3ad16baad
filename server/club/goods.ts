/*
 * Runs the shop in which star value buys goods. The goods of a world are built once from a table,
 * with random stock, and then changed in place: a purchase lowers `left` and raises the buyer's
 * count in `taken`. List, detail page and purchase all read these same records, and `product`
 * turns one into the warehouse's form for its picture and for storing it.
 */
import { starBuyStoreItem } from '../../src/api/checkout.ts'
import { getStarCategory, starProductList } from '../../src/api/club.ts'
import { arrivalNoticeApi, getProductDetail } from '../../src/api/mall.ts'
import { answer, notMine, refuse, said } from '../core/endpoints.ts'
import { store } from '../core/holdings.ts'
import { paged } from '../core/lists.ts'
import { balance, cents, spend } from '../core/money.ts'
import { slice, type World } from '../core/world.ts'
import { goods as warehouseGoods } from '../warehouse/seed.ts'
import { opening, sorted } from './shop.ts'

/** Goods that star value buys: they lie in the warehouse at once. */
interface StarGoods {
  product_id: number
  /**
   * Position in CATEGORIES counted from 1, as getStarCategory numbers them.
   */
  cate_id: number
  name: string
  /** What it would cost in money, in cents. */
  price: number
  /**
   * The price of one piece in star value; this is what a purchase spends, not `price`.
   */
  stars: number
  total: number
  left: number
  /**
   * Counts over all purchases of a user, not for each one; 1 unless the table says otherwise.
   */
  perUser: number
  /**
   * When the exchange begins, in milliseconds; goods without it have no set start.
   */
  starts?: number
  /** How many somebody has taken. */
  taken: Record<number, number>
}

const CATEGORIES = ['卡具', '周边', '球星卡']
const DAY = 86_400_000

/**
 * `price` is in whole units here and becomes cents in `all`. Whatever stands in `more` replaces
 * the values calculated there.
 */
type Row = [name: string, category: number, price: number, stars: number, total: number, more?: Partial<StarGoods>]
// biome-ignore format: a table
const rows = (world: World): Row[] => [
  ['磁吸卡砖 35PT 球星值专享版', 1, 18, 180, 200, { perUser: 3 }],
  ['软卡套 100 只装', 1, 9.9, 90, 500, { perUser: 5 }],
  ['云岭苍鹭 新秀签字卡 18/25', 3, 268, 2600, 1],
  ['星球俱乐部 训练毛巾', 2, 39, 360, 120],
  ['卡册 九宫格 俱乐部限定封面（含 20 页活页与防尘外盒，封面随机）', 1, 168, 1500, 60],
  ['迷你篮球 1 号球', 2, 29, 300, 80, { perUser: 2 }],
  ['元旦限定 冠军徽章', 2, 59, 520, 50, { starts: world.now() + 2 * DAY }],
  ['运动水壶 750ml', 2, 69, 640, 40, { left: 0 }],
  ['卡片密封袋（加厚）200 只', 1, 12.5, 110, 300, { perUser: 5 }],
  ['赤岩羚羊 红折射 4/5', 3, 680, 6800, 1],
  ['桌面展示架 单层', 1, 16.9, 160, 150],
  ['护腕 一对装', 2, 25, 240, 90],
  ['星湾领航员 银折射', 3, 56, 560, 12],
  ['俱乐部 贴纸包', 2, 6, 50, 800, { perUser: 10 }],
  ['铝合金收纳盒 可放 600 张', 1, 219, 2100, 20],
  ['北境雪鸮 队徽卡', 3, 35, 330, 30],
  ['战术板 便携款', 2, 45, 420, 60],
  ['硬胶套 25 只装', 1, 15.8, 150, 260],
]

/**
 * Ids follow the order of the table, 9201 for the first row, so a row put in between shifts the
 * ids of all after it.
 */
const FIRST_ID = 9201
const all = slice('starGoods', (world): Record<number, StarGoods> => {
  const goods = rows(world).map(([name, cate_id, price, stars, total, more], at): StarGoods => {
    // Between a quarter and 95 percent of the total: 50 to 190 of 200. Rounding up keeps a single
    // piece in stock, since 1 × 0.25 still gives 1.
    const left = Math.ceil(total * (0.25 + world.random() * 0.7))
    return {
      product_id: FIRST_ID + at,
      cate_id,
      name,
      price: cents(price),
      stars,
      total,
      left,
      perUser: 1,
      taken: {},
      ...more,
    }
  })
  // Keyed by id for goodsOf. Object.values goes through whole-number keys in ascending order, so
  // the list keeps the order of the table.
  return Object.fromEntries(goods.map((one) => [one.product_id, one]))
})

function goodsOf(world: World, id: unknown): StarGoods {
  const found = all(world)[Number(id)]
  if (!found) throw notMine('商品已下架')
  return found
}

/**
 * The warehouse gets the price as text with two decimals: 990 cents become "9.90".
 */
const product = (world: World, { product_id, name, price }: StarGoods) =>
  warehouseGoods(world, product_id, name, (price / 100).toFixed(2), { more: { recycling_type: -1 } })

answer(getStarCategory, () => CATEGORIES.map((cate_name, at) => ({ cate_id: at + 1, cate_name })))

answer(starProductList, ({ world, user }, { cate_id, sort, ...query }) => {
  // Without a category all goods are listed. They are sorted before paging, so the order holds
  // across pages.
  const found = Object.values(all(world)).filter((one) => !cate_id || one.cate_id === Number(cate_id))
  return {
    list: paged(sorted(found, sort), query, 15).map((one) => ({
      product_id: one.product_id,
      image: product(world, one).image,
      store_name: one.name,
      up_time: opening(world, one),
      user_receives_limit: one.perUser,
      remain_count: one.left,
      stock: one.total,
      star_value: one.stars,
    })),
    star_point: balance(user, 'stars'),
  }
})

// Guests may look too, so `user` can be missing and the balance is then 0. `stock` means the
// pieces left here, while in starProductList it is the total and `remain_count` what is left.
answer(getProductDetail, { guest: true }, ({ world, user }, id) => {
  const one = goodsOf(world, id)
  // The shop's fields are taken out of the record because the page expects them under `merchant`.
  const { mer_logo, mer_show_name, contact_code, image, ...record } = product(world, one)
  const unique = `${one.product_id}`
  return {
    ...record,
    image,
    slider_image: [image],
    content: {
      content: `<p><strong>${one.name}</strong></p><p>球星俱乐部会员专享，兑换成功后进入您的仓库，可随时申请提货或赠送给好友。</p><p><img src="${image}" alt=""></p>`,
    },
    merchant: { is_trader: 1, mer_logo, mer_show_name, contact_code },
    stock: one.left,
    unique,
    sku: { '': { unique, stock: one.left, price: record.price, image } },
    star_value: one.stars,
    my_star_point: user ? balance(user, 'stars') : 0,
    up_status: opening(world, one) ? 1 : 2,
    up_time: opening(world, one),
    sales: one.total - one.left,
    unit_name: '件',
    activity: [],
    temp: { name: '提货时计算', info: '兑换的商品先进入仓库，申请提货时按收货地址计算运费，多件合并只收一次。' },
    guaranteeTemplate: [],
    erp_product_id: one.product_id,
  }
})

answer(starBuyStoreItem, ({ world, user }, request) => {
  const one = goodsOf(world, request.product_id)
  const num = Number(request.num)
  // Somebody who hasn't bought this yet has no entry, which counts as 0.
  const taken = one.taken[user.uid] ?? 0
  // Rules out fractions, zero and negative numbers; a negative one would pass the checks of stock
  // and limit below and raise the stock.
  if (!Number.isInteger(num) || num < 1) throw refuse(400, '兑换数量有误')
  if (opening(world, one)) throw refuse(400, '还未到兑换时间')
  if (one.left < num) throw refuse(400, '库存不足')
  // With a limit of 3 and 2 already taken, one more passes and two are refused.
  if (taken + num > one.perUser) throw refuse(400, `每人限兑${one.perUser}件`)
  // Comes after all checks and before any change to the goods: if spending throws, stock and count
  // are as they were and nothing is stored.
  spend(world, user, 'stars', num * one.stars, `兑换${one.name}`)
  one.left -= num
  one.taken[user.uid] = taken + num
  store(world, user.uid, product(world, one), num)
  return said('兑换成功')
})

answer(arrivalNoticeApi, ({ world }, { product_id }) => {
  // Called only for its refusal when the goods don't exist.
  goodsOf(world, product_id)
  return said('到货后将第一时间通知您')
})
