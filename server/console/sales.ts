/*
 * Answers a merchant's questions about its breaks: which ones it has and how far they are sold,
 * who bought shares, and how much each buyer took. Breaks are limited to the user's merchants,
 * either by filtering or through `ownBreak`. Purchase records and the buyer list both start from
 * `soldOrders`, which joins each sale with its order where there is one and derives the missing
 * details otherwise.
 */
import { openCardBuyRecordApi, openCardDataApi, openCardUserBankListApi } from '../../src/api/console.ts'
import { type Break, CARD_KEY, LUCKY_BOX, type Sale } from '../breaks/records.ts'
import { breaks, orders } from '../breaks/state.ts'
import { priceText, salesOf } from '../breaks/views.ts'
import { moment } from '../core/clock.ts'
import { answer, type Call } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { merchantsRunBy } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import { users } from '../core/users.ts'
import { hash, type World } from '../core/world.ts'
import { ownBreak } from './desk.ts'

/** What a merchant sold, and to whom: for the merchant's own people alone. */

const wordOf = ({ keyword }: { keyword?: unknown }) => String(keyword ?? '').trim()

/**
 * A key counts as sold once it carries a `sale`, so the sold number can never exceed
 * `secret_number`.
 */
function salesRow(product: Break) {
  const { product_id, image, name: store_name, keys, status, series, packing, tag, started } = product
  return {
    product_id,
    image,
    store_name,
    series,
    secret_buy_number: keys.filter(({ sale }) => sale).length,
    secret_number: keys.length,
    open_sale_time: moment(started),
    open_card_status: status,
    specifications: packing,
    random_tag: tag,
    secret_price: priceText(product),
  }
}

for (const [kind, twin] of [
  [CARD_KEY, 'cardKey'],
  [LUCKY_BOX, 'luckyBox'],
] as const) {
  answer(openCardDataApi[twin], ({ world, user }, query) => {
    // A user who runs no merchant gets an empty list, not a refusal.
    const shops = merchantsRunBy(world, user).map(({ mer_id }) => mer_id)
    const rows = breaks(world)
      .filter(({ mer_id, product_type }) => shops.includes(mer_id) && product_type === kind)
      .filter(({ product_id }) => !query.product_id || product_id === Number(query.product_id))
      .filter(({ name }) => name.includes(wordOf(query)))
      .sort((a, b) => b.started - a.started)
    return { list: paged(rows, query, 20).map(salesRow) }
  })

  answer(openCardBuyRecordApi[twin], (call, query) => {
    // The rows are built in full before the search, because the phone and order number it looks
    // through may exist only after `soldOrders` has derived them.
    const rows = soldOrders(call, ownBreak(call, query.product_id, kind))
    const word = wordOf(query)
    const isMeant = (texts: string[]) => texts.some((text) => text.includes(word))
    return {
      list: paged(
        rows.filter(({ nickname, phone, order_sn }) => isMeant([nickname, phone, order_sn])),
        query,
        20,
      ),
    }
  })
}

/** The many others have a number too, which nobody answers. */
const phoneOf = (world: World, { uid, nickname }: Sale) =>
  users(world)[uid]?.phone ?? `199${String(hash(nickname) % 1e8).padStart(8, '0')}`
/**
 * A sale with uid 0 gets a six-digit number from its nickname: a remainder of 334567 becomes
 * 434567. The offset rules out shorter numbers.
 */
const numberOf = ({ uid, nickname }: Sale) => uid || 100_000 + (hash(nickname) % 900_000)

function soldOrders({ world }: Call, product: Break) {
  return salesOf(world, product).map((sale) => {
    // A sale without an order falls back to list price times shares, and its number is built from
    // time and negated id: id -7 at 2026-01-31 20:15:00 gives LX202601312015007.
    const order = orders.all(world).find(({ group_order_id }) => group_order_id === sale.id)
    const { avatar, nickname, num, time } = sale
    return {
      avatar,
      nickname,
      uid: numberOf(sale),
      total_num: num,
      phone: phoneOf(world, sale),
      price: yuan(order?.pay ?? product.price * num),
      create_time: moment(time),
      order_sn: order?.order_sn ?? `LX${moment(time).replace(/\D/g, '')}${-sale.id}`,
    }
  })
}

answer(openCardUserBankListApi, (call, query) => {
  const product = ownBreak(call, query.product_id)
  const all = soldOrders(call, product)
  // Buyers are told apart by phone, not by uid or nickname, so sales that share a phone are merged
  // and the first one lends its avatar and nickname.
  const buyers = [...new Set(all.map(({ phone }) => phone))].map((account) => {
    const own = all.filter(({ phone }) => phone === account)
    const { avatar, nickname } = own[0]!
    // Based on the list price, even where an order was paid at another amount: 3 shares at 1250
    // make 37.5, rounded to 38.
    const total_point = Math.round((sum(own.map(({ total_num }) => total_num)) * product.price) / 100)
    return { avatar, nickname, account, total_point }
  })
  const word = wordOf(query)
  // The search runs on finished totals, so a word narrows the list without changing anybody's
  // points.
  const rows = buyers
    .filter(({ nickname, account }) => nickname.includes(word) || account.includes(word))
    .sort((a, b) => b.total_point - a.total_point)
  return paged(rows, query, 20)
})
