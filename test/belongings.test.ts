/*
 * Plays two users of one phone, 1 and 21, who take turns. What belongs to a user goes and returns
 * with him, while `device_id` stays on the phone.
 */
import { expect, test } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { belongings } from '@/services/belongings'

test('what somebody leaves on the phone is hidden from the next one, and there when he comes back', () => {
  const left = { kami_list_1033: [{ secret_id: 7 }], kami_is_storage_1033: true, my_reddot_goodsNum: 3 }
  const see = () => Object.fromEntries(Object.keys(left).map((name) => [name, getStorage(name)]))
  for (const [name, value] of Object.entries(left)) setStorage(name, value)
  setStorage('device_id', 'phone')

  belongings.putAside(1)
  belongings.takeUp(21)
  expect(see()).toEqual({})
  // User 21 writes a name that user 1 also had, so the last check fails if his 8 replaces the 3
  // kept for user 1.
  setStorage('my_reddot_goodsNum', 8)
  belongings.putAside(21)

  belongings.takeUp(1)
  expect(see()).toEqual(left)
  expect(getStorage('device_id')).toBe('phone')
})
