/*
 * Runs createLiveVideo with a fake socket and fake peer connections to check that a flood of
 * signals from one peer stays cheap. The counters `made`, `open` and `ways` record connections
 * created, connections not yet closed and candidates passed on. The test enters a room, feeds
 * messages in through the socket and moves fake time forward to see what was put off.
 */
import { expect, it, vi } from 'vitest'
import { createLiveVideo } from '@/platform/liveVideo'

vi.mock('@/platform/camera', () => ({
  openMicrophone: async () => ({ kind: 'audio', stop() {} }),
  openCamera: vi.fn(),
}))

/** Stands for the server that introduces phones to one another. */
class FakeSocket {
  static readonly CONNECTING = 0
  static readonly OPEN = 1
  /**
   * Lets the test reach the socket that the code under test has created.
   */
  static last: FakeSocket
  readyState = 1
  said: { signal?: { call: string; offer?: object } }[] = []
  onmessage?: (event: { data: string }) => void
  constructor() {
    FakeSocket.last = this
  }
  send = (frame: string) => this.said.push(JSON.parse(frame))
  close() {}
  says = (message: object) => this.onmessage?.({ data: JSON.stringify(message) })
}

let open = 0
let made = 0
let ways = 0
class FakeLine {
  constructor() {
    open++
    made++
  }
  addTrack = () => ({})
  createOffer = async () => ({ type: 'offer' })
  setLocalDescription = async () => {}
  addIceCandidate = async () => void ways++
  close = () => void open--
}

it('whoever calls a thousand times is called back now and then, at his last call', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('RTCPeerConnection', FakeLine)
  vi.stubGlobal('MediaStream', class {})
  const video = createLiveVideo({ entered() {}, left() {}, moved() {} })
  await video.startMicrophone()
  video.enter({ server: 'wss://host', room: '1', token: '' })
  const socket = FakeSocket.last
  const signal = (call: number, what: object) =>
    socket.says({ type: 'signal', from: '7-0', signal: { call: String(call), ...what } })

  for (let call = 1; call <= 1000; call++) signal(call, { watch: true })
  // The first call is answered at once, and the 999 after it open nothing yet.
  expect([made, open]).toEqual([1, 1])
  await vi.advanceTimersByTimeAsync(5000)
  expect([made, open]).toEqual([2, 1])
  // The second connection replaces the first and answers call 1000, and the calls between get no
  // offer.
  expect(socket.said.flatMap(({ signal }) => (signal?.offer ? [signal.call] : []))).toEqual(['1', '1000'])

  for (let way = 0; way < 1000; way++) signal(1000, { candidate: {} })
  expect(ways).toBeLessThan(100)
  video.close()
  expect(open).toBe(0)
  vi.useRealTimers()
})
