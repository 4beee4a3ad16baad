/*
 * Trades owned goods for points and splits a set into its pieces. The selling handlers first turn
 * the wanted ids and counts into parts of the owner's rows, then hand these to exchange with a
 * function that values a product. Only products of official merchants whose recycling_type is not
 * -1 can go this way. Splitting uses the same exchange at a worth of zero and then stores the
 * pieces.
 */
import {
  allPointsRedemption,
  allPointsRedemptionSearch,
  sellGoods,
  sellPrize,
  sellStoreItemAll,
  splitGoodsGroup,
  type WarehouseProduct,
} from '../../src/api/warehouse.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { type Entry, entriesOf, exchange, type Part, pointsOf, store, taken } from '../core/holdings.ts'
import { isOfficial } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { goods, SET } from './seed.ts'

/** What people own goes back for points: whole rows by their total, single pieces each by its own whole worth. */

const exchangeable = (world: World, { uid }: User) =>
  entriesOf(world, uid).filter(({ product }) => isOfficial(product) && product.recycling_type !== -1)

/**
 * The price is rounded down before it is multiplied: '12.80' counts as 12, so three pieces give
 * 36, not 38. A missing price, or one that rounds to 0, falls back on pointsOf for one piece.
 */
const pieceWorth = (world: World, product: WarehouseProduct, num: number) =>
  (Math.floor(Number(product.recycle_price)) || pointsOf(world, product, 1)) * num
/** A prize names its worth itself. */
const prizeWorth = (_: World, { sell_price }: WarehouseProduct, num: number) => Math.floor(Number(sell_price)) * num

const partsOf = (world: World, user: User, wanted: [id: unknown, num: unknown][]): Part[] => {
  const all = exchangeable(world, user)
  const totals = new Map<number, number>()
  // Counts for the same id are added up first, so two lines of one product cannot both pick the
  // same row.
  for (const [id, num] of wanted) {
    // A missing count becomes NaN and is refused like 0 or 1.5. This runs before exchange is
    // called, so one bad line stops the whole request.
    if (!Number.isInteger(Number(num)) || Number(num) < 1) throw refuse(400, '兑换数量有误')
    totals.set(Number(id), (totals.get(Number(id)) ?? 0) + Number(num))
  }
  return [...totals].flatMap(([id, num]) => {
    const entries = all.filter(({ product_id }) => Number(product_id) === id)
    // With rows of 2, 1 and 4 pieces, asking for 4 takes the third row alone; asking for 3 matches
    // none, so taken gets all three rows to draw from.
    const exact = entries.find((entry) => entry.num === num) // the row that was tapped
    return taken(exact ? [exact] : entries, num)
  })
}

// Without a product_key, pointsOf values the whole count at once; with one, a single piece is
// valued and then multiplied.
answer(sellGoods, ({ world, user }, id, { num, product_key }) => {
  exchange(world, user, partsOf(world, user, [[id, num]]), product_key === undefined ? pointsOf : pieceWorth)
})
answer(sellPrize, ({ world, user }, { id, num }) => {
  exchange(world, user, partsOf(world, user, [[id, num]]), prizeWorth)
})

/**
 * Pairs by position: ids '7001,7002' with nums '2,1' give 7001 twice and 7002 once. An id without
 * a count gets undefined, which partsOf refuses; surplus counts are ignored.
 */
const listed = ({ ids, nums }: { ids: string; nums: string }): [unknown, unknown][] => {
  const counts = String(nums).split(',')
  return String(ids)
    .split(',')
    .map((id, at) => [id, counts[at]])
}
answer(sellStoreItemAll, ({ world, user }, rows) => {
  exchange(world, user, partsOf(world, user, listed(rows)), pieceWorth)
})
answer(allPointsRedemptionSearch, ({ world, user }, rows) => {
  exchange(world, user, partsOf(world, user, listed(rows)))
})
// A row has the id and num of a part itself, so the rows go in unchanged and in full.
answer(allPointsRedemption, ({ world, user }) => {
  exchange(world, user, exchangeable(world, user))
})

/**
 * The order matters: the position is added to 7031, so the three pieces get the ids 7031 to 7033.
 */
const SET_HOLDS = ['凯斯特尔', '阿什当', '洛克米尔']

answer(splitGoodsGroup, ({ world, user }, id) => {
  // The id must be both owned and equal to SET; anything else finds no row and is refused below.
  const isIt = ({ product_id }: Entry) => Number(product_id) === Number(id) && Number(id) === SET
  const [set] = entriesOf(world, user.uid).filter(isIt)
  if (!set) throw refuse(400, '该商品不支持拆分')
  // One set leaves its row for no points before the pieces are stored; further sets stay whole.
  exchange(world, user, [{ id: set.id, num: 1 }], () => 0)
  return SET_HOLDS.map((name, at) => {
    const piece = goods(world, 7031 + at, `晨曦 切片卡 ${name}`, '130.00')
    store(world, user.uid, piece)
    const { product_id, store_name, image, price = 0 } = piece
    return { product_id, store_name, image, price }
  })
})
