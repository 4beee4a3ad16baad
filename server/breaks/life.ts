import { onTime } from '../core/clock.ts'
import { MAIN, slice, type World } from '../core/world.ts'
import { failGroup, paidOrders, sell } from './purchase.ts'
import { type Break, type Choice, STATUS } from './records.ts'
import { buyer, pick, shuffled } from './seed.ts'
import { breaks, sales } from './state.ts'
import { boxesOf, stockOf, teamStock } from './stock.ts'

/** What time does to breaks. Others keep buying in the shared world only, so that a test meets nobody but its own buyers. */

const PACE = 20_000
const MOST_AT_ONCE = 12
/** Others leave the last shares to the people who are here. */
const LAST_SHARES = 6
/** The shared world runs for days: a sale that nobody here took part in goes on. */
const RENEWAL = 3 * 86_400_000

const trade = slice('trade', (world) => ({ seen: world.now() }))

onTime((world) => {
  const now = world.now()
  for (const product of breaks(world)) {
    if (product.status !== STATUS.onSale || product.ends > now) continue
    if (world.name === MAIN && !paidOrders(world, product).length) product.ends = now + RENEWAL
    else failGroup(world, product)
  }
  const due = Math.floor((now - trade(world).seen) / PACE)
  if (world.name !== MAIN || due <= 0) return
  trade(world).seen = now
  for (let ago = Math.min(due, MOST_AT_ONCE) - 1; ago >= 0; ago--) {
    const open = breaks(world).filter((product) => product.status === STATUS.onSale && !product.isPaused)
    const product = pick(world.random, open)
    if (product && stockOf(world, product).left >= LAST_SHARES) {
      somebodyBuys(world, product, 1 + Math.floor(world.random() ** 3 * 3), now - ago * PACE)
    }
  }
})

/** One of the many others, who need no order. */
export function somebodyBuys(world: World, product: Break, num: number, time = world.now()): void {
  const choice = someChoice(world, product, num)
  const id = -1 - sales(world).length
  if (choice) sell(world, product, choice, { id, uid: 0, ...buyer(world.random), isAnonymous: false, time })
}

function someChoice(world: World, product: Break, num: number): Choice | undefined {
  if (product.way === 'boxes') {
    const { sold, held } = boxesOf(world, product)
    const taken = new Set([...sold, ...held])
    const free = product.keys.map((_, index) => index + 1).filter((box) => !taken.has(box))
    return { num, boxes: shuffled(world.random, free).slice(0, num) }
  }
  if (product.way !== 'teams') return { num }
  const teams = product.teams.filter(({ team_id }) => teamStock(world, product, team_id).left >= num)
  return teams.length ? { num, teams: [{ team_id: pick(world.random, teams).team_id, num }] } : undefined
}
