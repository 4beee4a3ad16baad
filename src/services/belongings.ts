import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'

/** Gifts that somebody has opened and not received yet, by the names under which links carry their ids. */
export const GIFTS = ['giftid', 'card_book_gift_id', 'card_key_gift_id'] as const

/** What greets a user at his next visit. A logout forgets it, a login that has only run out doesn't. */
export const VISITS = [
  KEYS.BACK_URL,
  KEYS.MY_TAB,
  KEYS.PACKAGE_NOTICES,
  KEYS.HIT_NOTICES,
  KEYS.RANK_NOTICES,
  KEYS.CHICKEN_NOTICES,
]

const NAMES = [
  ...[...GIFTS, ...VISITS].map(cache.nameOf),
  // What the dots of the tab "我的" have told him
  'my_reddot_show',
  'my_reddot_goodsNum',
  'coupon_reddot_show',
  'coupon_redDot_count',
  'giftReciverSuccess_redDot',
  // What he has searched for
  'home_history_data',
  'inquiry_history_data',
  'mall_search_history',
]
/** Results of breaks that a merchant is entering. */
const RESULTS = /^kami_\w+$/
const isPersonal = (name: string) => NAMES.includes(name) || RESULTS.test(name)

const owned = (uid: number) => ` of ${uid}`

/**
 * What waits on the phone belongs to the person who began it. When his login ends it is put aside, so that nobody else sees
 * or triggers it, and the next login finds it again. What a guest has opened goes to whoever logs in next.
 */
export const belongings = {
  putAside(uid: number) {
    for (const name of storageKeys().filter(isPersonal)) {
      setStorage(name + owned(uid), getStorage(name))
      removeStorage(name)
    }
  },
  takeUp(uid: number) {
    for (const kept of storageKeys().filter((name) => name.endsWith(owned(uid)))) {
      const name = kept.slice(0, -owned(uid).length)
      if (getStorage(name) === undefined) setStorage(name, getStorage(kept))
      removeStorage(kept)
    }
  },
}
