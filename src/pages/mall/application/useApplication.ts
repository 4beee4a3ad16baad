import type { Id } from '@/api/endpoint'
import { useDraft } from '@/composables/useDraft'

interface Choice {
  text: string
  value: Id
}

/** What somebody who wants to sell has entered. */
export const useApplication = () =>
  useDraft(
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
