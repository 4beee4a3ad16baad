/*
 * Tries the logic of the live rooms without a server: chat signals, the heartbeat, forbidden
 * words, reconnecting and the short texts on screen. The chat talks to a fake socket, and the two
 * calls that start a live and keep it going are mocks. Whatever needs Vue's reactivity runs in an
 * effect scope that is noted in a list and stopped after each test, so that nothing ticks on into
 * the next one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { type LiveRoom, liveHeartbeat, startLive } from '@/api/live'
import { readEntry } from '@/pages/live/room/entry'
import { readPatterns } from '@/pages/live/room/sensitiveWords'
import { useBroadcast } from '@/pages/live/room/useBroadcast'
import { useRoomChat } from '@/pages/live/room/useRoomChat'
import { bubbleColour, shortName } from '@/pages/live/wording'
import { faceOf } from '@/pages/service/chat/emoji'
import { runLabel } from '@/utils/chicken'
import { inLines } from '@/utils/text'

vi.mock('@/api/live', async (load) => ({ ...(await load<object>()), liveHeartbeat: vi.fn(), startLive: vi.fn() }))

/** Stands for the server's end of the chat. */
class FakeSocket {
  /**
   * Stubbing the global takes away the real constants as well, so code that compares readyState
   * with WebSocket.OPEN needs them here, with the same numbers.
   */
  static readonly CONNECTING = 0
  static readonly OPEN = 1
  /**
   * The chat creates its socket itself; this is how a test gets hold of it.
   */
  static last: FakeSocket
  readyState = 1
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  constructor() {
    FakeSocket.last = this
  }
  send() {}
  close() {}
  /**
   * Messages arrive as JSON text in data, as from a real socket, and are lost while no handler is
   * set.
   */
  says = (message: object) => this.onmessage?.({ data: JSON.stringify(message) })
}

const scopes: ReturnType<typeof effectScope>[] = []
afterEach(() => {
  // splice empties the list while handing it over, so no scope is stopped twice.
  for (const scope of scopes.splice(0)) scope.stop()
  vi.useRealTimers()
})

it('hears only the broadcaster when the live ends or viewers are counted', () => {
  vi.stubGlobal('WebSocket', FakeSocket)
  const ended = vi.fn()
  const scope = effectScope()
  scopes.push(scope)
  const chat = scope.run(() => useRoomChat(readEntry({ roomType: '1' }), () => {}, { ended, came: () => {} }))!
  // The room belongs to user 7. The same signals from user 8 must change nothing: the count stays
  // '0' and the end is not reported.
  chat.join({ uid: 7, room_id: 1, room_id_str: '1' } as LiveRoom)
  const signal = (user: string, name: string, value = '') =>
    FakeSocket.last.says({ type: 'signal', from: { user, nickname: '' }, name, value })

  signal('8', 'group_member_count', '999')
  signal('8', 'end_live')
  expect([chat.watchCount.value, ended.mock.calls.length]).toEqual(['0', 0])
  signal('7', 'group_member_count', '12')
  signal('7', 'end_live')
  expect([chat.watchCount.value, ended.mock.calls.length]).toEqual(['12', 1])
})

it.each([
  ['goes on while the room is open', false, 2],
  ['never begins when the room was left before the server answered', true, 0],
])('the heartbeat %s', async (_, leaves, beats) => {
  // Only intervals are faked; promises and other timers run as usual, so waiting for the start
  // still works.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  // The reset also clears the calls counted in the row before.
  vi.mocked(liveHeartbeat)
    .mockReset()
    .mockResolvedValue({ status: 200, message: '', data: { status: 1 } })
  vi.mocked(startLive).mockResolvedValue({
    status: 200,
    message: '',
    data: { status: 1, record_time: -1, need_record: 0 },
  })
  const scope = effectScope()
  scopes.push(scope)
  const room = { id: () => 1, log: () => {}, leave: () => {}, reconnect: () => {}, recordingBegan: () => {} }
  const broadcast = scope.run(() => useBroadcast(readEntry({ roomType: '0' }), room))!
  // Not awaited at once: close() has to come while the start is still pending. A heartbeat set up
  // after the answer would then run on in a room nobody is in.
  const begun = broadcast.begin(false)
  if (leaves) broadcast.close()
  await begun
  vi.advanceTimersByTime(10_000)
  expect(liveHeartbeat).toHaveBeenCalledTimes(beats)
})

it('reads a list of sensitive words that was written on any system, and skips what is no pattern', () => {
  // The list mixes both kinds of line end and holds an empty line and a lone bracket. An empty
  // line must not become a pattern, for that would match every text. "v.?x" finds VX, so case
  // doesn't matter.
  const isForbidden = (text: string) => readPatterns('加微信\r\n\r\nv.?x\n(\n').some((pattern) => pattern.test(text))
  expect(['你好', '加微信', '我的VX', '（', ''].map(isForbidden)).toEqual([false, true, true, false, false])
})

it('reconnects three times by itself, then asks', () => {
  let query: Record<string, string> = { roomType: '0', productId: '3', scheduleId: '12', isFrontCamera: '1' }
  // Sends the entry through the form of a page address and back: undefined fields vanish and the
  // rest turns into text, so the number of tries must survive as text too.
  const again = (byItself: boolean) => {
    const next = readEntry(query).again({ scheduleId: 0, hasBegun: !byItself, isFrontCamera: true, byItself })
    query = Object.fromEntries(
      Object.entries(next)
        .filter(([, value]) => value !== undefined)
        .map(([key, value]) => [key, String(value)]),
    )
    return readEntry(query)
  }
  // The third try in a row made by itself is the last; one made by hand, below, starts the count
  // afresh.
  expect([again(true), again(true), again(true)].map(({ mayRetry }) => mayRetry)).toEqual([true, true, false])
  expect(again(false)).toMatchObject({
    mayRetry: true,
    isRetry: true,
    hasBegun: true,
    isOwner: true,
    scheduleId: 0,
    isFrontCamera: true,
  })
  // A field that was never given must stay undefined, or it would come back as the text
  // "undefined".
  expect(query).not.toHaveProperty('pageType')
})

// Numbers are padded to two digits, and longer ones stay. A colour that is no hex value becomes
// empty, so nothing else gets into a style. inLines keeps as many lines as told and turns each
// further break into a space, with \r\n as one break. Inherited names like "constructor" are no
// faces, and cutting a name leaves an emoji whole.
it.each([
  [runLabel(3, 12), '03组-12期'],
  [runLabel('103', '5'), '103组-05期'],
  [bubbleColour('1A2B3C'), '#1A2B3C'],
  [bubbleColour('#1a2b3c'), '#1a2b3c'],
  [bubbleColour('red;background:url(//x)'), ''],
  [inLines('好\r\n\n看\u2028的\v卡\n', 1), '好  看 的 卡'],
  [inLines('姓名\n电话\n地址\n\n\n\n备注', 3), '姓名\n电话\n地址    备注'],
  [faceOf('火'), '🔥'],
  [faceOf('constructor'), '[construc...]'],
  [shortName('八个字的名字刚好'), '八个字的名字刚好'],
  [shortName('🏀个字的名字就太长'), '🏀个字的名字就...'],
])('writes %s', (text, wanted) => expect(text).toBe(wanted))
