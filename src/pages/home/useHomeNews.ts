/*
 * Gathers what a logged-in user should hear of: the popovers go to the cache, the club's badge to
 * the shared `tabBadges`, and only `hasMessages` is returned. Popovers, user and badge are asked
 * for once per call, unread messages at each show.
 */
import { ref } from 'vue'
import { getPopupData } from '@/api/app'
import { getStarClubHomeInfo } from '@/api/club'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { onShow } from '@/platform/pages'
import { tabBadges } from '@/platform/tabBadges'
import { hasUnread } from '@/services/messages'
import { forAsker, refreshUser } from '@/services/session'
import { isLogin } from '@/store/app'
import { isOn } from '@/utils/values'

const STAR_CLUB_TAB = 3

/** What there is to tell a logged-in user on the home tab: messages, the star club's badge, and the popovers of all tabs. */
export function useHomeNews() {
  const hasMessages = ref(false)
  // Swallows a failure, so that no request disturbs the others or the page.
  const quietly = (load: () => Promise<unknown>) => void load().catch(() => {})

  if (isLogin.value) {
    quietly(async () => {
      const { data } = await forAsker(getPopupData())
      cache.set(KEYS.POPOVERS, data.list ?? [])
    })
    quietly(refreshUser)
    quietly(async () => {
      const { data } = await getStarClubHomeInfo()
      if (isOn(data.data?.start_status)) delete tabBadges[STAR_CLUB_TAB]
      else tabBadges[STAR_CLUB_TAB] = 'new'
    })
  }

  // Login is read anew at each show, whereas the block above looks at it once.
  onShow(() => {
    if (!isLogin.value) return
    quietly(async () => {
      hasMessages.value = await hasUnread()
    })
  })
  return { hasMessages }
}
