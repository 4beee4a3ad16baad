/*
 * Answers the lists of breaks and draws and offers the same cards to the catalogue. Breaks become
 * rows through productCard and draws through drawCard, both in a shape that one sort can handle.
 * Each row carries an age for sorting only, which is removed before it leaves. The endpoints
 * differ mainly in the filter they pass on.
 */
import {
  getBoxList,
  getCarList,
  getFanList,
  getFuheList,
  getHomeData,
  getOpenCardList,
  getOriginBoxList,
  getPokemonList,
} from '../../src/api/home.ts'
import { offerProducts } from '../core/catalogue.ts'
import { answer } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { merchants } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import type { World } from '../core/world.ts'
import { allOffers, type DrawOffer } from '../draws/sales.ts'
import { type Break, CARD_KEY, LUCKY_BOX, STATUS } from './records.ts'
import { breaks } from './state.ts'
import { productCard } from './views.ts'

/** The lists of the home tab. */

interface Sort {
  queryType?: string | number
  sortType?: string | number
  page?: number | string
  limit?: number | string
}

/** What the order of a list depends on. */
interface Row {
  price: string
  is_first_buy: number
  first_buy_price: string
  surplus_num: number
  total_num: number
  open_card_status: number
  is_end: number
  /**
   * Smaller is newer. It is the time since the start for breaks, but the product_id for draws.
   */
  age: number
}

/** Rising means from the newest, the cheapest, the one that is nearest to its start. */
const KEYS: Record<string, (row: Row) => number> = {
  new: ({ age }) => age,
  price: ({ is_first_buy, first_buy_price, price }) => Number.parseFloat(is_first_buy ? first_buy_price : price),
  // The part that is left: 5 of 20 gives 0.25 and comes before 16 of 20 with 0.8 when rising.
  progress: ({ surplus_num, total_num }) => surplus_num / total_num,
}

/** What can be bought comes first, whatever the order. */
function sorted<T extends Row>(rows: T[], { queryType, sortType }: Sort): T[] {
  // An unknown or missing queryType gives no key; rows then keep their given order within each
  // rank.
  const key = KEYS[String(queryType)]
  const direction = sortType === 'desc' ? -1 : 1
  // 0 for a row that is on sale and not ended, 1 when one of these fails, 2 when both do. The
  // direction never touches the rank, so 'desc' doesn't bring ended rows to the front.
  const rank = (row: Row) => Number(row.open_card_status !== STATUS.onSale) + row.is_end
  // Works on a copy, since sort would reorder the caller's array.
  return [...rows].sort((a, b) => rank(a) - rank(b) || (key ? direction * (key(a) - key(b)) : 0))
}

export function listBreaks(world: World, test: (product: Break) => boolean, sort: Sort, uid?: number) {
  const rows = breaks(world)
    .filter(test)
    .map((product) => ({ ...productCard(world, product, uid), age: world.now() - product.started }))
  // Sorting must come before paging, or each page would be ordered only within itself.
  return paged(sorted(rows, sort), sort).map(({ age: _, ...row }) => row)
}

/** A team break, a prize draw or a chicken box, as lists show it. */
export function drawCard(world: World, offer: DrawOffer) {
  const { product_id, product_type, mer_id, name, price, total, left, buyers, isLive } = offer
  // Every offer's mer_id must belong to a known shop; there is no fallback for a missing one.
  const shop = merchants(world)[mer_id]!
  // A draw with nothing left gets an is_end of 1, which is what moves it down in sorted, as its
  // status stays on sale. At most six buyers are shown, and the field is left out when the offer
  // has none.
  return {
    ...{ product_id, mer_id, product_type },
    store_name: name,
    image: picture('box', name),
    is_end: left ? (0 as const) : (1 as const),
    is_live: isLive ? (1 as const) : (0 as const),
    price: yuan(price),
    is_first_buy: 0 as const,
    first_buy_price: '',
    surplus_num: left,
    total_num: total,
    mer_logo: shop.logo,
    mer_show_name: shop.name,
    fleet_name: shop.name,
    ...(buyers && { fleetProductBuyList: buyers.slice(0, 6).map(({ avatar }) => ({ avatar })) }),
    open_card_status: STATUS.onSale,
  }
}
/**
 * The product_id stands in for the age, so a rising 'new' puts lower ids first.
 */
const draws = (world: World) => allOffers(world).map((offer) => ({ ...drawCard(world, offer), age: offer.product_id }))

function listDraws(world: World, kinds: number[], sort: Sort) {
  const rows = draws(world).filter(({ product_type }) => kinds.includes(product_type))
  const all = sorted(rows, sort)
  // Without a page the whole list is returned.
  return (sort.page ? paged(all, sort) : all).map(({ age: _, ...row }) => row)
}

// Breaks are built for the given uid, while draws look the same to everybody.
offerProducts((world, uid) => breaks(world).map((product) => productCard(world, product, uid)))
offerProducts((world) => draws(world).map(({ age: _, ...row }) => row))

// Guests may ask as well, so there may be no user, and the uid is then undefined.
answer(getOriginBoxList, { guest: true }, ({ world, user }, sort) =>
  listBreaks(world, (one) => one.isOriginalBox, sort, user?.uid),
)
// Original boxes are left out here, but the next list includes them.
answer(getHomeData, { guest: true }, ({ world, user }, sort) =>
  listBreaks(world, (one) => one.product_type === CARD_KEY && !one.isOriginalBox, sort, user?.uid),
)
answer(getOpenCardList, { guest: true }, ({ world, user }, sort) =>
  listBreaks(world, (one) => one.product_type === CARD_KEY, sort, user?.uid),
)
answer(getPokemonList, { guest: true }, ({ world, user }, sort) =>
  listBreaks(world, (one) => one.theme > 0, sort, user?.uid),
)
answer(getFuheList, { guest: true }, ({ world, user }, sort) =>
  listBreaks(world, (one) => one.product_type === LUCKY_BOX, sort, user?.uid),
)
// Falls back to an empty object because sorted and listDraws read fields from it.
answer(getFanList, { guest: true }, ({ world }, sort) => listDraws(world, [7], sort ?? {}))
// no_kun leaves out type 8, which also has a list of its own below.
answer(getCarList, { guest: true }, ({ world }, sort) => listDraws(world, sort?.no_kun ? [6] : [6, 8], sort ?? {}))
answer(getBoxList, { guest: true }, ({ world }, sort) => listDraws(world, [8], sort))
