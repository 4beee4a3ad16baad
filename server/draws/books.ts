/*
 * Answers the calls about card books: their state, their contents, swapping repeats for points,
 * claiming the prize and giving cards to a friend. Books are worked out from a pool at each call,
 * and progress is counted from the user's holdings, so cards that leave the holdings also leave
 * the book. Only the claimed prizes are recorded here. A gift is first registered, and its cards
 * move when the handler at the end runs for the taker.
 */
import {
  drawCardBookAchieve,
  getCardBookCategory,
  getCardBookStatusInfo,
  getStoreCardBookDetail,
  giftStoreProduct,
  repeatExchangePoints,
} from '../../src/api/draws.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { giftable, makeGift } from '../core/gifts.ts'
import { entriesOf, exchange, give, type Part, store } from '../core/holdings.ts'
import { sum } from '../core/money.ts'
import type { User } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { inWarehouse } from './opening.ts'
import { type Pool, type PoolPrize, poolOf } from './pools.ts'

/** Card books: the prizes of some levels of a pool, to be collected. What the warehouse holds is what the book shows. */

const BOOKS = [
  { id: 1, name: '新秀册', levels: ['E赏', 'F赏'], needed: 5, gift: 'C赏' },
  { id: 2, name: '典藏册', levels: ['A赏', 'B赏', 'C赏', 'D赏'], needed: 6, gift: 'A赏' },
  { id: 3, name: '纪念册', levels: ['A赏', 'F赏'], needed: 0, gift: 'B赏' },
]

/** Whose prize was taken, as "uid:book". */
const achieved = slice('card_books', (): string[] => [])

interface Book {
  id: number
  pool: Pool
  name: string
  needed: number
  cards: PoolPrize[]
  gift: PoolPrize
}

/**
 * The id carries the pool: book 2 of pool 123 is 1232, and bookOf() gets 123 back by dividing by
 * 10. The ids in BOOKS must therefore stay below 10. A pool with books also needs a prize of each
 * gift level, as the lookup is not checked.
 */
const booksOf = (pool: Pool): Book[] =>
  pool.hasBooks
    ? BOOKS.map(({ id, name, levels, needed, gift }) => ({
        id: pool.product_id * 10 + id,
        pool,
        name,
        needed,
        cards: pool.prizes.filter(({ level }) => levels.includes(level)),
        gift: pool.prizes.find(({ level }) => level === gift)!,
      }))
    : []

function bookOf(world: World, id: unknown): Book {
  const pool = poolOf(world, Math.floor(Number(id) / 10))
  const book = pool && booksOf(pool).find((one) => one.id === Number(id))
  if (!book) throw refuse(400, '卡册不存在')
  return book
}

/**
 * One card may be spread over several entries, so counts have to add up all of them.
 */
const held = (world: World, uid: number, { product_id }: PoolPrize) =>
  entriesOf(world, uid).filter((entry) => entry.product_id === product_id)
const countOf = (world: World, uid: number, card: PoolPrize) => sum(held(world, uid, card).map(({ num }) => num))
/**
 * Counts different cards, not copies: three of one and one of another make 2.
 */
const collected = (world: World, uid: number, { cards }: Book) =>
  cards.filter((card) => countOf(world, uid, card) > 0).length
const isAchieved = (world: World, uid: number, { id }: Book) => achieved(world).includes(`${uid}:${id}`)
/**
 * Without the first test, a book that needs 0 cards would be claimable at once, since 0 >= 0.
 */
const isClaimable = (world: World, uid: number, book: Book) =>
  book.needed > 0 && !isAchieved(world, uid, book) && collected(world, uid, book) >= book.needed

answer(getCardBookStatusInfo, ({ world, user }, id) => {
  const pool = poolOf(world, id)
  const hasNews = pool && booksOf(pool).some((book) => isClaimable(world, user.uid, book))
  return { is_card_book: pool?.hasBooks ? 1 : 0, is_compass_card_book: hasNews ? 1 : 0 }
})

answer(getCardBookCategory, ({ world }, id) => {
  const pool = poolOf(world, id)
  return pool ? booksOf(pool).map((book) => ({ card_book_id: book.id, card_book_name: book.name })) : []
})

answer(getStoreCardBookDetail, ({ world, user: { uid } }, id) => {
  const book = bookOf(world, id)
  return {
    show_title: book.needed ? `集齐任意${book.needed}种球员，即可领取成就奖品` : '本册仅供收藏，不设成就奖品',
    collect_compass: book.needed,
    hava_collect_compass: collected(world, uid, book),
    is_achieve: isAchieved(world, uid, book) ? 1 : 0,
    gift_product_id: book.gift.product_id,
    collectProductList: book.cards.map((card) => {
      const product_num = countOf(world, uid, card)
      return {
        award_product_id: card.product_id,
        image: card.image,
        store_name: card.name,
        product_num,
        sell_price: card.points,
        is_lighten: product_num ? 1 : 0,
      }
    }),
  }
})

/** Leaves one of each. */
function repeats(world: World, user: User, card: PoolPrize): Part[] {
  // One copy is held back across all entries, not one in each. Entries of 2 and 3 give 1 and 3
  // away, so one of five stays; a first entry of 1 is kept whole and left out.
  let kept = 1
  return held(world, user.uid, card).flatMap(({ id, num }) => {
    const given = num - kept
    kept = Math.max(0, kept - num)
    return given > 0 ? [{ id, num: given }] : []
  })
}

answer(repeatExchangePoints, ({ world, user }, id) => {
  // Cards worth no points are passed over, so they are neither lost nor counted as something to
  // swap.
  const parts = bookOf(world, id)
    .cards.filter(({ points }) => points > 0)
    .flatMap((card) => repeats(world, user, card))
  if (!parts.length) throw refuse(400, '暂无重复可兑换卡片')
  return said(`兑换成功，获得${exchange(world, user, parts)}积分`)
})

answer(drawCardBookAchieve, ({ world, user }, id) => {
  const book = bookOf(world, id)
  if (!isClaimable(world, user.uid, book)) throw refuse(400, '尚未达成或已领取')
  // Recorded as, say, "7:1232", which makes isClaimable() refuse a second claim. The collected
  // cards are not used up, so this entry is all that stops the prize from being taken again.
  achieved(world).push(`${user.uid}:${book.id}`)
  store(world, user.uid, inWarehouse(world, book.pool, book.gift))
  return { image: book.gift.image, store_name: book.gift.name }
})

/** The cards stay with their giver until a friend takes them. */
answer(giftStoreProduct, ({ world, user }, { productId, awardProductIdList }) => {
  const pool = poolOf(world, productId)
  // Filtering the pool's prizes rather than the request means that an id named twice counts once
  // and ids foreign to the pool fall away.
  const cards = pool?.prizes.filter(({ product_id }) => awardProductIdList.map(Number).includes(product_id)) ?? []
  // One copy of each card, from its first entry. A card the user doesn't hold has no id here, and
  // the next line then refuses the whole gift.
  const parts = cards.map((card) => ({ id: held(world, user.uid, card)[0]?.id, num: 1 }))
  if (!parts.length || parts.some(({ id }) => !id)) throw refuse(400, '卡片数量不足')
  return said(makeGift(world, 'book', user.uid, parts))
})

giftable<Part | Part[]>('book', (world, { from, thing }, taker) => {
  // A gift may hold one part or a list; flat() makes a list of either.
  give(world, from, [thing].flat(), taker.uid)
  return undefined
})
