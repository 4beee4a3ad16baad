/**
 * The app's small sounds, made on the spot: nothing to download. One sound has up to a hundred nodes, which hold up a cheap
 * phone for several frames; so each is recorded once, note by note, and then only played.
 */
export type Sound = 'flip' | 'deal' | 'shine' | 'charge' | 'tear' | 'fanfare' | 'coin' | 'tap'

const LONGEST = 3000 // then the sound card may sleep
const LATE = 500 // what it belongs to is over
const RATE = 44_100

const nextTask = () => new Promise((done) => setTimeout(done))

/** What is called for the first time is made, and then kept. */
function once<T>(make: () => T): () => T {
  let made: T | undefined
  return () => {
    made ??= make()
    return made
  }
}

// --- The loudspeaker -----------------------------------------------------------------------------------------------

let rest: ReturnType<typeof setTimeout> | undefined

/** Silent until the user has touched the page, as browsers want it. */
const isAllowed = () => typeof AudioContext !== 'undefined' && Boolean(navigator.userActivation?.hasBeenActive)

/** Not in the caller's task, which moves something on the screen. */
const speaker = once(async () => {
  await nextTask()
  const context = new AudioContext({ latencyHint: 'interactive' })
  wake(context) // phones allow it close to a tap only
  const limiter = new DynamicsCompressorNode(context, { threshold: -12, ratio: 8, attack: 0.002, release: 0.12 })
  limiter.connect(context.destination)
  return { context, limiter }
})

function wake(context: AudioContext) {
  void context.resume()
  clearTimeout(rest)
  rest = setTimeout(() => void context.suspend(), LONGEST)
}

/** For screens that are about to sound: the first sound then comes at once. */
export function prepareSound(...sounds: Sound[]): void {
  if (!isAllowed()) return
  void speaker()
  for (const sound of sounds) void RECORDS[sound]()
}

export function playSound(sound: Sound): void {
  if (!isAllowed()) return
  const asked = performance.now()
  void Promise.all([speaker(), RECORDS[sound]()]).then(([{ context, limiter }, buffer]) => {
    if (performance.now() - asked > LATE) return
    wake(context)
    const playbackRate = sound === 'flip' ? 0.9 + Math.random() * 0.2 : 1 // no two cards are quite the same
    const source = new AudioBufferSourceNode(context, { buffer, playbackRate })
    source.connect(limiter)
    source.start()
  })
}

// --- Instruments ---------------------------------------------------------------------------------------------------

interface Studio {
  context: BaseAudioContext
  /** Straight to the ear. */
  dry: AudioNode
  /** Through a small hall. */
  hall: AudioNode
  noise: AudioBuffer
}

const noise = once(async () => {
  const buffer = new AudioBuffer({ length: RATE, sampleRate: RATE, numberOfChannels: 2 })
  for (const channel of [0, 1]) {
    await nextTask()
    const samples = buffer.getChannelData(channel)
    for (let index = 0; index < RATE; index++) samples[index] = Math.random() * 2 - 1
  }
  return buffer
})

/** Four walls, each of which throws the sound back and forth. A recorded echo would hold up the page for 40 ms. */
function smallHall(context: BaseAudioContext, out: AudioNode): AudioNode {
  const hall = new GainNode(context)
  hall.connect(out)
  for (const delayTime of [0.0297, 0.0371, 0.0411, 0.0437]) {
    const wall = new DelayNode(context, { delayTime })
    hall.connect(wall)
    wall.connect(new GainNode(context, { gain: 0.75 })).connect(wall)
    wall.connect(new GainNode(context, { gain: 0.12 })).connect(out)
  }
  return hall
}

async function record(score: Score): Promise<AudioBuffer> {
  const context = new OfflineAudioContext(2, (LONGEST / 1000) * RATE, RATE)
  const dry = new GainNode(context, { gain: 0.7 })
  dry.connect(context.destination)
  const studio = { context, dry, hall: smallHall(context, dry), noise: await noise() }
  for (const _ of score(studio)) await nextTask()
  return context.startRendering()
}

interface Shape {
  peak: number
  length: number
  attack?: number
  /** How long the peak lasts. */
  hold?: number
}

function envelope({ context }: Studio, at: number, { peak, length, attack = 0.004, hold = 0 }: Shape): GainNode {
  const node = new GainNode(context, { gain: 0 })
  node.gain.setValueAtTime(0, at)
  node.gain.linearRampToValueAtTime(peak, at + attack)
  node.gain.setValueAtTime(peak, at + attack + hold)
  node.gain.exponentialRampToValueAtTime(0.0001, at + length)
  return node
}

interface Tone extends Shape {
  pitch: number
  /** Where the pitch slides to. */
  to?: number
  wave?: OscillatorType
  /** Takes the edge off rich waves. */
  lowpass?: number
  out?: 'dry' | 'hall'
}

function tone(studio: Studio, at: number, sound: Tone) {
  const { pitch, to = pitch, length, wave = 'sine', lowpass, out = 'dry' } = sound
  const { context } = studio
  const source = new OscillatorNode(context, { type: wave, frequency: pitch })
  source.frequency.setValueAtTime(pitch, at)
  source.frequency.exponentialRampToValueAtTime(to, at + length)
  const shaped = source.connect(envelope(studio, at, sound))
  const soft = lowpass ? shaped.connect(new BiquadFilterNode(context, { type: 'lowpass', frequency: lowpass })) : shaped
  soft.connect(studio[out])
  source.start(at)
  source.stop(at + length)
}

interface Rustle extends Shape {
  /** The middle of the band that is heard, and where it moves to. */
  from: number
  to: number
  /** How narrow the band is. */
  q?: number
  out?: 'dry' | 'hall'
}

function rustle(studio: Studio, at: number, sound: Rustle) {
  const { from, to, length, q = 1, out = 'dry' } = sound
  const { context, noise } = studio
  const source = new AudioBufferSourceNode(context, { buffer: noise, loop: true })
  const band = new BiquadFilterNode(context, { type: 'bandpass', frequency: from, Q: q })
  band.frequency.setValueAtTime(from, at)
  band.frequency.exponentialRampToValueAtTime(to, at + length)
  source
    .connect(band)
    .connect(envelope(studio, at, sound))
    .connect(studio[out])
  source.start(at, Math.random())
  source.stop(at + length)
}

/** A struck bell: its overtones lie off the scale and fade sooner than the note. */
function bell(studio: Studio, at: number, pitch: number, peak: number, length: number) {
  for (const [ratio, part, lasts] of [
    [1, 1, 1],
    [2.76, 0.35, 0.5],
    [5.4, 0.15, 0.25],
  ] as const) {
    tone(studio, at, { pitch: pitch * ratio, peak: peak * part, length: length * lasts, attack: 0.002, out: 'hall' })
  }
}

/** Two slightly untuned horns on one note. */
function horns(studio: Studio, at: number, pitch: number, shape: Shape) {
  for (const detune of [0.997, 1.003]) {
    const horn = { pitch: pitch * detune, lowpass: Math.min(pitch * 4, 3200), wave: 'sawtooth', out: 'hall' } as const
    tone(studio, at, { ...shape, ...horn, attack: 0.025 })
  }
}

// --- Scores --------------------------------------------------------------------------------------------------------

const [G4, C5, E5, G5, B5, C6, E6, G6, B6, C7, E7] = [
  392, 523.3, 659.3, 784, 987.8, 1046.5, 1318.5, 1568, 1975.5, 2093, 2637,
]

/** The card sweeps through the air, then its edge snaps onto the table. */
function flip(studio: Studio, at: number, loudness = 1) {
  const stiff = 0.9 + Math.random() * 0.2
  rustle(studio, at, { from: 900 * stiff, to: 4200 * stiff, peak: 0.5 * loudness, length: 0.11, attack: 0.05 })
  rustle(studio, at + 0.09, { from: 3800 * stiff, to: 1800, peak: 0.9 * loudness, length: 0.035, attack: 0.001 })
  tone(studio, at + 0.09, { pitch: 190 * stiff, to: 85, peak: 0.4 * loudness, length: 0.07, attack: 0.001 })
}

/** Each `yield` leaves room for a frame. */
type Score = (studio: Studio) => Generator<void>

const SCORES: Record<Sound, Score> = {
  /** A card turned by hand takes its time. */
  *flip(studio) {
    rustle(studio, 0, { from: 500, to: 2600, peak: 0.3, length: 0.4, attack: 0.22 })
    yield
    flip(studio, 0.34)
  },
  *deal(studio) {
    for (let card = 0; card < 6; card++) {
      flip(studio, card * 0.075, 0.55 + card * 0.06)
      yield
    }
  },
  *shine(studio) {
    rustle(studio, 0, { from: 5000, to: 11000, peak: 0.12, length: 0.9, attack: 0.25, q: 2, out: 'hall' })
    for (const [index, pitch] of [E6, G6, B6, E7].entries()) {
      yield
      bell(studio, 0.02 + index * 0.07, pitch, 0.16, 1.2 + index * 0.15)
    }
  },
  /** Something wants to get out. */
  *charge(studio) {
    tone(studio, 0, { pitch: 55, to: 220, peak: 0.3, length: 0.95, attack: 0.7, wave: 'sawtooth', lowpass: 500 })
    yield
    rustle(studio, 0, { from: 300, to: 5000, peak: 0.2, length: 0.95, attack: 0.8, q: 3, out: 'hall' })
  },
  /** Foil rips open, and the light breaks out. */
  *tear(studio) {
    for (let rip = 0; rip < 9; rip++) {
      rustle(studio, rip * 0.04, { from: 2500 + rip * 350, to: 6500, peak: 0.5, length: 0.05, attack: 0.002 })
      yield
    }
    tone(studio, 0.35, { pitch: 150, to: 38, peak: 0.8, length: 0.9, attack: 0.003 })
    rustle(studio, 0.35, { from: 6000, to: 500, peak: 0.5, length: 1.1, attack: 0.01, out: 'hall' })
    for (const [index, pitch] of [C5, E5, G5, C6, E6].entries()) {
      yield
      bell(studio, 0.4 + index * 0.06, pitch, 0.1, 1.3)
    }
  },
  *fanfare(studio) {
    for (const [index, pitch] of [G4, C5, E5].entries()) {
      horns(studio, index * 0.12, pitch, { peak: 0.13, length: 0.2 })
      yield
    }
    for (const pitch of [C5, E5, G5, C6]) {
      horns(studio, 0.38, pitch, { peak: 0.08, length: 1.7, hold: 0.4 })
      yield
    }
    tone(studio, 0.38, { pitch: 131, to: 62, peak: 0.5, length: 0.4, attack: 0.002 })
    for (const [index, pitch] of [C6, E6, G6, C7].entries()) {
      bell(studio, 0.5 + index * 0.09, pitch, 0.07, 1)
      yield
    }
  },
  *coin(studio) {
    bell(studio, 0, B5, 0.2, 0.12)
    yield
    bell(studio, 0.07, E6, 0.28, 0.9)
  },
  *tap(studio) {
    tone(studio, 0, { pitch: 620, to: 240, peak: 0.7, length: 0.09, attack: 0.002 })
    yield
    rustle(studio, 0, { from: 2600, to: 1400, peak: 0.4, length: 0.02, attack: 0.001 })
  },
}
const RECORDS = Object.fromEntries(
  Object.entries(SCORES).map(([sound, score]) => [sound, once(() => record(score))]),
) as Record<Sound, () => Promise<AudioBuffer>>
