/*
 * Checks that the chat has no gaps when messages arrive while history is still loading or the
 * connection drops. The connection is replaced by an object whose handlers the test calls itself,
 * and serviceLog by answers it can hold back or let fail.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { type ServiceMessage, serviceLog } from '@/api/service'
import { useServiceChat } from '@/pages/service/chat/useServiceChat'

/**
 * vi.mock is lifted above the imports, so what its factories use has to be hoisted as well.
 */
const { line } = vi.hoisted(() => ({ line: { entered: () => {}, heard: (_: object) => {} } }))
vi.mock('@/api/service', async (load) => ({ ...(await load<object>()), serviceLog: vi.fn() }))
vi.mock('@/pages/service/chat/line', () => ({
  lineTo: () => ({ unsent: ref([]), read: (reader: object) => Object.assign(line, reader) && (() => {}) }),
}))

const message = (service_log_id: number) => ({ service_log_id }) as ServiceMessage
const reply = (ids: number[]) => ({ status: 200, message: '', data: ids.map(message) })

test('what was said between the first page and the connection is there too, in its place', async () => {
  let arrive = () => {}
  // With after it returns what is newer, at once; without it, the first page, which waits until
  // arrive is called.
  vi.mocked(serviceLog).mockImplementation(async ({ after }) => {
    if (after !== undefined) return reply([4, 3, 2, 1].filter((id) => id > Number(after)))
    await new Promise<void>((done) => {
      arrive = done
    })
    return reply([2, 1])
  })
  const scope = effectScope()
  const { list } = scope.run(() => useServiceChat(101, 0, () => true))!
  line.entered() // 3 was said a moment before
  line.heard(message(4))
  // The first page comes last, with 2 and 1; 3 can come only from the request with after.
  arrive()
  const ids = () => list.rows.value.map(({ service_log_id }) => service_log_id)
  await vi.waitFor(() => expect(ids()).toEqual([4, 3, 2, 1]))

  vi.mocked(serviceLog).mockRejectedValueOnce('request:fail') // the network is back for a moment only
  line.entered()
  line.heard(message(6))
  // First page, catching up, and the failed attempt.
  await vi.waitFor(() => expect(serviceLog).toHaveBeenCalledTimes(3))
  vi.mocked(serviceLog).mockImplementation(async ({ after }) => reply([6, 5].filter((id) => id > Number(after))))
  line.entered()
  // 6 was heard while 5 was missed, so catching up must start from 4: asking after 6 would lose 5
  // for good.
  await vi.waitFor(() => expect(ids()).toEqual([6, 5, 4, 3, 2, 1]))
  scope.stop()
})
