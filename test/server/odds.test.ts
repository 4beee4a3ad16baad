// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { sell } from '../../server/breaks/purchase.ts'
import type { Break } from '../../server/breaks/records.ts'
import { breaks } from '../../server/breaks/state.ts'
import type { Result } from '../../server/chicken/records.ts'
import { chickenBoxes, hasWon } from '../../server/chicken/state.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { openOwned } from '../../server/draws/opening.ts'
import { pools } from '../../server/draws/pools.ts'
import { addOther, fillBoxes, newPeriod, teams } from '../../server/teams/state.ts'
import { openCardDetail } from '../../src/api/breaks.ts'
import { postCartAddNoVerify } from '../../src/api/checkout.ts'
import { kunMachineDetail } from '../../src/api/chicken.ts'
import { FangoodsDetail } from '../../src/api/draws.ts'
import { CarDetail } from '../../src/api/teams.ts'
import { browser } from './browser.ts'

/**
 * Checks that the odds shown to the buyer match what the server hands out, for prize draws,
 * card-key breaks, team breaks and chicken boxes. Each test reads the rates through the client
 * API, plays many rounds on the server, and keeps expected and actual wins in a tally. At the end
 * wrong must return an empty list. Where playing changes the stock, the test either restores it
 * before the next try or reads the rates again, because a rate holds only for the state it was
 * read in.
 */
const WORLD = 'odds'
const ann = browser(WORLD)
let world: World

// The login follows the reset, so that it takes place in the new world.
beforeEach(async () => {
  world = resetWorld(WORLD)
  await ann.logIn(PHONES.buyer)
})

/** How often each prize was expected and won; a wrong rate lies far outside of what chance does. */
function tally() {
  const rows: Record<string, { expected: number; spread: number; won: number }> = {}
  // Creates a row on first use, from either side. A prize that is won but was not promised
  // therefore gets a row expecting 0, and wrong reports it.
  const row = (name: string | number) => (rows[name] ??= { expected: 0, spread: 0, won: 0 })
  return {
    // Adds the mean and the variance of a yes-or-no chance. At 20 percent over 3000 tries that is
    // 600 expected with a spread of 480, so up to about 88 wins more or fewer pass. Repeated calls
    // for one name add up, even at different rates.
    expect(name: string | number, percent: unknown, tries: number) {
      const rate = Number(percent) / 100
      row(name).expected += rate * tries
      row(name).spread += rate * (1 - rate) * tries
    },
    win: (name: string | number) => void row(name).won++,
    // The comparison is negated instead of turned round, so that a rate which is no number, giving
    // NaN, counts as wrong. With a spread of 0, as at 0 or 100 percent, the count has to match
    // exactly.
    wrong: () =>
      Object.entries(rows).filter(
        ([, { expected, spread, won }]) => !(Math.abs(won - expected) <= 4 * Math.sqrt(spread)),
      ),
  }
}

test('a prize draw gives what its page promises, of a pool that is half empty', async () => {
  const pool = pools(world)[3504]! // with blanks
  const before = structuredClone(pool.prizes)
  const { awardProductList, awardRateList } = (await ann.call(FangoodsDetail, pool.product_id)).data
  const buyer = userOfPhone(world, PHONES.buyer)!
  const tries = 3000
  // The draws open tickets the buyer owns, so there must be one for each try.
  await ann.post('/control/owned', { product_id: pool.product_id, num: tries })
  const results = tally()
  for (const prize of Object.values(awardProductList).flat())
    results.expect(prize.award_product_id, prize.award_product_rate, tries)
  for (const [level, rate] of Object.entries(awardRateList)) results.expect(level, rate, tries)
  for (let draw = 0; draw < tries; draw++) {
    // A draw uses up a prize. Putting the prizes back keeps every try at the odds the page showed.
    pool.prizes = structuredClone(before)
    const { product_id, level } = openOwned(world, pool, buyer)
    // Blanks have no positive product id and count just for their level; real prizes count for
    // both.
    if (product_id > 0) results.win(product_id)
    results.win(level)
  }
  expect(results.wrong()).toEqual([])
  expect(Object.keys(awardProductList)).not.toContain('空门')

  // With nothing left, every level must show 0 instead of a leftover rate.
  for (const prize of pool.prizes) prize.left = 0
  const soldOut = (await ann.call(FangoodsDetail, pool.product_id)).data
  expect(new Set(Object.values(soldOut.awardRateList))).toEqual(new Set([0]))
})

test('a card-key break gives what its order page promises, of the keys that are left', async () => {
  const isOpen = ({ status, asks, limit }: Break) => status === 1 && !asks && !limit
  for (const way of ['share', 'teams']) {
    const product = breaks(world).find((one) => one.way === way && isOpen(one))!
    const { product_id, product_type, keys, teams } = product
    const common = keys.filter(({ isHit }) => !isHit)
    // Suppose 10 hits among 100 keys: with 45 of the 90 common ones gone, the chance is 10 in 55,
    // not 10 in 100. Rates taken from the whole would then be caught.
    for (const key of common.slice(0, common.length / 2)) key.sale = -1 // so the rest is better than the whole
    const team_info = teams.slice(0, 2).map(({ team_id }) => ({ team_id, num: 1 }))
    const share = { product_id, product_type, product_attr_unique: '', cart_num: 1, team_info }
    const { cart_id } = (await ann.call(postCartAddNoVerify, { ...share, is_new: 1 })).data
    const { secret_name_rate } = (await ann.call(openCardDetail, product_id, cart_id)).data

    // With teams, one purchase takes a key for each of two teams, so its num is 2; otherwise it is
    // a single key.
    const choice = way === 'teams' ? { num: 2, teams: team_info } : { num: 1 }
    // Copied after half the common keys were marked as gone, so each try starts from the reduced
    // set.
    const before = structuredClone(keys)
    const tries = 2000
    const results = tally()
    for (const { secret_name, rate } of secret_name_rate) results.expect(secret_name, rate, tries)
    for (let id = 1; id <= tries; id++) {
      product.keys = structuredClone(before)
      sell(world, product, choice, { id, uid: 0, nickname: '', avatar: '', isAnonymous: false, time: 0 })
      // The keys are read from product again, as the array taken out above was replaced. Those
      // whose sale equals the purchase's id are the ones just sold.
      for (const { kind, team_id } of product.keys.filter(({ sale }) => sale === id)) {
        const team = teams.find((one) => one.team_id === team_id)!
        // Must match the names on the order page, which give team and kind together when teams are
        // chosen.
        results.win(way === 'teams' ? `${team.name} ${kind}` : kind)
      }
    }
    expect(results.wrong(), way).toEqual([])
  }
})

test('a team break gives what its page promises', async () => {
  const team = teams(world)[3604]!
  const { fleetProductList, total_num } = (await ann.call(CarDetail, team.product_id)).data
  const periods = 1000
  const results = tally()
  for (const prize of fleetProductList) results.expect(prize.award_product_id, prize.award_product_rate, periods)
  for (let number = 0; number < periods; number++) {
    const period = newPeriod(world, number)
    // A period has to be full before its boxes are filled, so all its tickets are sold to others
    // first.
    for (let ticket = 0; ticket < total_num; ticket++) addOther(world, team, period)
    fillBoxes(world, team, period, world.now())
    // One ticket per period is counted, which fits the 1000 tries the rates were multiplied with.
    results.win(period.tickets[0]!.won!)
  }
  expect(results.wrong()).toEqual([])
})

/** A group hands out a fixed number of each: what its earlier rounds gave changes the odds of the later ones. */
test('each round of a chicken box gives what its page promises', async () => {
  const box = chickenBoxes(world).find(({ product_id }) => product_id === 3003)!
  const results = tally()
  // The same prize has other odds after a prize round than after a ticket round, so the two are
  // tallied under separate names.
  const named = (id: number, earlier?: Result) =>
    `${id} after ${earlier ? (earlier.prize ? 'a prize' : 'tickets') : 'nothing'}`
  // The group running now is the last one, which is why the count below starts at begun − 1.
  const begun = box.groups.length
  for (let played = 0; played < 300; played++) {
    const { fleetProductList, fleet_group_info } = (await ann.call(kunMachineDetail, box.product_id)).data
    const group = box.groups.find(({ number }) => number === fleet_group_info.group_number)!
    // The page's rates depend on the latest finished round. Here that is the last one with a
    // result, and below it is the round just before; both must give the same name.
    const earlier = group.rounds.findLast(({ result }) => result)?.result
    for (const { award_product_id: id, rate } of Object.values(fleetProductList).flat())
      results.expect(named(id, earlier), rate, box.draws)
    await ann.post('/control/fillRound', { product_id: box.product_id })
  }
  // Later rounds may still lack a result. The clock moves on and the page is read once more before
  // counting, and rounds still without one are skipped.
  await ann.post('/control/clock', { ahead: 90_000 })
  await ann.call(kunMachineDetail, box.product_id)
  for (const { rounds, tickets } of box.groups.slice(begun - 1)) {
    for (const [at, round] of rounds.entries()) {
      if (!round.result) continue
      const own = tickets.filter((ticket) => ticket.round === round.group_schedule_id)
      // In a prize round each winning draw counts once for the round's prize. In a ticket round
      // the prizes are on the keys of that round's tickets, and empty ones are passed over.
      const won = round.result.prize
        ? round.draws.filter((draw) => hasWon(round, draw)).map(() => round.result!.prize)
        : own.flatMap(({ keys }) => keys.map(({ prize }) => prize))
      for (const prize of won) if (prize) results.win(named(prize.product_id, rounds[at - 1]?.result))
    }
  }
  expect(results.wrong()).toEqual([])
}, 30_000) // some thousand draws
