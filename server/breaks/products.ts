/*
 * Builds replies about one break afresh from the world on each request, so no count is cached
 * here. Each handler resolves the id with breakOf, then shapes what the stock and view helpers
 * work out into the fields that the app reads. Where card keys and lucky boxes need the same
 * reply, both endpoints share one function. Only the last handler changes anything: it ends the
 * hold on a buyer's carts.
 */
import {
  getBuySurplusKaMi,
  getOpenCardBuyHistory,
  getOpenCardFuHeBuyHistory,
  getOpenCardFuHeDetail,
  getTeamClass,
  getTeamList,
  openCardDetail,
  openCardNumInfo,
  unlockFuBox,
} from '../../src/api/breaks.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { configuration } from '../core/config.ts'
import { answer } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { yuan } from '../core/money.ts'
import type { World } from '../core/world.ts'
import { crest } from '../files/crests.ts'
import { cartsFor } from './checkout.ts'
import { type Break, STATUS } from './records.ts'
import { BOX_RULES } from './shopwindow.ts'
import { breakOf, carts } from './state.ts'
import { stockOf, teamStock } from './stock.ts'
import { ago, breakRecord, on, salesOf, shownBuyer, teamRows } from './views.ts'

/** A break's page: the record, its counters, who bought, and what can be chosen. Guests may look. */

const GUEST = { guest: true } as const

// A cart id counts only for a signed-in buyer, and only if that cart is for this same break;
// otherwise the plain record goes out. When the cart has chosen teams, team_info is set after the
// spread, so it wins over one that the record may bring.
answer(openCardDetail, GUEST, ({ world, user }, id, cartId) => {
  const product = breakOf(world, id)
  const cart = user && Number(cartId) ? carts.own(world, user, cartId) : undefined
  const teams = cart?.product_id === product.product_id ? cart.choice.teams : undefined
  const record = breakRecord(world, product, user?.uid, teams)
  return teams ? { ...record, team_info: teamRows(world, product, teams) } : record
})

answer(getOpenCardFuHeDetail, GUEST, ({ world, user }, id) => {
  return { ...breakRecord(world, breakOf(world, id), user?.uid), fu_box_rule_info: [BOX_RULES] }
})

function counters(world: World, id: unknown, uid?: number) {
  const product = breakOf(world, id)
  const { left, waiting } = stockOf(world, product, uid)
  return {
    surplus_num: left,
    wait_pay_count: waiting,
    open_card_status: product.status,
    can_refresh: on(product.status === STATUS.onSale),
  }
}
answer(openCardNumInfo.cardKey, GUEST, ({ world, user }, id) => counters(world, id, user?.uid))
answer(openCardNumInfo.luckyBox, GUEST, ({ world, user }, id) => counters(world, id, user?.uid))

const NEWEST = 30

function history(world: World, id: unknown) {
  return salesOf(world, breakOf(world, id))
    .slice(0, NEWEST)
    .map((sale) => ({
      user: shownBuyer(sale),
      is_anonymous_buy: on(sale.isAnonymous),
      buy_num: sale.num,
      create_time_desc: ago(world, sale.time),
    }))
}
answer(getOpenCardBuyHistory, GUEST, ({ world }, id) => history(world, id))
answer(getOpenCardFuHeBuyHistory, GUEST, ({ world }, id) => history(world, id))

answer(getTeamClass, GUEST, ({ world }, id) => {
  // The Set leaves one entry per area. The sort works on this new array, so the order of the
  // break's own teams stays as it was.
  const areas = [...new Set(breakOf(world, id).teams.map(({ area }) => area))].sort()
  return areas.map((area) => ({ team_type: area, image: picture('banner', area) }))
})

/**
 * Takes the world and the break first, so that the result can be handed straight to map. A team
 * with nothing left keeps its row and is only flagged by is_end.
 */
const teamRow = (world: World, product: Break) => (team: Break['teams'][number]) => {
  const { total, taken, left } = teamStock(world, product, team.team_id)
  return {
    team_id: team.team_id,
    team_name: team.name,
    image: crest(team.team_id),
    secret_price: yuan(team.price),
    secret_total_num: total,
    secret_sell_num: taken,
    is_end: on(left <= 0),
  }
}

answer(getTeamList, GUEST, ({ world }, id, area) => {
  const product = breakOf(world, id)
  // Without an area every team passes; with one, the match is exact.
  return product.teams.filter((team) => !area || team.area === area).map(teamRow(world, product))
})

answer(getBuySurplusKaMi, GUEST, ({ world, user }, id) => {
  const product = breakOf(world, id)
  return {
    kami_list: product.teams.map(teamRow(world, product)),
    all_num: stockOf(world, product, user?.uid).left,
    half_price: yuan(product.price),
  }
})

/** What every purchase needs of a product; `sell_price` is in points. */
answer(getProductDetail, GUEST, ({ world }, id) => {
  const product = breakOf(world, id)
  // No uid goes along here, unlike in counters, so the figures do not depend on who asks.
  const { total, left } = stockOf(world, product)
  // The same sum as pointsFor, rounded up: 1999 cents at a rate of 10 make 199.9, so 200 points.
  const sell_price = Math.ceil((product.price * Number(configuration(world).point_buy_rate)) / 100)
  return {
    product_id: product.product_id,
    product_type: product.product_type,
    mer_id: product.mer_id,
    store_name: product.name,
    image: product.image,
    slider_image: product.pictures,
    price: yuan(product.price),
    sell_price,
    stock: left,
    sales: total - left,
    attr: [],
    sku: { '': { unique: `break-${product.product_id}`, stock: left, price: yuan(product.price), sell_price } },
  }
})

/** Leaving the order page lets the boxes go at once. */
answer(unlockFuBox, ({ world, user }, { product_id }) => {
  // Only the hold ends; the carts and what was chosen in them stay.
  for (const cart of cartsFor(world, user, breakOf(world, product_id))) cart.heldUntil = 0
})
