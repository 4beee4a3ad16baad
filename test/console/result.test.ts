/*
 * Follows a merchant's draft of a break's results, from choosing keys through entering photos to
 * saving and resuming, and then the upload of a photo. Rows are derived from the chosen keys and
 * from what was entered for them, so most checks read the rows. The upload tests replace the token
 * request and fetch.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { CardKey } from '@/api/breaks'
import {
  chosenKey,
  chosenKeys,
  enteredKeys,
  forgetDraft,
  forgetWork,
  hasDraft,
  keepChosen,
  keepEntered,
  resultRows,
  resumeDraft,
  saveDraft,
} from '@/pages/console/resultDraft'
import { storePicture } from '@/services/uploads'

vi.mock('@/api/console', async (original) => ({
  ...(await original<object>()),
  // Just the token request is replaced; the rest of the module stays real.
  getQlyToken: async () => ({ data: { token: 'ticket' } }),
}))

const choose = (...ids: number[]) =>
  keepChosen(ids.map((secret_id) => chosenKey({ secret_id, secret_name: `key ${secret_id}` } as CardKey, true)))
const ids = () => resultRows().map(({ secret_id }) => secret_id)

beforeEach(() => localStorage.clear())

test('keys that stay chosen keep their photos, a new one comes first and has none', () => {
  choose(1, 2)
  expect(ids()).toEqual([1, 2])
  keepEntered(resultRows().map((row) => ({ ...row, image: [`${row.secret_id}.jpg`], is_good_card: 1 as const })))
  // Key 1 is dropped, 2 keeps its photo and mark, and 3 moves to the top with empty values.
  choose(2, 3)
  expect(resultRows()).toEqual([
    { secret_id: 3, store_name: 'key 3', image: [], is_good_card: 0 },
    { secret_id: 2, store_name: 'key 2', image: ['2.jpg'], is_good_card: 1 },
  ])
})

test('a draft outlives the work on another break, until its result is published', () => {
  choose(1)
  keepEntered(resultRows())
  saveDraft(1001)
  forgetWork()
  choose(7)
  // No draft was saved for 1002, so the work on key 7 has to stay. Resuming 1001 then replaces it
  // with key 1.
  resumeDraft(1002)
  expect(ids()).toEqual([7])
  resumeDraft(1001)
  expect([chosenKeys().length, enteredKeys().length, ids()]).toEqual([1, 1, [1]])
  forgetDraft(1001)
  expect([hasDraft(1001), localStorage.length]).toEqual([false, 0])
})

const replies = (storage: Response | Error) =>
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    expect((body as FormData).get('token')).toBe('ticket')
    // The stored name is made of digits and the last extension alone: of 'card.back.png' only
    // '.png' is left.
    expect((body as FormData).get('key')).toMatch(/^\d+\.png$/)
    if (storage instanceof Error) throw storage
    return storage
  })
const photo = () => storePicture(new File(['x'], 'card.back.png'))

test('a photo counts once the storage has named it', async () => {
  replies(Response.json({ key: 'a.png' }))
  expect(await photo()).toBe('/uploads/a.png')
  // A missing key, a 500 that does carry a key, and a broken connection must all reject. Each
  // round gets its own Response, since a body can be read only once.
  for (const failure of [Response.json({}), Response.json({ key: 'a.png' }, { status: 500 }), new Error('offline')]) {
    replies(failure)
    await expect(photo()).rejects.toContain('上传失败')
  }
})
