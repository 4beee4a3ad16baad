import { openCamera, openMicrophone } from './camera'
import { openSocket, type Socket } from './socket'

export interface LiveVideoEvents {
  /** Above 0: the room was entered after so many ms. Else it was refused. */
  entered: (result: number) => void
  /** For good: a lost network alone makes nobody leave. */
  left: (user: string) => void
  /** What is shown here goes on in another room, or from another phone of the same person. */
  moved: () => void
}

interface Place {
  /** Where the sockets are, such as "wss://host". */
  server: string
  room: string
  /** Of the login: it tells the server who is there. */
  token: string
}

type Signal =
  | { call: string; watch: true }
  | { call: string; offer: RTCSessionDescriptionInit }
  | { call: string; answer: RTCSessionDescriptionInit }
  | { call: string; candidate: RTCIceCandidateInit }
type Heard =
  | { type: 'entered' }
  | { type: 'moved' }
  | { type: 'came' | 'left'; user: string }
  | { type: 'signal'; from: string; signal: Signal }

const BITRATE = 1_800_000
/** A picture that has stopped for so long is asked for anew. */
const PATIENCE = 3000
/** One that doesn't come, after this time and then at growing pauses: a slow phone needs it to connect. */
const FIRST_PAUSE = 8000
/** Each new line costs a phone much: nobody gets another one sooner, however often he asks. */
const BETWEEN_LINES = 2000
/** Ways to reach somebody; honest phones have a handful. */
const MOST_WAYS = 40

/**
 * One person's camera and microphone, seen and heard by others in the same room. Browsers send them to one another; the
 * server only introduces them, and what is on its way goes on while the server is out of reach.
 */
export function createLiveVideo(events: LiveVideoEvents) {
  /** Tells this phone from others of the same person, also when its network returns. */
  const camera = String(Math.random())
  let socket: Socket | undefined
  let tracks: MediaStreamTrack[] = []
  const lines = new Map<string, { call: string; line: RTCPeerConnection; ways: number }>()
  /** Who was called back just now, with the call that he has made since. */
  const callers = new Map<string, string | undefined>()
  let watched: { user: string; show: (stream?: MediaStream) => void } | undefined
  let lastCall = 0
  let patience: ReturnType<typeof setTimeout> | undefined
  let pause = FIRST_PAUSE

  const tell = (user: string, signal: Signal) => socket?.send({ type: 'signal', to: user, signal })

  function hangUp(user: string) {
    lines.get(user)?.line.close()
    lines.delete(user)
  }

  function newLine(user: string, call: string): RTCPeerConnection {
    hangUp(user)
    const line = new RTCPeerConnection()
    lines.set(user, { call, line, ways: 0 })
    return line
  }

  /** The ways to reach us follow the description: the other side can't use them sooner. */
  async function describe(line: RTCPeerConnection, user: string, call: string, kind: 'offer' | 'answer') {
    const early: RTCIceCandidateInit[] = []
    const tellWay = (candidate: RTCIceCandidateInit) => tell(user, { call, candidate })
    line.onicecandidate = ({ candidate }) => candidate && early.push(candidate.toJSON())
    const mine = await (kind === 'offer' ? line.createOffer() : line.createAnswer())
    await line.setLocalDescription(mine)
    tell(user, kind === 'offer' ? { call, offer: mine } : { call, answer: mine })
    early.forEach(tellWay)
    line.onicecandidate = ({ candidate }) => candidate && tellWay(candidate.toJSON())
  }

  function callBack(user: string, call: string) {
    if (!tracks.length) return
    if (callers.has(user)) return void callers.set(user, call)
    callers.set(user, undefined)
    setTimeout(() => {
      const next = callers.get(user)
      callers.delete(user)
      if (next) callBack(user, next)
    }, BETWEEN_LINES)
    offer(user, call).catch(console.warn)
  }

  /** The one who shows something offers it, whenever somebody asks. */
  async function offer(user: string, call: string) {
    const line = newLine(user, call)
    line.onconnectionstatechange = () => line.connectionState === 'failed' && hangUp(user) // he has gone, or asks again
    const stream = new MediaStream(tracks)
    for (const track of tracks) {
      const sender = line.addTrack(track, stream)
      if (track.kind === 'video') void limit(sender)
    }
    await describe(line, user, call, 'offer')
  }

  async function limit(sender: RTCRtpSender) {
    const parameters = sender.getParameters()
    parameters.degradationPreference = 'maintain-resolution' // names on cards must stay legible
    for (const encoding of parameters.encodings) encoding.maxBitrate = BITRATE
    await sender.setParameters(parameters).catch(() => {})
  }

  function ask() {
    clearTimeout(patience)
    if (!watched) return
    tell(watched.user, { call: String(++lastCall), watch: true })
    patience = setTimeout(ask, pause)
    pause *= 2
  }

  function askAtOnce() {
    pause = FIRST_PAUSE
    ask()
  }

  async function accept(user: string, call: string, theirs: RTCSessionDescriptionInit) {
    const line = newLine(user, call)
    let stream: MediaStream | undefined
    line.ontrack = ({ streams }) => {
      stream = streams[0]
    }
    line.onconnectionstatechange = () => {
      watched?.show(line.connectionState === 'connected' ? stream : undefined)
      if (line.connectionState === 'failed') return ask()
      if (!['connected', 'disconnected'].includes(line.connectionState)) return
      clearTimeout(patience)
      pause = FIRST_PAUSE
      if (line.connectionState === 'disconnected') patience = setTimeout(ask, PATIENCE)
    }
    await line.setRemoteDescription(theirs)
    await describe(line, user, call, 'answer')
  }

  async function heard(user: string, signal: Signal) {
    const { call } = signal
    if ('watch' in signal) return callBack(user, call)
    if ('offer' in signal)
      return user === watched?.user && call === String(lastCall) ? accept(user, call, signal.offer) : undefined
    const known = lines.get(user)
    if (known?.call !== call) return
    if ('answer' in signal) await known.line.setRemoteDescription(signal.answer)
    else if (++known.ways <= MOST_WAYS) await known.line.addIceCandidate(signal.candidate)
  }

  async function replace(track: MediaStreamTrack) {
    const old = tracks.find(({ kind }) => kind === track.kind)
    tracks = [...tracks.filter((other) => other !== old), track]
    for (const [user, { call, line }] of [...lines]) {
      const sender = line.getSenders().find((one) => one.track?.kind === track.kind)
      await (sender ? sender.replaceTrack(track) : offer(user, call))
    }
    old?.stop()
  }

  let isOver = false
  /** The user may have left while the browser was still asking him. */
  async function keep(opening: Promise<MediaStreamTrack>) {
    const track = await opening
    if (isOver) track.stop()
    else await replace(track)
  }

  const stopCamera = () => {
    for (const track of tracks) if (track.kind === 'video') track.stop()
  }

  return {
    startMicrophone: () => keep(openMicrophone()),
    /** Also switches to the other camera: a phone lends only one at a time. */
    async startCamera(front: boolean): Promise<MediaStream> {
      stopCamera()
      await keep(openCamera(front))
      return new MediaStream(tracks.filter(({ kind }) => kind === 'video'))
    },

    enter({ server, room, token }: Place) {
      const began = performance.now()
      let isFirst = true
      socket?.close()
      socket = openSocket<Heard>(`${server}/ws/live-video/${room}`, {
        hello: () => ({ token, shows: tracks.length > 0, camera }),
        refused: () => isFirst && events.entered(-1),
        heard(message) {
          if (message.type === 'entered') {
            if (isFirst) events.entered(Math.max(1, Math.round(performance.now() - began)))
            else if (watched && lines.get(watched.user)?.line.connectionState !== 'connected') ask()
            isFirst = false
          } else if (message.type === 'signal') void heard(message.from, message.signal).catch(console.warn)
          else if (message.type === 'moved') events.moved()
          else if (message.type === 'came') message.user === watched?.user && askAtOnce()
          else {
            hangUp(message.user)
            events.left(message.user)
          }
        },
      })
    },

    /** Shows what somebody sends, also when he comes later, and nothing while he is out of reach. */
    watch(user: string, show: (stream?: MediaStream) => void) {
      watched = { user, show }
      askAtOnce()
    },

    /** Switches camera and microphone off. The others hear of it, unless he `returns` at once. */
    close({ returns = false } = {}) {
      isOver = true
      clearTimeout(patience)
      for (const track of tracks) track.stop()
      tracks = []
      watched = undefined
      for (const user of [...lines.keys()]) hangUp(user)
      if (!returns) socket?.send({ type: 'leave' })
      socket?.close()
    },
  }
}
export type LiveVideo = ReturnType<typeof createLiveVideo>
