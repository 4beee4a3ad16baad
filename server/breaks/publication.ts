/*
 * Joins a break's keys to the sales that drew them and to the orders that hold them now, and
 * answers with what each viewer may see. The status of the break gates everything: the key lists
 * stay empty while it is on sale or has failed, and cards appear only once it is published. The
 * reports share one function that builds all rows, and the endpoints then split them. A buyer's
 * own winnings are found the other way round, from their paid orders to the keys.
 */
import {
  fuBoxReport,
  openCardReport,
  openCardSecretPublic,
  type ReportCard,
  reportMyCardList,
} from '../../src/api/breaks.ts'
import { getMyCard, getMyCardInfo } from '../../src/api/records.ts'
import { moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { merchantOf } from '../core/merchants.ts'
import { users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { paidOrders } from './purchase.ts'
import { type Break, type CardKey, type Sale, STATUS } from './records.ts'
import { breakOf, breaks, orders } from './state.ts'
import { holderOf } from './stock.ts'
import { cardKey, keysOf, on, salesOf, shownBuyer } from './views.ts'

/** What chance has given to whom: the keys once all are sold, and the cards once the box is open. */

const buyersOf = (world: World, product: Break) =>
  new Map(salesOf(world, product).map((sale): [number, Sale] => [sale.id, sale]))
/** The lists mask every name but this one. */
const publicBuyer = (sale: Sale) => ({ ...shownBuyer(sale), ...(sale.isAnonymous && { nickname: '匿名购买' }) })
/** Nobody can tell that two anonymous purchases are one buyer's. */
const personOf = ({ id, uid, nickname, isAnonymous }: Sale) => (isAnonymous ? id : uid || nickname)

for (const endpoint of [openCardSecretPublic.cardKey, openCardSecretPublic.luckyBox]) {
  answer(endpoint, ({ world }, query) => {
    const product = breakOf(world, query.product_id)
    // For a group that filled up, ends was pulled forward to that moment by completeGroup, so this
    // is when the sale closed.
    const head = { product_name: product.name, create_time: moment(product.ends) }
    // Keys get their sale as soon as they are bought, so without this check a half-sold break
    // would already show who drew what.
    if ([STATUS.onSale, STATUS.failed].some((status) => status === product.status)) return { ...head, series_list: [] }
    const buyers = buyersOf(world, product)
    const word = String(query.keyword ?? '').trim()
    // Keys without a known sale are left out. The search word must occur in secret_name exactly as
    // typed, apart from spaces around it.
    const keys = product.keys.flatMap((key) => {
      const sale = buyers.get(key.sale)
      const { secret_name } = cardKey(product, key)
      return sale && secret_name.includes(word) ? [{ sale, secret_name }] : []
    })
    if (Number(query.status) !== 1) {
      const series_list = paged(keys, query, 20).map(({ sale, secret_name }) => ({ ...publicBuyer(sale), secret_name }))
      return { ...head, series_list }
    }
    // One row per person. Since keys is already filtered, count and secret_arr cover only the keys
    // that match the search. A buyer with two open purchases and one anonymous one gets two rows,
    // because personOf uses the sale's id for the latter.
    const people = [...new Set(keys.map(({ sale }) => personOf(sale)))].map((person) => {
      const own = keys.filter(({ sale }) => personOf(sale) === person)
      return { ...publicBuyer(own[0]!.sale), count: own.length, secret_arr: own.map(({ secret_name }) => secret_name) }
    })
    // Sorting must come before paging, or each page would be ranked only within itself. Equal
    // counts keep the order of their first key.
    return {
      ...head,
      series_list: paged(
        people.sort((a, b) => b.count - a.count),
        query,
        20,
      ),
    }
  })
}

/**
 * Inclusive, and compared with the number after the slash: "3/25" is among the best, "3/99" is
 * not. An empty run gives NaN, which fails the comparison. An isGood of false also overrules a low
 * number.
 */
const BEST = 25
/** The broadcaster says which cards were the best; without a word of his the rarest are. */
export const isBest = ({ run, isGood = Number(run.split('/')[1]) <= BEST }: CardKey) => isGood

/** When the box was opened. */
const drawTime = ({ recording, published = 0 }: Break) => moment(recording?.time ?? published)

/** The cards that a break held, the rarest first. */
function report(world: World, product: Break, uid?: number): (ReportCard & { isMine: boolean })[] {
  if (product.status !== STATUS.published) return []
  const buyers = buyersOf(world, product)
  const owners = new Map(orders.all(world).map((order) => [order.group_order_id, order]))
  // An unnumbered card has no number after the slash, so it gets the largest size and sorts last.
  const size = ({ run }: CardKey) => Number(run.split('/')[1]) || Number.MAX_SAFE_INTEGER
  // The filter makes a new array, so the sort leaves the break's own keys in their order.
  return product.keys
    .filter(({ isHit }) => isHit)
    .sort((a, b) => size(a) - size(b))
    .map((key) => {
      const { secret_name, team_image } = cardKey(product, key)
      const owner = owners.get(holderOf(key))
      // A key that was given away has won for its taker.
      const taker = key.gifts && {
        nickname: users(world)[owner?.uid ?? 0]?.nickname ?? '已注销用户',
        isAnonymous: false,
      }
      // Without gifts, taker is undefined and the spread adds nothing, so the buyer stands. With
      // gifts, the taker's name replaces the buyer's and is never anonymous.
      const winner = { ...buyers.get(key.sale)!, ...taker }
      // The check for undefined is needed: when no owner is found, both sides would be undefined
      // and the card would count as the viewer's.
      const isMine = uid !== undefined && owner?.uid === uid
      return {
        secret_name,
        draw_card_time: drawTime(product),
        user: { nickname: publicBuyer(winner).nickname },
        is_anonymous_buy: on(winner.isAnonymous),
        image: team_image,
        isMine,
        is_my_card: on(isMine),
        is_good_card: on(isBest(key)),
      }
    })
}

for (const endpoint of [reportMyCardList.cardKey, reportMyCardList.luckyBox]) {
  answer(endpoint, ({ world, user }, id) =>
    report(world, breakOf(world, id), user.uid).filter((row) => row.isMine || row.is_good_card),
  )
}
// Exactly the rows that reportMyCardList leaves out, so each card is in one of the two lists. The
// count is taken before paging.
for (const endpoint of [openCardReport, fuBoxReport]) {
  answer(endpoint, ({ world, user }, id, paging) => {
    const rows = report(world, breakOf(world, id), user.uid).filter((row) => !row.isMine && !row.is_good_card)
    return { list: paged(rows, paging), count: rows.length }
  })
}

// --- The cards that somebody won ---

const wonBy = (world: World, product: Break, uid: number) =>
  product.status !== STATUS.published
    ? []
    : paidOrders(world, product)
        .filter((order) => order.uid === uid)
        .flatMap((order) => keysOf(product, order).filter(({ isHit }) => isHit))

answer(getMyCard, ({ world, user }) =>
  breaks(world)
    .filter((product) => wonBy(world, product, user.uid).length)
    .map((product) => ({
      product_id: product.product_id,
      main_product: { image: product.image, store_name: product.name },
      draw_card_time: drawTime(product),
    })),
)

answer(getMyCardInfo, ({ world, user }, { product_id }) => {
  const product = breakOf(world, product_id)
  // Before publication wonBy gives no keys, so the list is empty and count is 0.
  const cards = wonBy(world, product, user.uid).map((key) => cardKey(product, key))
  const { logo, name } = merchantOf(world, product)
  return {
    award_product: cards.map(({ secret_name, team_image }) => ({ image: team_image[0]!, store_name: secret_name })),
    count: cards.length,
    mer_logo: logo,
    mer_show_name: name,
    draw_card_time: drawTime(product),
  }
})
