/*
 * Builds the public pages of a chicken box: its sale page with odds, the recent purchases, the
 * final prizes and the detail of a prize. Its record builders turn boxes, groups and rounds into
 * the app's fields and are shared with the pages for buyers and for the final draw. The odds come
 * from `surplus`, the same count that decides the draw of a round, so they shift as rounds are
 * drawn. Nothing here changes a box or group.
 */
import { getKunBuy, getkunAward, kunMachineDetail } from '../../src/api/chicken.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { ago, on } from '../breaks/views.ts'
import { answer, notMine } from '../core/endpoints.ts'
import { isOfficial, merchantOf } from '../core/merchants.ts'
import { prizeDetail } from '../draws/opening.ts'
import { chanceOf } from '../draws/pools.ts'
import { findOffer, saleOf } from '../draws/sales.ts'
import { surplus } from './life.ts'
import type { ChickenBox, Draw, Group, Person, Prize, Round } from './records.ts'
import { boxOf, chickenBoxes, groupAt, hasWon, keysPerTicket, leftIn, onSale, ticketsIn } from './state.ts'

/** What everybody can see of a chicken box: its sale, its rounds, and who drew what. */

const GUEST = { guest: true } as const

/**
 * `chicken_ticket_count` is the number of tickets that the box gives in a whole group, not those
 * won so far.
 */
export const groupRecord = (box: ChickenBox, { fleet_group_id, number, status }: Group) => ({
  fleet_group_id,
  group_number: number,
  group_status: status,
  draw_type: box.drawType,
  chicken_ticket_count: ticketsIn(box),
  chicken_ticket_draw_count: keysPerTicket(box),
  chicken_count: box.finals.length,
})

/**
 * Without a recording both flags are off and the address is empty, whatever the status of the
 * round.
 */
export const roundRecord = (box: ChickenBox, group: Group, round: Round) => ({
  product_id: box.product_id,
  group_schedule_id: round.group_schedule_id,
  fleet_group_id: group.fleet_group_id,
  schedule_number: round.number,
  schedule_status: round.status,
  surplus_num: leftIn(round),
  schedule_is_cancel: 0 as const,
  is_upload_live: on(round.recording),
  display_status: on(round.recording),
  record_url: round.recording?.url ?? '',
  chickenFleetGroup: groupRecord(box, group),
})

/** What a draw, or all draws of a buyer, have won; empty before the round is drawn. */
export function levelOf(round: Round, draws: Draw[]): string {
  // One winning draw is enough: a round has a single result, so its winners share the same level.
  if (!round.result) return ''
  if (!draws.some((draw) => hasWon(round, draw))) return '未中卡'
  return round.result.prize ? 'A赏' : '吃鸡票'
}

/**
 * Takes name and picture alone, so that a draw or ticket passed in does not bring its `uid` or
 * keys into the answer.
 */
export const shown = ({ nickname, avatar }: Person) => ({ nickname, avatar })
/**
 * Strangers have no `uid` to tell them apart, so their nickname stands in for it.
 */
const idOf = ({ uid, nickname }: Person) => (uid ? String(uid) : nickname)

/** In the order in which the first of each group came. */
function grouped<T>(all: T[], keyOf: (one: T) => string): T[][] {
  // A Map keeps the order in which its keys were first set: a, b, a gives [a, a] and [b]. No list
  // in the result is empty, which is what callers rely on when they take the first entry.
  const found = new Map<string, T[]>()
  for (const one of all) found.set(keyOf(one), [...(found.get(keyOf(one)) ?? []), one])
  return [...found.values()]
}
export const byPerson = <T extends Person>(all: T[]) => grouped(all, idOf)

const asPrize = (level: string) => (prize: Prize) => ({
  id: prize.product_id,
  award_product_id: prize.product_id,
  award_product_image: prize.image,
  award_product_name: prize.name,
  award_product_level: level,
})

/** The latest recording of its rounds. */
export function lastRecorded({ groups }: ChickenBox) {
  const runs = groups.flatMap((group) =>
    group.rounds.map((round) => ({ group, round, time: round.recording?.time ?? 0 })),
  )
  // Time 0 stands for a round without a recording and is dropped. If none was recorded the result
  // is undefined, and `kunMachineDetail` falls back to empty values.
  return runs.filter(({ time }) => time).sort((a, b) => b.time - a.time)[0]
}

/**
 * For a draw of the round on sale: two of its draws win, a prize or a ticket each, whichever the group has still to give.
 * Each prize has `lots` chances out of `all`; one of the final draw is won by one of the group's tickets.
 */
function oddsOf(box: ChickenBox, group: Group) {
  const { prizes, tickets } = surplus(box, group)
  // With 20 draws in a round and 12 prizes and 4 tickets to give, `all` is 10 * 16 = 160. A ticket
  // then has 4 chances in 160, and with 8 tickets in a group each final prize has 4 in 1280. With
  // 3 box prizes each has 12 in 480, together 36 in 480. Prizes and tickets add up to 10%, the two
  // winners among 20 draws.
  const all = (box.draws / 2) * (prizes + tickets)
  return [
    { level: '吃鸡', prizes: box.finals, lots: tickets, all: all * ticketsIn(box) },
    { level: 'A赏', prizes: box.prizes, lots: prizes, all: all * box.prizes.length },
  ]
}

answer(kunMachineDetail, GUEST, ({ world, user }, id) => {
  const box = boxOf(world, id)
  if (!box) throw notMine('商品已下架')
  // Each box has an offer, so once the box is found the offer is there too.
  const offer = findOffer(world, box.product_id)!
  const { group, round } = onSale(box)
  const last = lastRecorded(box)
  const levels = oddsOf(box, group)
  // The sale's fields are spread first, so those listed after them win where names are the same. A
  // level's rate is the sum over its prizes, hence `lots` times their number; in
  // `fleetProductList` each prize has its own.
  return {
    ...saleOf(world, offer, user),
    product_id: box.product_id,
    schedule_id: round.group_schedule_id,
    image: box.image,
    mer_logo: merchantOf(world, box).logo,
    is_official_mer: on(isOfficial(box)),
    fleetProductBuyList: byPerson(round.draws).map(([buyer]) => ({ avatar: buyer!.avatar })),
    prize_product: [...box.finals.map(asPrize('吃鸡')), ...box.prizes.map(asPrize('A赏'))],
    award_product_rate: Object.fromEntries(
      levels.map(({ level, prizes, lots, all }) => [level, chanceOf(lots * prizes.length, all)]),
    ),
    fleetProductList: Object.fromEntries(
      levels.map(({ level, prizes, lots, all }) => [
        level,
        prizes.map((prize) => ({ ...asPrize(level)(prize), rate: chanceOf(lots, all) })),
      ]),
    ),
    schedule_list: group.rounds.map((one) => roundRecord(box, group, one)),
    fleet_group_info: groupRecord(box, group),
    is_live: on(offer.isLive),
    is_show_live: on(last),
    display_status: on(last),
    record_url: last?.round.recording?.url ?? '',
    live_fleet_group_id: last?.group.fleet_group_id ?? 0,
    live_group_number: last?.group.number ?? 0,
    live_schedule_number: last?.round.number ?? 0,
    gift_package: { package_id: 0 },
  }
})

/** Draws that somebody took at one moment were one purchase. */
answer(getKunBuy, GUEST, ({ world }, id) => {
  const purchases = (boxOf(world, id)?.groups ?? []).flatMap((group) =>
    group.rounds.flatMap((round) => {
      // The key joins time and person, so two people buying at the same moment stay apart, and so
      // do two purchases of one person at different times.
      const moments = grouped(round.draws, (draw) => `${draw.time} ${idOf(draw)}`)
      return moments.map((draws) => ({ group, round, draws }))
    }),
  )
  // Sorting comes before the cut, because the purchases are collected group by group and the
  // newest 30 may lie in several rounds.
  return purchases
    .sort((a, b) => b.draws[0]!.time - a.draws[0]!.time)
    .slice(0, 30)
    .map(({ group, round, draws }) => ({
      user: shown(draws[0]!),
      chickenFleetGroup: { group_number: group.number },
      chickenFleetSchedule: { schedule_number: round.number },
      buy_num: draws.length,
      create_time_desc: ago(world, draws[0]!.time),
    }))
})

const PLACES = ['冠军', '亚军', '季军']
/**
 * The order of `finals` is the ranking: the first three have their own titles, and from the fourth
 * on they share one.
 */
export const finalPrizes = ({ finals }: ChickenBox) =>
  finals.map(({ product_id, image, name }, at) => ({
    product_id,
    product_image: image,
    product_name: name,
    award_product_level: PLACES[at] ?? '优胜',
  }))
answer(getkunAward, GUEST, ({ world }, id) => finalPrizes(groupAt(world, id).box))

answer(getProductDetail, GUEST, ({ world }, id) => {
  for (const box of chickenBoxes(world)) {
    const prize = [...box.finals, ...box.prizes].find(({ product_id }) => product_id === Number(id))
    // The level is found by identity, not by id. Finals are searched first, so a product that is
    // in both lists of a box is shown as a final prize.
    const level = box.finals.some((one) => one === prize) ? '吃鸡' : 'A赏'
    if (prize) return prizeDetail(world, box, { ...prize, level, total: 1, left: 1 })
  }
  throw notMine('商品已下架')
})
