import { ref } from 'vue'
import { getPopupData } from '@/api/home'
import { getStarClubHomeInfo } from '@/api/starClub'
import { messageHome } from '@/api/user'
import { cache } from '@/platform/cache'
import { onShow } from '@/platform/pages'
import { tabBadges } from '@/platform/tabBadges'
import { refreshUser } from '@/services/session'
import { isLogin } from '@/store/app'
import { isOn } from '@/utils/values'

const STAR_CLUB_TAB = 3

/** What there is to tell a logged-in user on the home tab: messages, the star club's badge, and the popovers of all tabs. */
export function useHomeNews() {
  const hasMessages = ref(false)
  const quietly = (load: () => Promise<unknown>) => void load().catch(() => {})

  if (isLogin.value) {
    quietly(async () => {
      const { data } = await getPopupData()
      cache.set('popupDataList', data.list ?? [])
    })
    quietly(refreshUser)
    quietly(async () => {
      const { data } = await getStarClubHomeInfo()
      if (isOn(data.data?.start_status)) delete tabBadges[STAR_CLUB_TAB]
      else tabBadges[STAR_CLUB_TAB] = 'new'
    })
  }

  onShow(() => {
    if (!isLogin.value) return
    quietly(async () => {
      const { data } = await messageHome()
      hasMessages.value = [data.system, data.active, data.logistics].some((group) => Number(group?.unread_num) > 0)
    })
  })
  return { hasMessages }
}
