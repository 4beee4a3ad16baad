import type { World } from './world.ts'

/**
 * Time in a world. Nothing runs by itself: each call first brings its world up to date, so that whatever was due has
 * happened before anybody looks, and `/control/clock` moves everything at once. An area says what time does to it:
 *
 *     onTime((world) => {
 *       for (const period of periods(world)) if (period.ends <= world.now() && !period.drawn) draw(world, period)
 *     })
 */
type Happen = (world: World) => void
const happenings: Happen[] = []
export const onTime = (happen: Happen) => void happenings.push(happen)

export function passTime(world: World): void {
  for (const happen of happenings) happen(world)
}

/** As the operator's server writes a moment: Beijing's clock, "2026-01-31 20:15:00". */
export const moment = (time: number) => new Date(time + 8 * 3_600_000).toISOString().slice(0, 19).replace('T', ' ')
export const day = (time: number) => moment(time).slice(0, 10)
export const unix = (time: number) => Math.floor(time / 1000)

/** Whole seconds from now until then, 0 once it is over. */
export const secondsTo = (world: World, time: number) => Math.max(0, Math.ceil((time - world.now()) / 1000))
