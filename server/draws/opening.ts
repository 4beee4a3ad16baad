/*
 * Takes prizes out of pools for users and keeps account of draws that are bought or owned but not
 * yet opened. A paid order enters through sellDraws and waits in held until openPaid; owned draws
 * go one at a time through openOwned. Both end in openOne, which lowers the prize's stock, stores
 * and logs it, credits points and moves the pool's progress. Waiting draws are still among the
 * pool's lots, so the offers subtract them.
 */
import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { NICKNAMES } from '../breaks/shopwindow.ts'
import { moment } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { refuse } from '../core/endpoints.ts'
import { store } from '../core/holdings.ts'
import { picture } from '../core/lists.ts'
import { merchantOf } from '../core/merchants.ts'
import { earn, sum, yuan } from '../core/money.ts'
import { PHONES, type User, userOfPhone, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { lotsOf, type Pool, type PoolPrize, poolOf, pools, totalOf } from './pools.ts'
import { sellDraws } from './sales.ts'

/**
 * Draws belong to somebody until they are opened: those that were paid open all at once, owned ones one by one. What comes
 * out lies in the warehouse and in the log, and is told once.
 *
 *     POST /control/draws { product_id, levels }            the next draws bring these levels, "空门" too
 *     POST /control/owned { phone?, product_id, num }       somebody owns draws that he hasn't paid here
 */
interface Held {
  uid: number
  product_id: number
  num: number
}
export interface Opened {
  uid: number
  product_id: number
  level: string
  name: string
  image: string
  time: number
  /** Of the many others. */
  nickname?: string
}

const GIFT_SCORE = 5

/**
 * Without the buyer as a user, the three owned draws fall to uid 0. Progress holds extra prizes
 * that are already stored but not yet announced.
 */
const held = slice('draws', (world): { paid: Held[]; owned: Held[]; progress: (Held & { prize: PoolPrize })[] } => {
  const { uid = 0 } = userOfPhone(world, PHONES.buyer) ?? {}
  return { paid: [], owned: [{ uid, product_id: 3501, num: 3 }], progress: [] }
})
const coming = slice('coming_draws', (): Record<number, string[]> => ({}))

/**
 * Fills the log with one row for each lot already gone, blanks included: 80 lots with 47 left give
 * 33 rows. They carry uid 0 and a time 0 to 59 hours back.
 */
export const opened = slice('opened_draws', (world): Opened[] =>
  Object.values(pools(world)).flatMap(({ product_id, prizes }) =>
    prizes
      .flatMap((prize) => Array<PoolPrize>(prize.total - prize.left).fill(prize))
      .map(({ level, name, image }) => ({
        uid: 0,
        product_id,
        level,
        name,
        image,
        time: world.now() - Math.floor(world.random() * 60) * 3_600_000,
        nickname: NICKNAMES[Math.floor(world.random() * NICKNAMES.length)],
      })),
  ),
)

const ownedBy = (world: World, uid: number, product_id: unknown) =>
  held(world).owned.find((one) => one.uid === uid && one.product_id === Number(product_id) && one.num > 0)
export const ownedDraws = (world: World, uid: number) =>
  held(world).owned.filter((one) => one.uid === uid && one.num > 0)

/** Draws that belong to somebody can't be sold again. */
const promised = (world: World, { product_id }: Pool) => {
  const { paid, owned } = held(world)
  return sum([...paid, ...owned].filter((one) => one.product_id === product_id).map(({ num }) => num))
}

sellDraws(PRODUCT_TYPE.prizeDraw, {
  // With 47 lots in pool 3501 and 3 owned draws waiting, 44 are on sale. Opening one lowers both
  // the lots and the promise by one, so this number doesn't move.
  offers: (world) =>
    Object.values(pools(world)).map((pool) => ({
      ...pool,
      total: totalOf(pool),
      left: Math.max(0, lotsOf(pool).length - promised(world, pool)),
    })),
  paid: (world, { uid, product_id, num }) => void held(world).paid.push({ uid, product_id, num }),
})

export const inWarehouse = (
  world: World,
  pool: Pick<Pool, 'mer_id'>,
  { product_id, name, image, points }: PoolPrize,
) => {
  const shop = merchantOf(world, pool)
  // The row a prize becomes in the warehouse: 900 points give a sell_price of 1170.00 and
  // recycling_type 1, while 0 points give -1.
  return {
    product_id,
    product_type: 0,
    store_name: name,
    image,
    mer_id: pool.mer_id,
    mer_logo: shop.logo,
    mer_show_name: shop.name,
    sell_price: (points * 1.3).toFixed(2),
    recycling_type: points ? 1 : -1,
    is_show: 1,
    is_prop: 0,
    attr: [],
    sku: {},
  }
}

/** The page of a prize that can still be won. */
export function prizeDetail(world: World, draw: Pick<Pool, 'mer_id' | 'price' | 'image'>, prize: PoolPrize) {
  const { name, logo, wechat } = merchantOf(world, draw)
  return {
    ...inWarehouse(world, draw, prize),
    price: yuan(draw.price),
    slider_image: [prize.image, draw.image],
    stock: prize.left,
    merchant: { mer_show_name: name, mer_logo: logo, contact_code: picture('code', wechat) },
    content: {
      content: `<p>${prize.name}，${prize.level}奖品，由${name}提供。</p><p>卡片装入卡砖，从仓库提货后寄出。</p>`,
    },
  }
}

/** By chance, or as a lever has said. */
function take(world: World, pool: Pool) {
  const lots = lotsOf(pool)
  // Takes the level off the queue even if no lot of it is left; then, as with an empty queue,
  // chance decides.
  const level = coming(world)[pool.product_id]?.shift()
  const wanted = lots.find((lot) => lot.level === level)
  // Lots hold one entry per remaining piece, so a prize with 3 left among 47 has 3 chances in 47.
  const lot = wanted ?? lots[Math.floor(world.random() * lots.length)]
  if (!lot) throw refuse(400, '奖池已抽完')
  return lot
}

const result = ({ product_id, image, level, name: store_name }: PoolPrize, gift_score = 0) => ({
  product_id,
  image,
  level,
  store_name,
  gift_score,
})

/**
 * Leaves stock, warehouse, log and points as they were; gift_score stays 0.
 */
export const trial = (world: World, pool: Pool) => result(take(world, pool))

function openOne(world: World, pool: Pool, user: User) {
  const prize = take(world, pool)
  prize.left -= 1
  keep(world, pool, user, prize)
  earn(world, user, 'points', GIFT_SCORE, '抽赏赠送')
  advance(world, pool, user)
  return result(prize, GIFT_SCORE)
}

function keep(world: World, pool: Pool, { uid }: User, prize: PoolPrize, level = prize.level) {
  // A blank has product_id -1 and goes to the log but not to the warehouse.
  if (prize.product_id > 0) store(world, uid, inWarehouse(world, pool, prize))
  const { name, image } = prize
  opened(world).push({ uid, product_id: pool.product_id, level, name, image, time: world.now() })
}

/** Whoever makes the last of so many draws gets one more prize, of the lowest level's kind. */
function advance(world: World, pool: Pool, user: User) {
  // Without a rate there is nothing to count, and a remainder by 0 would be NaN.
  if (!pool.progressRate) return
  // At 7 of 10, the next three draws make 8, 9 and 0, and 0 earns the prize.
  pool.progress = (pool.progress + 1) % pool.progressRate
  if (pool.progress) return
  // This prize comes on top: its left isn't lowered, so stock and odds stay the same. A pool with
  // a progressRate must have the level C赏.
  const prize = pool.prizes.find(({ level }) => level === 'C赏')!
  keep(world, pool, user, prize, '进度赏')
  held(world).progress.push({ uid: user.uid, product_id: pool.product_id, num: 1, prize })
}

/** All that the user has paid: each is opened once, whoever asks how often. */
export function openPaid(world: World, pool: Pool, user: User) {
  const mine = held(world).paid.filter(({ uid, product_id }) => uid === user.uid && product_id === pool.product_id)
  // The rows leave held before any draw is opened, so a second call finds none and returns an
  // empty list. Orders of 3 and 2 draws open as five.
  held(world).paid = held(world).paid.filter((one) => !mine.includes(one))
  return Array.from({ length: sum(mine.map(({ num }) => num)) }, () => openOne(world, pool, user))
}

export function openOwned(world: World, pool: Pool, user: User) {
  const owned = ownedBy(world, user.uid, pool.product_id)
  if (!owned) throw refuse(400, '抽奖次数不足')
  owned.num -= 1
  return openOne(world, pool, user)
}

/** A progress prize is announced once. */
export function announce(world: World, pool: Pool, { uid }: User) {
  const all = held(world).progress
  const at = all.findIndex((one) => one.uid === uid && one.product_id === pool.product_id)
  return at < 0 ? undefined : all.splice(at, 1)[0]!.prize
}

export const openedRow = ({ level, name, time }: Opened) => ({
  productLevel: level,
  store_name: name,
  create_time: moment(time),
})

control('draws', ({ world }, { product_id, levels }) => {
  // Replaces the pool's queue instead of adding to it; take uses it from the front.
  coming(world)[Number(product_id)] = levels as string[]
})

control('owned', ({ world }, { phone = PHONES.buyer, product_id, num }) => {
  const user = userOfPhone(world, phone)
  if (!user || !poolOf(world, product_id)) throw new Error('No such user or pool')
  // Drops the user's former holding of this pool, so num sets the count rather than adding to it;
  // his other pools stay.
  held(world).owned = held(world).owned.filter((one) => one.uid !== user.uid || one.product_id !== Number(product_id))
  held(world).owned.push({ uid: user.uid, product_id: Number(product_id), num: Number(num) })
  return { nickname: users(world)[user.uid]!.nickname }
})
