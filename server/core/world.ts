/**
 * A world is what the server remembers for one circle of browsers: users, orders, lives. People share the world "main";
 * a test has its own. The state is one record of slices; the module that owns a matter declares its slice with its seed,
 * which is made when somebody first asks for it:
 *
 *     export const articles = slice('articles', (world): Record<number, Article> => ({ … }))
 *     articles(world)[150]
 *
 * Slices hold plain records and lists, no Map or Date, so that `/control/state` can show and `/control/set` change them.
 */
export class World {
  readonly state: Record<string, unknown> = {}
  /** Uploaded files by name. */
  readonly files = new Map<string, { type: string; bytes: Uint8Array<ArrayBuffer> }>()
  /** Seconds that `/control/clock` has put the world's clock forward. */
  ahead = 0
  /** Replies write each number as a text: the operator's server does either. */
  writesTexts = false
  stream = randomFrom('life')
  readonly growing = new Set<string>()
  readonly #counters: Record<string, number> = {}

  constructor(readonly name: string) {}

  /** The world's clock in milliseconds. */
  readonly now = (): number => Date.now() + this.ahead * 1000

  /** From 0 up to 1. Seeded: the same steps in a new world see the same numbers. */
  readonly random = (): number => this.stream()

  /** Rising identifiers, counted apart for each kind of thing. */
  readonly id = (kind: string): number => {
    this.#counters[kind] = (this.#counters[kind] ?? 1000) + 1
    return this.#counters[kind]
  }
}

type Seed = (world: World) => unknown
const seeds = new Map<string, Seed>()
/** The development server loads this module anew at each change; what people did stays, until `/control/reset`. */
const kept = globalThis as { lumivexWorlds?: Map<string, World> }
kept.lumivexWorlds ??= new Map()
const worlds = kept.lumivexWorlds
export const MAIN = 'main'
const MOST_WORLDS = 200

export function slice<T extends object>(name: string, seed: (world: World) => T): (world: World) => T {
  if (seeds.has(name)) throw new Error(`Two slices are called ${name}`)
  seeds.set(name, seed)
  return (world) => ensure(world, name) as T
}

export function worldOf(name = MAIN): World {
  const world = worlds.get(name) ?? new World(name)
  worlds.delete(name)
  worlds.set(name, world) // the one used last stands last
  for (const oldest of worlds.keys()) {
    if (worlds.size <= MOST_WORLDS) break
    if (oldest !== MAIN) worlds.delete(oldest)
  }
  return world
}

export function resetWorld(name: string, writesTexts = false): World {
  const world = new World(name)
  world.writesTexts = writesTexts
  worlds.set(name, world)
  return world
}

/** The whole state, also what nobody has asked for yet. */
export function wholeState(world: World) {
  for (const name of seeds.keys()) ensure(world, name)
  return world.state
}

/** Each seed has random numbers of its own, so that a slice looks the same whichever is asked for first. */
function ensure(world: World, name: string): unknown {
  if (name in world.state) return world.state[name]
  if (world.growing.has(name)) throw new Error(`Seeds that ask for one another: ${[...world.growing].join(', ')}`)
  world.growing.add(name)
  const { stream } = world
  world.stream = randomFrom(name)
  try {
    world.state[name] = seeds.get(name)!(world)
  } finally {
    world.stream = stream
    world.growing.delete(name)
  }
  return world.state[name]
}

export function hash(text: string): number {
  let value = 2166136261
  for (const letter of text) value = Math.imul(value ^ letter.codePointAt(0)!, 16777619)
  return value >>> 0
}

/** Small and quick (mulberry32): made for play, not for secrets. */
export function randomFrom(text: string): () => number {
  let state = hash(text)
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let value = Math.imul(state ^ (state >>> 15), 1 | state)
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value
    return ((value ^ (value >>> 14)) >>> 0) / 4294967296
  }
}
