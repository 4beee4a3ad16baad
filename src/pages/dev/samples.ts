/*
 * Fixed records that put widgets into ordinary and extreme states without asking a server. `card`
 * and `coupon` each hold one ordinary record, and a sample names just the fields in which it
 * differs. The other samples are written out whole or built from a short list. Some constants feed
 * others: `LONG` goes into names and titles, `GOODS` into `QUANTITY`, and `COUPONS` into `ORDER`,
 * so a change to one of them shows in several samples.
 */
import type { OrderCheckGroup } from '@/api/checkout'
import type { CouponUserRecord, ProductCard } from '@/api/shared'
import type { PopoverEntry } from '@/components/PopoverView.vue'
import type QuantityPopup from '@/components/QuantityPopup.vue'
import type { ShopCoupon } from '@/components/ShopCouponList.vue'

/**
 * One text for product, shop and coupon names, so that each of them is tried at the same length.
 */
export const LONG = '2026-27 赛季篮球 PRIZM 豪华原箱混拆第128期 超长名称测试，必须在两行之内收住不溢出'

/**
 * `more` is spread last, so a key that is given wins even when its value is undefined: `card({
 * price: undefined })` has no price, not '99.00'.
 */
const card = (more: Partial<ProductCard>): ProductCard => ({
  product_id: 1,
  product_type: 9,
  store_name: '2026-27 晨星篮球原盒 第36期',
  image: '/img/box/晨星篮球.svg',
  price: '99.00',
  surplus_num: 12,
  total_num: 50,
  mer_show_name: '星河卡社',
  fleet_name: '周末快船队',
  random_tag: '选队模式',
  mer_logo: '/img/shop/星河卡社.svg',
  ...more,
})

/**
 * The index runs from 0 to 6, and the pictures from 买家0.svg to 买家6.svg. Two cards share this one
 * array, so a change made to it in place would show in both.
 */
const buyers = Array.from({ length: 7 }, (_, index) => ({ avatar: `/img/avatar/买家${index}.svg` }))

/**
 * Prices are text because they can be a range such as '30~50', which no number could hold. 空记录
 * goes round `card` on purpose of its state: with the defaults filled in it would not be empty.
 */
export const CARDS: [state: string, item: ProductCard, tips?: boolean][] = [
  ['普通', card({})],
  ['混合列表', card({}), true],
  ['超长名称与价格', card({ store_name: LONG, price: '1234567.89', mer_show_name: LONG })],
  ['价格区间', card({ price: '30~50', random_tag: '混合随机' })],
  ['首购价', card({ price: '30~50', is_first_buy: 1, first_buy_price: '9.9', have_fission: 1 })],
  ['没有价格', card({ price: undefined, random_tag: '', mer_logo: '' })],
  ['直播中', card({ is_live: 1, product_type: 11, random_tag: '随机球员' })],
  ['已售罄', card({ is_end: 1, surplus_num: 0 })],
  ['已结束无图', card({ is_end: 1, image: '', surplus_num: 0 })],
  ['图片很慢', card({ image: '/img/slow/晨星篮球.svg' })],
  ['图片失败', card({ image: 'data:image/png;base64,AAAA' })],
  ['卡册', card({ product_type: 7, is_card_book: 1, card_book_image: '/img/card/卡册.svg', total_collect_number: 86 })],
  ['买家头像', card({ fleetProductBuyList: buyers, product_type: 6, pokemon_theme_color: 2, pokemon_status: 1 })],
  ['买家头像与长价格', card({ fleetProductBuyList: buyers, price: '12345678.90', surplus_num: 128, total_num: 1500 })],
  [
    '有名条的卡册',
    card({
      product_type: 7,
      is_card_book: 1,
      card_book_image: '/img/card/卡册.svg',
      card_book_name_image: '/img/banner/名条.svg',
      total_collect_number: 12345678,
      price: '12345678.90',
    }),
  ],
  ['数字巨大', card({ price: '1234567890.12', surplus_num: 12345678, total_num: 1234567890 })],
  ['空记录', {}],
  ['库存为零', card({ total_num: 0, surplus_num: 0, pokemon_theme_color: 1 })],
]

/** Many cards for the measurement: none is like another. */
export const manyCards = (count: number): ProductCard[] =>
  Array.from({ length: count }, (_, index) =>
    card({
      product_id: index,
      store_name: `晨星篮球原盒 第${index + 1}期`,
      price: String(index + 0.5),
      surplus_num: index % 50,
    }),
  )

/**
 * The spread is shallow: whoever overrides the inner `coupon` replaces it whole and has to repeat
 * the fields that should stay.
 */
const coupon = (more: Partial<CouponUserRecord>): CouponUserRecord => ({
  coupon_user_id: 1,
  coupon_id: 1,
  coupon_title: '新人满减券',
  coupon_price: 20,
  use_min_price: 100,
  end_time: '2027-01-31 到期',
  is_use_time: 1,
  can_use: 1,
  is_lock: 0,
  mer_id: 1,
  mer_logo: '/img/shop/星河卡社.svg',
  mer_show_name: '星河卡社',
  from_type: '',
  use_rule: '',
  coupon: { coupon_id: 1, type: 2, coupon_type: 0, status: 1, admin_status: 1 },
  ...more,
})

/**
 * The rows differ in `coupon_user_id` but share `coupon_id` 1, so only the former can tell them
 * apart, as a list key must. The amount comes once as a number and once as text, since both forms
 * have to be shown.
 */
export const COUPONS: CouponUserRecord[] = [
  coupon({}),
  coupon({ coupon_user_id: 2, coupon_price: '12345.67', coupon_title: LONG, can_use: 0 }),
  coupon({ coupon_user_id: 3, is_lock: 1, coupon_title: '待支付订单占用' }),
]

/**
 * The first coupon has all the details, with 88 of 100 left. The second leaves out the date, rule,
 * shop and counts, and has 0 for both the minimum price and the limit, so a widget has to cope
 * with absent values as well as zeros.
 */
export const SHOP_COUPONS: ShopCoupon[] = [
  {
    exchange_code: 'A1',
    coupon_name: '全场满减',
    coupon_price: 30,
    use_min_price: 200,
    type: 2,
    end_time: '2027-02-01',
    use_rule: '每单限用一张，不与首购优惠同享。',
    mer_logo: '/img/shop/星河卡社.svg',
    mer_show_name: '星河卡社',
    remain_count: 88,
    total_count: 100,
    user_receives_limit: 3,
    get_count: 1,
  },
  {
    exchange_code: 'A2',
    coupon_name: LONG,
    coupon_price: '99999.00',
    use_min_price: 0,
    type: 3,
    user_receives_limit: 0,
  },
]

/**
 * A `sku` key joins one value of each attribute with a comma, in the order of `attr`: 颜色, then 数量,
 * gives '透明,单个'. Of the four combinations one has 3 in stock, one has 0, and the two with 五个装 have
 * no entry at all. The checked values make up the first key.
 */
const GOODS = {
  product_id: 8,
  store_name: '磁吸卡砖 35PT',
  price: '18.00',
  attr: [
    { attr_name: '颜色', attr_value: [{ attr: '透明', check: true }, { attr: '黑边' }] },
    { attr_name: '数量', attr_value: [{ attr: '单个', check: true }, { attr: '五个装' }] },
  ],
  sku: {
    '透明,单个': { stock: 3, unique: 'u1', image: '/img/box/卡砖.svg' },
    '黑边,单个': { stock: 0, unique: 'u2', image: '/img/box/黑边卡砖.svg' },
  },
}

/** Edited text with what must never run. */
export const HTML =
  '<h3>公告</h3><p>文字与<a href="/pages/dev/widgets?again=1">链接</a></p><script>alert(1)</script><img src=x onerror="alert(1)">' +
  '<svg><a xlink:href="https://example.com"><text y="20">画里的链接</text></a></svg>'

/**
 * One entry for each look: an icon with a three-digit number, an icon with a dot, a picture under
 * a long name, and a name alone.
 */
export const ENTRIES: { name: string; icon?: 'box' | 'coupon'; pic?: string; num?: number; dot?: boolean }[] = [
  { name: '订单', icon: 'box', num: 120 },
  { name: '优惠券', icon: 'coupon', dot: true },
  { name: '很长很长的名称', pic: '/img/icon/礼包.svg' },
  { name: '没有图片' },
]

export const PICTURES = ['/img/banner/新春.svg', '/img/banner/直播.svg', '/img/banner/上新.svg']

/**
 * The value is the place in the list, so a reason put in the middle shifts those after it. The
 * first one has 0, which is falsy: a test for truth would take it for no choice.
 */
export const CHOICES: { text: string; value: number; isSelected?: boolean }[] = [
  '不想要了',
  '选错了球队',
  '一个很长很长很长很长很长很长很长很长很长很长很长很长的原因',
  '价格太高',
  '地址填错了',
  '重复下单',
  '等得太久',
  '其他原因',
].map((text, value) => ({ text, value }))

/**
 * Taken from the component itself, so a prop that is renamed or retyped there makes the samples
 * below fail the type check.
 */
type QuantityProps = InstanceType<typeof QuantityPopup>['$props']
/**
 * `satisfies` checks every entry but keeps the keys, so a misspelt sample name is a type error. In
 * 提货数量 the stock of 3 lies below `most` 5, which shows the two limits apart. The `spec` of 规格数量
 * must be a key of `GOODS.sku`.
 */
export const QUANTITY = {
  提货数量: { title: '提货数量', picture: '/img/card/样卡.svg', most: 5, stock: 3 },
  赠送数量: {
    isGift: true,
    title: '赠送数量',
    picture: '/img/card/样卡.svg',
    most: 5,
    goods: { product_id: 404, store_id: 1 },
  },
  图片通知: { face: 'picture', title: '识别到优惠券码', text: '样卡x3', picture: '/img/card/样卡.svg' },
  商家名片: {
    face: 'contact',
    title: '星河卡社',
    text: '微信号 lumivex',
    logo: '/img/shop/星河卡社.svg',
    picture: '/img/shop/二维码.svg',
  },
  确认问题: { face: 'question', title: '确定要兑换成积分吗？' },
  长篇通知: { face: 'notice', title: '发货须知', text: '下单后 48 小时内发货。\n'.repeat(30) },
  规格数量: { face: 'kind', goods: GOODS, spec: '透明,单个', most: 9 },
} satisfies Record<string, QuantityProps>

/**
 * Both belong to page 1, so that one page has two of them to show, with different frequencies.
 */
export const POPOVERS: PopoverEntry[] = [
  { id: 1, popover_page: 1, popover_title: '第一个弹窗', popover_image: '/img/card/弹窗一.svg', pop_frequency: 2 },
  { id: 2, popover_page: 1, popover_title: '第二个弹窗', popover_image: '/img/banner/弹窗二.svg', pop_frequency: 1 },
]

/**
 * Each row is copied before `checked` is added, so `COUPONS` stays as it is. The amounts fit the
 * checked first coupon: 199 - 20 = 179. The cast goes through `unknown` because this is only part
 * of an order, so the compiler won't report a field that is lacking.
 */
export const ORDER = {
  mer_id: 1,
  coupon: COUPONS.map((row, index) => ({ ...row, checked: index === 0 })),
  order: { total_price: 199, coupon_price: 20, pay_price: 179, use_store_coupon: 1 },
} as unknown as OrderCheckGroup
