import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/** Gifts that somebody has opened and not received yet, by the names under which links carry their ids. */
export const GIFTS = ['giftid', 'card_book_gift_id', 'card_key_gift_id'] as const

const NAMES = [
  ...GIFTS,
  KEYS.BACK_URL,
  KEYS.MY_TAB,
  KEYS.PACKAGE_NOTICES,
  KEYS.HIT_NOTICES,
  KEYS.RANK_NOTICES,
  KEYS.CHICKEN_NOTICES,
].map(cache.nameOf)

const aside = (name: string, uid: number) => `${name} of ${uid}`

/**
 * What waits on the phone belongs to the person who began it. When his login ends it is put aside, so that nobody else sees
 * or triggers it, and the next login finds it again. What a guest has opened goes to whoever logs in next.
 */
export const belongings = {
  putAside(uid: number) {
    for (const name of NAMES) {
      const value = getStorage(name)
      if (value === undefined) continue
      setStorage(aside(name, uid), value)
      removeStorage(name)
    }
  },
  takeUp(uid: number) {
    for (const name of NAMES) {
      const value = getStorage(aside(name, uid))
      if (value === undefined) continue
      if (getStorage(name) === undefined) setStorage(name, value)
      removeStorage(aside(name, uid))
    }
  },
}
