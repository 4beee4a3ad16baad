/** The app's small sounds, made on the spot: nothing to download, and no two card flips are quite the same. */
export type Sound = 'flip' | 'deal' | 'shine' | 'charge' | 'tear' | 'fanfare' | 'coin' | 'tap'

const LONGEST = 3000 // then the sound card may sleep

let studio: Promise<Studio> | undefined
let rest: ReturnType<typeof setTimeout> | undefined

/** Silent until the user has touched the page, as browsers want it. */
const isAllowed = () => typeof AudioContext !== 'undefined' && Boolean(navigator.userActivation?.hasBeenActive)

/** For screens that are about to sound: the first sound then comes at once. */
export function prepareSound(): void {
  if (isAllowed()) studio ??= openStudio()
}

export function playSound(sound: Sound): void {
  if (!isAllowed()) return
  studio ??= openStudio()
  void studio.then((ready) => {
    wake(ready.context)
    SCORES[sound](ready, ready.context.currentTime + 0.005)
  })
}

function wake(context: AudioContext) {
  void context.resume()
  clearTimeout(rest)
  rest = setTimeout(() => void context.suspend(), LONGEST)
}

// --- Instruments ---------------------------------------------------------------------------------------------------

interface Studio {
  context: AudioContext
  /** Straight to the ear. */
  dry: AudioNode
  /** Through a small hall. */
  hall: AudioNode
  noise: AudioBuffer
}

const nextTask = () => new Promise((done) => setTimeout(done))

/** In steps, since all at once would hold up what is moving on the screen. */
async function openStudio(): Promise<Studio> {
  await nextTask()
  const context = new AudioContext({ latencyHint: 'interactive' })
  wake(context) // phones allow it close to a tap only
  await nextTask()
  const limiter = new DynamicsCompressorNode(context, { threshold: -12, ratio: 8, attack: 0.002, release: 0.12 })
  limiter.connect(context.destination)
  const dry = new GainNode(context, { gain: 0.7 })
  dry.connect(limiter)
  const noise = noiseBuffer(context, 1, () => 1)
  await nextTask()
  const echo = noiseBuffer(context, 0.9, (at) => (1 - at) * (1 - at) * (1 - at) * (1 - at)) // ** is slow
  await nextTask()
  const hall = new GainNode(context, { gain: 1 })
  const wet = new GainNode(context, { gain: 0.35 })
  hall.connect(dry)
  hall
    .connect(new ConvolverNode(context, { buffer: echo }))
    .connect(wet)
    .connect(dry)
  return { context, dry, hall, noise }
}

function noiseBuffer(context: AudioContext, seconds: number, loudness: (at: number) => number): AudioBuffer {
  const length = Math.round(seconds * context.sampleRate)
  const buffer = new AudioBuffer({ length, sampleRate: context.sampleRate, numberOfChannels: 2 })
  for (const channel of [0, 1]) {
    const samples = buffer.getChannelData(channel)
    for (let index = 0; index < length; index++) samples[index] = (Math.random() * 2 - 1) * loudness(index / length)
  }
  return buffer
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

/** Two slightly untuned horns on each note. */
function horns(studio: Studio, at: number, pitches: number[], shape: Shape) {
  for (const pitch of pitches) {
    for (const detune of [0.997, 1.003]) {
      const horn = { pitch: pitch * detune, lowpass: Math.min(pitch * 4, 3200), wave: 'sawtooth', out: 'hall' } as const
      tone(studio, at, { ...shape, ...horn, attack: 0.025 })
    }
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

const SCORES: Record<Sound, (studio: Studio, at: number) => void> = {
  /** A card turned by hand takes its time. */
  flip(studio, at) {
    rustle(studio, at, { from: 500, to: 2600, peak: 0.3, length: 0.4, attack: 0.22 })
    flip(studio, at + 0.34)
  },
  deal(studio, at) {
    for (let card = 0; card < 6; card++) flip(studio, at + card * 0.075, 0.55 + card * 0.06)
  },
  shine(studio, at) {
    rustle(studio, at, { from: 5000, to: 11000, peak: 0.12, length: 0.9, attack: 0.25, q: 2, out: 'hall' })
    for (const [index, pitch] of [E6, G6, B6, E7].entries())
      bell(studio, at + 0.02 + index * 0.07, pitch, 0.16, 1.2 + index * 0.15)
  },
  /** Something wants to get out. */
  charge(studio, at) {
    tone(studio, at, { pitch: 55, to: 220, peak: 0.3, length: 0.95, attack: 0.7, wave: 'sawtooth', lowpass: 500 })
    rustle(studio, at, { from: 300, to: 5000, peak: 0.2, length: 0.95, attack: 0.8, q: 3, out: 'hall' })
  },
  /** Foil rips open, and the light breaks out. */
  tear(studio, at) {
    for (let rip = 0; rip < 9; rip++)
      rustle(studio, at + rip * 0.04, { from: 2500 + rip * 350, to: 6500, peak: 0.5, length: 0.05, attack: 0.002 })
    tone(studio, at + 0.35, { pitch: 150, to: 38, peak: 0.8, length: 0.9, attack: 0.003 })
    rustle(studio, at + 0.35, { from: 6000, to: 500, peak: 0.5, length: 1.1, attack: 0.01, out: 'hall' })
    for (const [index, pitch] of [C5, E5, G5, C6, E6].entries()) bell(studio, at + 0.4 + index * 0.06, pitch, 0.1, 1.3)
  },
  fanfare(studio, at) {
    for (const [index, pitch] of [G4, C5, E5].entries())
      horns(studio, at + index * 0.12, [pitch], { peak: 0.13, length: 0.2 })
    horns(studio, at + 0.38, [C5, E5, G5, C6], { peak: 0.08, length: 1.7, hold: 0.4 })
    tone(studio, at + 0.38, { pitch: 131, to: 62, peak: 0.5, length: 0.4, attack: 0.002 })
    for (const [index, pitch] of [C6, E6, G6, C7].entries()) bell(studio, at + 0.5 + index * 0.09, pitch, 0.07, 1)
  },
  coin(studio, at) {
    bell(studio, at, B5, 0.2, 0.12)
    bell(studio, at + 0.07, E6, 0.28, 0.9)
  },
  tap(studio, at) {
    tone(studio, at, { pitch: 620, to: 240, peak: 0.7, length: 0.09, attack: 0.002 })
    rustle(studio, at, { from: 2600, to: 1400, peak: 0.4, length: 0.02, attack: 0.001 })
  },
}
