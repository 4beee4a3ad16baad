/*
 * Answers the app's requests about prize draws by turning pools, offers and the log of opened
 * draws into the fields its pages read. Where a pool is needed, known refuses an id without one.
 * Looking at odds or logs changes nothing, whereas opening draws or asking for a progress prize
 * uses up what opening.ts holds for the user. The user's own lists are derived from the same log
 * as the public one.
 */
import {
  aRewardOpenProducts,
  FanDetail,
  FangoodsDetail,
  FanLog,
  FanOpen,
  FanTry,
  getARewardProductList,
  getprogress,
  NewOpenFleetAward,
} from '../../src/api/draws.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { getStoreList } from '../../src/api/warehouse.ts'
import { count } from '../core/counters.ts'
import { answer, notMine, refuse } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { sum, yuan } from '../core/money.ts'
import { users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import {
  announce,
  inWarehouse,
  type Opened,
  opened,
  openedRow,
  openOwned,
  openPaid,
  ownedDraws,
  prizeDetail,
  trial,
} from './opening.ts'
import { chanceOf, lotsOf, type Pool, type PoolPrize, poolOf, prizeOf, realPrizes } from './pools.ts'
import { findOffer, saleOf } from './sales.ts'

/** What the pages of prize draws show. */

const GUEST = { guest: true } as const

function known(world: World, id: unknown): Pool {
  const pool = poolOf(world, id)
  if (!pool) throw refuse(400, '商品已下架')
  return pool
}

answer(FanDetail, GUEST, ({ world, user }, id) => {
  const pool = known(world, id)
  // Each pool is offered for sale by opening.ts, so findOffer finds one wherever known did.
  return {
    ...saleOf(world, findOffer(world, id)!, user),
    progressOpenCount: pool.progress,
    progressOpenRate: pool.progressRate,
    btn_bubble_img: pool.bubble && picture('icon', pool.bubble),
    gift_point_rate: 0,
    gift_package: { package_id: 0 },
  }
})

const byLevel = (prizes: PoolPrize[]) =>
  [...new Set(prizes.map(({ level }) => level))].map(
    (level) => [level, prizes.filter((prize) => prize.level === level)] as const,
  )

/** The odds are those of the next draw; the blanks have theirs, too, but nothing to show. */
answer(FangoodsDetail, GUEST, ({ world }, id) => {
  const pool = known(world, id)
  // Blanks count here, so 2 pieces left among 31 lots show 100 * 2 / 31, about 6.45, and the level
  // rates add up to 100 unless the pool is empty.
  const all = lotsOf(pool).length
  return {
    awardProductList: Object.fromEntries(
      byLevel(realPrizes(pool)).map(([level, prizes]) => [
        level,
        prizes.map(({ product_id, name, image, points, total, left }) => ({
          award_product_id: product_id,
          image,
          store_name: name,
          award_product_surplus: left,
          award_product_total: total,
          award_product_rate: chanceOf(left, all),
          sell_price: points,
        })),
      ]),
    ),
    awardRateList: Object.fromEntries(
      byLevel(pool.prizes).map(([level, prizes]) => [level, chanceOf(sum(prizes.map(({ left }) => left)), all)]),
    ),
  }
})

/**
 * Sorts a copy, since sort works in place; rows of the same time keep the order in which they were
 * logged.
 */
const newest = (rows: Opened[]) => [...rows].sort((a, b) => b.time - a.time)

answer(FanLog, GUEST, ({ world }, id) =>
  newest(opened(world).filter(({ product_id }) => product_id === Number(id)))
    .slice(0, 50)
    .map((row) => ({
      ...openedRow(row),
      image: row.image,
      nickname: row.nickname ?? users(world)[row.uid]?.nickname ?? '',
      avatar: users(world)[row.uid]?.avatar ?? picture('avatar', row.nickname ?? ''),
    })),
)

answer(FanTry, GUEST, ({ world }, id) => trial(world, known(world, id)))
answer(FanOpen, ({ world, user }, id) => openOwned(world, known(world, id), user))
answer(NewOpenFleetAward, GUEST, ({ world, user }, id) => {
  // A guest gets an empty list. Extra progress prizes don't appear in product_list; they are told
  // by getprogress.
  const product_list = user ? openPaid(world, known(world, id), user) : []
  return { product_list, open_point_total: sum(product_list.map(({ gift_score }) => gift_score)) }
})
answer(getprogress, GUEST, ({ world, user }, id) => {
  // Reading uses the announcement up: asking again gives the next one or an empty object.
  const prize = user && announce(world, known(world, id), user)
  return prize ? { image: prize.image, store_name: prize.name } : {}
})

/** Draws that wait to be opened lie in a part of the warehouse of their own. */
answer(getStoreList, ({ world, user }, query) => {
  if (Number(query?.storeType) !== 3) throw notMine('')
  return ownedDraws(world, user.uid).map(({ product_id, num }) => {
    const pool = known(world, product_id)
    // Dresses the unopened draw up as a prize for inWarehouse; 0 points make its sell_price 0.00
    // and its recycling_type -1.
    const asPrize = { ...pool, points: 0, level: '', total: 0, left: 0 }
    return { id: product_id, product_id, num, is_base: 0, product: inWarehouse(world, pool, asPrize) }
  })
})

answer(getProductDetail, GUEST, ({ world }, id) => {
  const prize = prizeOf(world, id)
  if (!prize) throw notMine('商品已下架')
  // Prize ids are the pool's id times 100 plus a position, so 350103 leads back to pool 3501.
  return prizeDetail(world, known(world, Math.floor(prize.product_id / 100)), prize)
})

// The user's

const mine = (world: World, uid: number) => newest(opened(world).filter((row) => row.uid === uid))
/**
 * A Set keeps the order of first appearance, so the pool drawn from most recently comes first and
 * each is listed once.
 */
const joined = (world: World, uid: number) => [...new Set(mine(world, uid).map(({ product_id }) => product_id))]

count('arewardCount', (world, { uid }) => joined(world, uid).length)
answer(getARewardProductList, ({ world, user }) =>
  joined(world, user.uid).map((id) => {
    const { product_id, image, name, price } = known(world, id)
    return { product_id, image, store_name: name, price: yuan(price) }
  }),
)
// Filters before paging, so a page isn't thinned out by rows of other pools. Blanks and progress
// prizes are in the log, too.
answer(aRewardOpenProducts, ({ world, user }, id, paging) =>
  paged(
    mine(world, user.uid).filter(({ product_id }) => product_id === Number(id)),
    paging,
    20,
  ).map(openedRow),
)
