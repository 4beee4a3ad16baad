/*
 * Turns breaks, keys and sales into the records that the app reads. productCard makes the row of a
 * list, and breakRecord spreads it and adds stock, limits, ranking and rates; shownKeys does the
 * same with cardKey for the keys of an order. The figures are worked out anew from the current
 * state at each call. A uid of 0 means that no buyer is known, and yes-or-no values go out as 1 or
 * 0 through on.
 */
import { packageOf } from '../benefits/packages.ts'
import { moment, secondsTo } from '../core/clock.ts'
import { picture } from '../core/lists.ts'
import { careCount, followers, merchantOf, OFFICIAL_SHOP } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import type { World } from '../core/world.ts'
import { chanceOf } from '../draws/pools.ts'
import { invitationOf } from './invitations.ts'
import { GIFT_POINTS } from './purchase.ts'
import { type Break, type BreakOrder, type CardKey, type Choice, type Sale, STATUS } from './records.ts'
import { photosOf, teamName } from './seed.ts'
import { PURCHASE_NOTES, RULES } from './shopwindow.ts'
import { sales } from './state.ts'
import { boxesOf, hasFirstPrice, holderOf, limitOf, stockOf, teamStock } from './stock.ts'

/** Breaks, keys and purchases in the words of the app's records. */

export const on = (value: unknown) => (value ? 1 : 0) as 0 | 1
/**
 * Newest first. sort works in place, but on the new array that filter made, so the stored sales
 * keep their order.
 */
export const salesOf = (world: World, { product_id }: Pick<Break, 'product_id'>): Sale[] =>
  sales(world)
    .filter((sale) => sale.product_id === product_id)
    .sort((a, b) => b.time - a.time)

/** Who bought, for everybody's eyes. */
export const shownBuyer = ({ isAnonymous, nickname, avatar }: Sale) =>
  isAnonymous ? { nickname: '匿名用户', avatar: picture('avatar', '匿名') } : { nickname, avatar }

export function ago(world: World, time: number): string {
  // Rounds down at each step: 119 minutes read as 1小时前, and 1440 are the first to count as a day.
  // A time ahead of now gives a negative number and reads as 刚刚.
  const minutes = Math.floor((world.now() - time) / 60_000)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  return minutes < 1440 ? `${Math.floor(minutes / 60)}小时前` : `${Math.floor(minutes / 1440)}天前`
}

/** "39.90", or "29.90~99.90" where teams differ. */
export function priceText({ price, teams, way }: Break): string {
  // Sold by team, a break needs at least one team, as Math.min of nothing is Infinity.
  const prices = way === 'teams' ? teams.map((team) => team.price) : [price]
  const [low, high] = [Math.min(...prices), Math.max(...prices)]
  return low === high ? yuan(low) : `${yuan(low)}~${yuan(high)}`
}

/** The fields that tell how shares are bought. */
export const buyWay = ({ way, tag }: Break) => ({
  random_tag: tag,
  random_type: { share: 1, left: 2, teams: 2, boxes: 3 }[way],
  is_half: on(way === 'left'),
  is_half_random: on(way === 'left'),
})

/** A break as a row of a list. */
export function productCard(world: World, product: Break, uid = 0) {
  const shop = merchantOf(world, product)
  // The uid changes the result for breaks sold by boxes: those in the viewer's own cart count as
  // left.
  const { total, left } = stockOf(world, product, uid)
  return {
    product_id: product.product_id,
    mer_id: product.mer_id,
    product_type: product.product_type,
    store_name: product.name,
    image: product.image,
    is_end: on(product.status === STATUS.published), // a group that didn't fill has sold nothing
    have_fission: on(product.inviteGoal),
    is_live: on(product.isLive),
    pokemon_theme_color: product.theme,
    pokemon_status: product.boughtWith === 'club' ? 2 : 0,
    ...buyWay(product),
    price: priceText(product),
    is_first_buy: on(hasFirstPrice(world, product, uid)),
    first_buy_price: product.firstPrice === undefined ? '' : yuan(product.firstPrice),
    surplus_num: left,
    total_num: total,
    fleetProductBuyList: [],
    mer_logo: shop.logo,
    mer_show_name: shop.name,
    open_card_status: product.status,
    secret_price: priceText(product),
    desc: product.about,
  }
}

/**
 * Must not exceed the number of GIFTS, since each ranked place reads the gift at its index.
 */
const RANKED = 5
const GIFTS = ['88元优惠券', '38元优惠券', '18元优惠券', '官方卡砖', '官方卡套']

/** The biggest buyers, by shares; a share is worth its price in rank points. */
function ranking(world: World, product: Break, uid: number) {
  const buyers = new Map<string, { sale: Sale; num: number }>()
  // Sales come newest first and each one replaces the stored sale, so a buyer ends up shown by the
  // oldest purchase, and is anonymous if that one was. The shares add up: 3 and then 2 make 5.
  for (const sale of salesOf(world, product)) {
    // Seeded buyers all have uid 0, so their nickname tells them apart.
    const name = sale.uid ? String(sale.uid) : sale.nickname
    buyers.set(name, { sale, num: (buyers.get(name)?.num ?? 0) + sale.num })
  }
  // The price is in cents, so this gives points per yuan: 3 shares at 3990 are 119.7, rounded to
  // 120. It takes the price of the break even where teams differ.
  const worth = (num: number) => Math.round((num * product.price) / 100)
  // Sorting is stable and the Map keeps the order of first entry, so among equals the one who
  // bought last stands first.
  const sorted = [...buyers.values()].sort((a, b) => b.num - a.num)
  // Places count from 1, and 0 means not on the list, because findIndex gives -1 there. Without a
  // uid the search is skipped, as 0 would match the first seeded buyer.
  const place = uid ? sorted.findIndex(({ sale }) => sale.uid === uid) + 1 : 0
  return {
    top_few: RANKED,
    user_buy_list: sorted.slice(0, RANKED).map(({ sale, num }, index) => ({
      user_info: { user: shownBuyer(sale), point: worth(num) },
      coupon_type: 0,
      from_type: '',
      coupon_name: GIFTS[index]!,
      coupon_price: '',
      use_min_price: '',
      reware_name: GIFTS[index]!,
    })),
    on_list: on(place > 0 && place <= RANKED),
    on_list_count: place,
    my_buy_point_info: place ? worth(sorted[place - 1]!.num) : 0,
    my_list_info: {
      coupon_type: 0,
      from_type: '',
      coupon_name: GIFTS[place - 1] ?? '',
      coupon_price: '',
      use_min_price: '',
    },
  }
}

/** How likely each card type is, the rarest first: of the keys that are left, for each team where some were chosen. */
function rates({ keys, teams }: Break, chosen?: Choice['teams']) {
  const ratesOf = (pool: CardKey[], team = '') => {
    // The types come from the whole pool but the counts from what is left, so a sold-out type
    // stays in the list with 0 keys.
    const left = pool.filter(({ sale }) => !sale)
    const kinds = [...new Set(pool.map(({ kind }) => kind))].map((kind) => ({
      secret_name: `${team} ${kind}`.trim(),
      rate: chanceOf(left.filter((key) => key.kind === kind).length, left.length),
    }))
    return kinds.sort((a, b) => a.rate - b.rate)
  }
  if (!chosen) return ratesOf(keys)
  // Each chosen team is measured against its own remaining keys, so the rates of two teams are two
  // separate sets.
  return chosen.flatMap(({ team_id }) =>
    ratesOf(
      keys.filter((key) => key.team_id === team_id),
      teamName(teams, team_id),
    ),
  )
}

/** The record of a break's page. */
export function breakRecord(world: World, product: Break, uid = 0, chosen?: Choice['teams']) {
  const shop = merchantOf(world, product)
  const { total, left, waiting } = stockOf(world, product, uid)
  // limit.now is Infinity for a break without a limit, so fit_surplus_num then equals what is
  // left. With 21 left and 6 allowed it is 6, and the outer Math.max keeps it from going below 0.
  const limit = limitOf(world, product, uid)
  // Other ways have no numbered boxes to show, so their lists go out empty.
  const { sold, held } = product.way === 'boxes' ? boxesOf(world, product, uid) : { sold: [], held: [] }
  // The order of the fields counts, as later ones replace those spread before. productCard sets
  // is_end just for a published break; the is_end further down overrides it with 1 for any break
  // that is not on sale.
  return {
    ...productCard(world, product, uid),
    store_info: product.about,
    series: product.series,
    specifications: product.packing,
    open_sale_time: moment(product.started).slice(0, 16),
    up_duration: Math.max(1, Math.ceil((product.ends - product.started) / 86_400_000)),
    open_card_end_down: product.status === STATUS.onSale ? secondsTo(world, product.ends) : 0,
    total_num: total,
    surplus_num: left,
    wait_pay_count: waiting,
    fit_surplus_num: Math.max(0, Math.min(left, limit.now)),
    is_limit: on(product.limit),
    limit_count: limit.count,
    surplus_limit_count: limit.surplus,
    limit_type: limit.hours ? 2 : 1,
    limit_count_time: limit.hours,
    limit_buy_countdown: limit.wait,
    is_official_mer: on(shop.mer_id === OFFICIAL_SHOP),
    care_count: careCount(world, shop),
    group_qi_num: shop.completed,
    attention_status: on(followers.has(world, uid, shop.mer_id)),
    wechat_number: shop.wechat,
    contact_code: '',
    good_card_image_status: on(product.goodCards.length),
    good_card_images: product.goodCards,
    coupon_menu_is_show: 1,
    gift_package: packageOf(world, product.product_id, uid),
    activity_config: {
      full_subtraction_status: on(product.reductions.length),
      full_subtraction_list: product.reductions.map((row) => ({ total: plain(row.total), price: plain(row.price) })),
      activity_list: product.activities,
      rank_status: on(product.product_id % 2 && total - left > 10),
      rank_list: GIFTS.map((coupon_name) => ({ coupon_name })),
    },
    ...ranking(world, product, uid),
    is_show_live: on(product.recording),
    display_status: on(product.recording),
    video_address: product.recording?.url ?? '',
    fission: invitationOf(world, product, uid),
    have_original_coupon: product.boughtWith ? { coupon: 1, club: 2 }[product.boughtWith] : 0,
    star_club_jump_image: product.boughtWith === 'club' ? picture('banner', '球星俱乐部-先去俱乐部领取原盒券') : '',
    open_card_rule_info: { purchase_notes: PURCHASE_NOTES, open_card_rule: RULES },
    is_end: on(product.status !== STATUS.onSale),
    gift_point_rate: GIFT_POINTS,
    secret_name_rate: rates(product, chosen),
    total_price: yuan(product.price),
    secret_buy_number: sold.length,
    original_box_buy_list: sold,
    original_box_wait_pay_list: held,
    fu_box_buy_list: sold,
    fu_box_wait_pay_list: held,
  }
}

/** 100 instead of 100.00, as offers are written. */
export const plain = (amount: number) => Number(yuan(amount))

/** The teams of an order, with what each has left for it. */
export const teamRows = (world: World, product: Break, chosen: { team_id: number; num: number }[]) =>
  chosen.map(({ team_id, num }) => {
    // The team must belong to this break: an unknown team_id gives undefined, and reading its name
    // throws.
    const team = product.teams.find((one) => one.team_id === team_id)!
    const surplus_num = teamStock(world, product, team_id).left
    return { team_id, team_name: team.name, num, surplus_num, secret_price: yuan(team.price) }
  })

/** A card key, as checklists and reveals show it. */
export function cardKey(product: Break, key: CardKey) {
  const team_name = teamName(product.teams, key.team_id)
  // filter(Boolean) drops empty parts, so a card without a print run leaves no space at the end of
  // its name.
  const secret_name = [team_name, key.player, key.kind, key.run].filter(Boolean).join(' ')
  // win_status and add_product_id stay 0 until the break is published. Then a hit gets 1 and its
  // own secret_id, and other cards get 2 and 0.
  return {
    secret_id: key.secret_id,
    secret_name,
    player_chinese_name: key.player,
    player_english_name: key.english,
    team_name,
    kazhong: key.kind,
    kazhongbianhao: key.code,
    xianbian: key.run,
    star_secret: secret_name,
    pic: key.isTeamCard ? '/media/card/team.svg' : '',
    vfx_pic: 0,
    shake: on(key.isHit || key.isTeamCard),
    team_image: photosOf(product.teams, key),
    special_effects: key.isTeamCard ? 'TEAM' : '',
    win_status: product.status === STATUS.published ? (key.isHit ? 1 : 2) : 0,
    is_send: 0 as const,
    add_product_id: product.status === STATUS.published && key.isHit ? key.secret_id : 0,
  }
}

/**
 * The number of the order is enough, because keys point to orders through sale and gifts, and an
 * order holds no list of its keys here.
 */
type Owner = Pick<BreakOrder, 'group_order_id'>
/** The keys that an order has now. */
export const keysOf = (product: Break, { group_order_id }: Owner) =>
  product.keys.filter((key) => holderOf(key) === group_order_id)

/** Those that it has given away, too. */
export const shownKeys = (product: Break, { group_order_id }: Owner) =>
  product.keys
    .filter(({ sale, gifts }) => sale === group_order_id || gifts?.includes(group_order_id))
    .map((key) => {
      // Laid over the card when another order holds the key now. With sale 7 and gifts [9], order
      // 7 sees the key as sent with win_status 3, while order 9 sees the plain card. For a key
      // still held the && gives false, and spreading false adds nothing.
      const given = { is_send: 1 as const, win_status: 3, add_product_id: 0 }
      return { ...cardKey(product, key), ...(holderOf(key) !== group_order_id && given) }
    })
