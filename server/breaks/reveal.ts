/*
 * Registers the answers for endpoints that show won keys and purchase records; the registration
 * runs once, when the module loads. The reveal endpoints go through wonKeys, which leads from the
 * buyer's order to its break and on to the keys shown for it. The record lists take their rows
 * from bought.ts or shownKeys and cut them into pages of 20. Card keys and lucky boxes share their
 * handlers, so loops register a pair at a time.
 */
import {
  openCardOrderInfo,
  openCardRecordDetailListApi,
  openCardRecordListApi,
  openCardSecretMyListApi,
  productReadErrApi,
  type RevealQuery,
  rubbingOpenCardInfo,
  rubbingOpenCardTeamInfo,
} from '../../src/api/records.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { merchantOf } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { boughtBy, orderInfo, productOrders, reads, recordList } from './bought.ts'
import { CARD_KEY, LUCKY_BOX } from './records.ts'
import { breakOf, orders } from './state.ts'
import { shownKeys } from './views.ts'

/** The keys that a paid order won, and what a buyer has bought. */

/** An order that was never paid has no keys: its buyer hears that, not an error. */
function wonKeys(world: World, user: User, { order_id }: RevealQuery) {
  // The uid goes into the lookup along with the order number, and the break is taken from the
  // order, not from the request.
  const order = orders.own(world, user.uid, order_id)
  const product = breakOf(world, order.product_id)
  return { mer_log: merchantOf(world, product).logo, keys: shownKeys(product, order) }
}

for (const endpoint of [rubbingOpenCardInfo.cardKey, rubbingOpenCardInfo.luckyBox]) {
  answer(endpoint, ({ world, user }, query) => {
    const { mer_log, keys } = wonKeys(world, user, query)
    // carmi_num counts all keys of the order, while carmi_list holds just the page asked for.
    return { carmi_num: keys.length, carmi_list: paged(keys, query), mer_log }
  })
}

for (const endpoint of [rubbingOpenCardTeamInfo.cardKey, rubbingOpenCardTeamInfo.luckyBox]) {
  answer(endpoint, ({ world, user }, query) => {
    const cards = wonKeys(world, user, query).keys.filter(({ special_effects }) => special_effects === 'TEAM')
    return { carmi_num: cards.length, carmi_list: cards }
  })
}

const KINDS = [
  [CARD_KEY, 'cardKey'],
  [LUCKY_BOX, 'luckyBox'],
] as const

for (const [kind, twin] of KINDS) {
  answer(openCardRecordListApi[twin], ({ world, user }, query) => {
    // A missing or unreadable status becomes 0, since Number gives NaN and NaN || 0 is 0.
    return { list: paged(recordList(world, user.uid, kind, Number(query.status) || 0), query, 20) }
  })
  answer(openCardRecordDetailListApi[twin], ({ world, user }, query) => ({
    list: paged(productOrders(world, user.uid, kind, Number(query.product_id), Number(query.status) || 0), query, 20),
  }))
  answer(openCardOrderInfo[twin], ({ world, user }, { order_id }) =>
    orderInfo(world, orders.own(world, user.uid, order_id)),
  )
  answer(openCardSecretMyListApi[twin], ({ world, user }, query) => {
    const word = String(query.keyword ?? '').trim()
    // Status 1 keeps just the keys with a print run number, such as 12/99; another status lets the
    // rest through too.
    const list = boughtBy(world, user.uid, kind)
      .filter(({ product, order }) => product.product_id === Number(query.product_id) && order.state === 'paid')
      .flatMap(({ product, order }) => shownKeys(product, order).map((key) => ({ ...key, order_sn: order.order_sn })))
      .filter(({ secret_name, xianbian }) => secret_name.includes(word) && (xianbian || Number(query.status) !== 1))
    return { list: paged(list, query, 20) }
  })
}

const READ: Record<string, number> = { open_card: CARD_KEY, fu_box: LUCKY_BOX }
answer(productReadErrApi, ({ world, user }, { type }) => {
  const kind = READ[type]
  // Refused before the write, so no time is stored under a key that ends in "undefined".
  if (!kind) throw refuse(400, '参数有误')
  // One time per buyer and kind; a later read replaces the earlier one.
  reads(world)[`${user.uid} ${kind}`] = world.now()
})
