/*
 * Holds what is entered in a merchant application as a draft, beside a flag that tells whether an
 * application still has status 0. The flag is renewed at each show for signed-in users, and `look`
 * gives its callers the same answer directly.
 */
import { ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { getApplications } from '@/api/mall'
import { useDraft } from '@/composables/useDraft'
import { onShow } from '@/platform/pages'
import { isLogin } from '@/store/app'

interface Choice {
  text: string
  value: Id
}

/** What somebody who wants to sell has entered. The server takes no second application while it looks at one. */
export function useApplication() {
  const isUnderReview = ref(false)
  async function look(): Promise<boolean> {
    const { list } = (await getApplications({ page: 1, limit: 10 })).data
    isUnderReview.value = list.some(({ status }) => Number(status) === 0)
    return isUnderReview.value
  }
  // A failed look is swallowed here and leaves the flag as it was; other callers of `look` get the
  // error.
  onShow(() => isLogin.value && look().catch(() => {}))
  const draft = useDraft(
    'merchant application',
    {
      enterprise_name: '',
      user_name: '',
      phone: '',
      yanzhengma: '',
      images: [] as string[],
      category: undefined as Choice | undefined,
      type: undefined as Choice | undefined,
    },
    ['yanzhengma'],
  )
  return { ...draft, isUnderReview, look }
}
