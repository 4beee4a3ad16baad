/*
 * Lists where a user's stars came from, either his own trainings or the shares he got from
 * friends. The former are the seeded rows followed by those of the ledger, the latter the slice
 * that `shareGain` fills. Training gains are also offered to the home page, so its sum for today
 * rests on the same rows.
 */
import { getPointLst } from '../../src/api/club.ts'
import { moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { ledger } from '../core/money.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { faceOf, RATIOS, shares } from './invitations.ts'

/** Where a user's star value came from: his own training, and that of friends. */
export const TRAINING = '球员训练'

const DAY = 86_400_000

/** What the first buyer has trained before this world began. */
const trained = slice('clubTrained', (world) => {
  const uid = userOfPhone(world, PHONES.buyer)?.uid ?? 0
  // At 0 gives 24 stars 22 days ago, at 21 gives 24 + 273 % 37 = 38 stars yesterday.
  const gain = (at: number) => ({ uid, amount: 24 + ((at * 13) % 37), time: world.now() - (22 - at) * DAY })
  return Array.from({ length: 22 }, (_, at) => gain(at))
})

export function trainingGains(world: World) {
  // The title is what tells training from other stars in the ledger, so `stopTrain` has to book
  // with this very constant.
  const since = ledger(world).filter(({ currency, title }) => currency === 'stars' && title === TRAINING)
  return [...trained(world), ...since]
}

const FRIENDS = 2
answer(getPointLst, ({ world, user }, { type, ...query }) => {
  // Filtering copies the rows before they are reversed, which keeps the slice of shares in its own
  // order.
  const latest = <T extends { uid: number }>(rows: T[]) =>
    paged(rows.filter(({ uid }) => uid === user.uid).reverse(), query, 20)
  if (Number(type) !== FRIENDS) {
    return {
      data: latest(trainingGains(world)).map(({ amount, time }) => ({ star_point: amount, create_time: moment(time) })),
    }
  }
  const data = latest(shares(world)).map(({ from, nickname, level, amount, time }) => ({
    ...faceOf(world, from, nickname),
    star_point: amount,
    create_time: moment(time),
    status: level,
    ratio: RATIOS[level],
  }))
  return { data }
})
