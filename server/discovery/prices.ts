/*
 * Answers a price search with auction results computed on request: the time passed since began
 * sets how many records there are, and a record's place in the row settles its player, finish and
 * price, so later auctions are added without changing earlier ones.
 */
import { searchCardPrice } from '../../src/api/home.ts'
import { moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { hasWords, paged, picture } from '../core/lists.ts'
import { yuan } from '../core/money.ts'
import { players } from '../core/names.ts'
import { slice } from '../core/world.ts'

/** What single cards were sold for at auctions. They go on: every quarter of an hour another one ends. */

const FINISHES: [name: string, cents: number][] = [
  ['新秀卡 RC', 1800],
  ['银折射', 6500],
  ['蓝折射 /199', 12_000],
  ['签字卡 Auto /25', 88_000],
  ['金折射 /10', 130_000],
  ['球衣切片 Patch /75', 24_000],
]
const PAUSE = 15 * 60_000
const COUNT = 160
const RATE = 7.1

/**
 * Starting 160 pauses back gives forty hours of sales to begin with.
 */
const first = slice('auctions', (world) => ({ began: world.now() - COUNT * PAUSE }))

answer(searchCardPrice, { guest: true }, ({ world }, { searchKey, sort, sortType, ...query }) => {
  const { began } = first(world)
  const ended = Math.floor((world.now() - began) / PAUSE)
  const records = Array.from({ length: ended }, (_, at) => {
    const player = players[(at * 37) % players.length]!
    const [finish, usual] = FINISHES[(at * 5 + Math.floor(at / 6)) % FINISHES.length]!
    // The factors run from 0.7 to 1.3 and from 1 to 3: record 1 is a patch at 24000, times 0.99,
    // times 2 if id % 7 is 3, so 47520 cents or 66.93 dollars.
    const price = Math.round(usual * (0.7 + ((at * 29) % 61) / 100) * (1 + (player.id % 7) / 3))
    return { name: `${player.name} ${player.team.name} ${finish}`, price, time: began + at * PAUSE }
  })
  // Anything but ASC runs downwards, prices as well as times.
  const direction = sortType === 'ASC' ? 1 : -1
  const rows = records
    .filter(({ name }) => hasWords(name, searchKey))
    .sort((a, b) => (sort === 'LowestPrice' ? direction * (a.price - b.price) : direction * (a.time - b.time)))
  return paged(rows, query).map(({ name, price, time }) => ({
    product_image: picture('card', name),
    product_name: `2025-26 ${name}`,
    price: yuan(price),
    usd_price: (price / 100 / RATE).toFixed(2),
    transaction_date: moment(time),
  }))
})
