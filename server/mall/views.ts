/*
 * Turns the mall's goods into the shapes that the app reads: rows of a list, the detail page and
 * products in a warehouse. `listed` is the base that the lists, the relations and the detail
 * share, and `seller` describes the merchant the same way in all of them. Stored prices are
 * converted by `yuan` on the way out, while points go out as they are. A variant in a warehouse
 * gets an id of its own, the product's times 100 plus the variant's position: the second variant
 * of 10201 becomes 1020101.
 */
import { userDiceInfo } from '../../src/api/activities.ts'
import { RELATION } from '../../src/api/codes.ts'
import { getProductDetail, getProductHot, getProductslist, type MallGoods, type Review } from '../../src/api/mall.ts'
import { getUserPoint } from '../../src/api/points.ts'
import type { WarehouseProduct } from '../../src/api/warehouse.ts'
import { answer } from '../core/endpoints.ts'
import { hasWords, paged, picture } from '../core/lists.ts'
import { merchantOf, OFFICIAL_SHOP } from '../core/merchants.ts'
import { balance, yuan } from '../core/money.ts'
import { relation, showRelations } from '../core/relations.ts'
import type { World } from '../core/world.ts'
import { belongsTo } from './categories.ts'
import { findGoods, type Goods, goodsOf, mallGoods, stockOf } from './goods.ts'

/** Goods as the app reads them. */

const GUEST = { guest: true } as const
const favourites = relation(RELATION.goods, (world, id) => Boolean(findGoods(world, id)))

/**
 * The official shop is marked by `is_trader` 1 and has no type name; other merchants get 0 and a
 * label. Both values hang on the same comparison, so they can't disagree.
 */
const seller = (world: World, goods: Goods) => {
  const { name, logo, wechat } = merchantOf(world, goods)
  const isOwn = goods.mer_id === OFFICIAL_SHOP
  return {
    type_name: isOwn ? '' : '入驻卡社',
    is_trader: isOwn ? 1 : 0,
    mer_logo: logo,
    mer_show_name: name,
    contact_code: picture('code', wechat),
  }
}

/**
 * `price` is money and `sell_price` is points, so the two can't be compared. The rating and the
 * number of replies are derived and stay the same between calls as long as the goods do: product
 * 10203 is rated 4 + 3 / 10 = 4.3, and 500 sold give 500 % 97 = 15 replies. The goods need at
 * least one picture, since the first is taken without a check.
 */
export const listed = (world: World, goods: Goods): MallGoods => ({
  product_id: goods.product_id,
  product_type: goods.product_type,
  store_name: goods.name,
  image: goods.pictures[0]!,
  price: yuan(goods.price),
  vip_price: 0,
  sell_price: goods.points,
  is_hide_price: 0,
  piece_id: goods.pieces ? 1 : 0,
  piece_num: goods.pieces,
  is_join_activity: 0,
  is_manghe: 0,
  merchant: seller(world, goods),
  issetCoupon: goods.mer_id === OFFICIAL_SHOP ? 1 : 0,
  rate: (4 + (goods.product_id % 10) / 10).toFixed(1),
  reply_count: goods.sold % 97,
})

showRelations(RELATION.goods, (world, id) => ({ product: listed(world, goodsOf(world, id)) }))

/** Each variant is a thing of its own there: who owns a size can't have another one sent. */
const ownedId = ({ product_id, variants }: Goods, key: string) =>
  key ? product_id * 100 + Object.keys(variants).indexOf(key) : product_id

/** What lies in somebody's warehouse once it was exchanged. */
export const warehouseProduct = (world: World, goods: Goods, key = ''): WarehouseProduct => ({
  ...seller(world, goods),
  product_id: ownedId(goods, key),
  product_type: 0,
  store_name: key ? `${goods.name} ${key.replace(/,/g, ' ')}` : goods.name,
  image: goods.variants[key]?.image || goods.pictures[0]!,
  mer_id: goods.mer_id,
  price: yuan(goods.price),
  sell_price: yuan(goods.price),
  recycling_type: -1,
  is_show: 1,
  is_prop: 0,
  is_manghe: goods.isBox ? 1 : 0,
  attr: [],
  sku: {},
})

const SHIPPING = '满 99 元包邮，不满收取 8 元运费。\n每日 16:00 前付款的订单当天寄出，偏远地区加 2 至 3 天。'
const GUARANTEES = [
  ['正品保障', '平台自营与入驻卡社的商品均为原封正品，假一赔十。'],
  ['全程录像', '打包过程全程录像，签收后 7 天内可申请查看。'],
  ['破损包赔', '运输中造成的破损由平台先行赔付。\n请在签收当天拍照反馈。'],
]

/**
 * The parts are joined without a separator into one string of HTML. Each option and each picture
 * adds a paragraph; goods without options simply have none of the former.
 */
const introduction = ({ name, pictures, options }: Goods) =>
  [
    `<p><strong>${name}</strong></p>`,
    '<p>由 Lumivex 仓库统一质检、统一发货。兑换成功后商品先进入您的仓库，可随时申请提货，也可以赠送给好友。</p>',
    ...options.map((option) => `<p>可选${option.name}：${option.values.join('、')}</p>`),
    ...pictures.map((address) => `<p><img src="${address}" alt=""></p>`),
  ].join('')

/**
 * The first picture is left out of the review, so goods with a single picture get an empty `pics`.
 * Only the avatar and the pictures depend on the goods.
 */
const review = ({ product_id, pictures }: Goods): Review => ({
  avatar: picture('avatar', `${product_id}`),
  nickname: '橘*水',
  star: 5,
  rate: 4.8,
  create_time: '2026-11-18',
  comment: '包装很用心，里三层外三层，卡片边角完好，第二次回购了。',
  pics: pictures.slice(1),
  merchant_reply_content: '感谢支持，祝您下一箱拆出好卡！',
})

// The fields of `listed` come first, and those below would replace any of the same name. `unique`
// is taken from the first variant, so goods need at least one even when they offer no choice.
// `sku` keeps the keys of `variants`, by which a choice finds its stock and price. The earlier
// price is a fifth higher, rounded to whole cents: 9999 gives 11999. The review is added only
// above 500 sold; at 500 the spread of `false` adds no field.
answer(getProductDetail, GUEST, ({ world, user }, id) => {
  const goods = goodsOf(world, id)
  const [only] = Object.values(goods.variants)
  return {
    ...listed(world, goods),
    mer_id: goods.mer_id,
    slider_image: goods.pictures,
    video_link: goods.video ?? '',
    content: { content: introduction(goods) },
    ot_price: yuan(Math.round(goods.price * 1.2)),
    stock: stockOf(goods),
    unique: only!.unique,
    once_count: goods.most,
    unit_name: '件',
    sales: goods.sold,
    attr: goods.options.map(({ name, values }) => ({
      attr_name: name,
      attr_value: values.map((attr) => ({ attr })),
      attr_values: values,
    })),
    sku: Object.fromEntries(
      Object.entries(goods.variants).map(([key, { unique, stock, price, image }]) => [
        key,
        { unique, stock, price: yuan(price), sell_price: goods.points, image },
      ]),
    ),
    isRelation: favourites.has(world, user?.uid, goods.product_id),
    is_point_buy: goods.takesPoints && !goods.deposit ? 1 : 0,
    activity: [],
    temp: { name: '满 99 元包邮', info: SHIPPING },
    guaranteeTemplate: GUARANTEES.map(([guarantee_name, guarantee_info]) => ({
      guarantee_name: guarantee_name!,
      guarantee_info,
      image: picture('icon', guarantee_name!),
    })),
    erp_product_id: goods.product_id,
    ...(goods.sold > 500 && { topReply: review(goods) }),
  }
})

/** By what the lists are sorted. */
const ORDERS: Record<string, (a: Goods, b: Goods) => number> = {
  sales: (a, b) => b.sold - a.sold,
  // The `price` orders and the `sell_price` orders both compare points, as does the range filter
  // of the list.
  price_asc: (a, b) => a.points - b.points,
  price_desc: (a, b) => b.points - a.points,
  sell_price_asc: (a, b) => a.points - b.points,
  sell_price_desc: (a, b) => b.points - a.points,
  // The highest `product_id` counts as the newest.
  new: (a, b) => b.product_id - a.product_id,
}

// A filter that is missing, empty or 0 does not narrow the list; for the upper bound this means
// that 0 stands for no limit. The bounds are in points and inclusive: 100 to 500 keeps goods of
// exactly 100 and of exactly 500.
answer(getProductslist, GUEST, ({ world }, query) => {
  const { pid, keyword, order, sell_price_on: from, sell_price_off: to, mer_id } = query
  const isWanted = ({ shelf, name, points, mer_id: shop }: Goods) =>
    (!pid || belongsTo(shelf, pid)) &&
    (!mer_id || shop === Number(mer_id)) &&
    hasWords(name, keyword) &&
    points >= (Number(from) || 0) &&
    points <= (Number(to) || Number.POSITIVE_INFINITY)
  const found = mallGoods(world).filter(isWanted)
  // An order that isn't known compares everything as equal, and since the sort is stable the goods
  // keep the sequence they had.
  const sorted = order ? found.sort(ORDERS[String(order)] ?? (() => 0)) : found
  return { list: paged(sorted, query).map((goods) => listed(world, goods)) }
})

// This call passes page and limit as separate arguments, so they are put into the one object that
// `paged` takes.
answer(getProductHot, GUEST, ({ world }, page, limit) => ({
  list: paged(mallGoods(world).sort(ORDERS.sales), { page, limit }).map((goods) => listed(world, goods)),
}))

answer(getUserPoint, ({ user }) => ({ total_point: user.total_point }))
answer(userDiceInfo, ({ user }) => ({ piece_store_num: balance(user, 'pieces') }))
