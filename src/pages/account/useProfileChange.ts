import { editNickname } from '@/api/account'
import { useSend } from '@/composables/useSend'
import { uid } from '@/store/app'

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

/** Saves one text of the profile, without any blanks in it; `saved` gets it as it was kept. */
export const useProfileChange = (
  type: 'nickname' | 'wechat_id',
  empty: string,
  saved: (text: string) => Promise<unknown>,
) =>
  useSend(
    async (text: string) => {
      const typeValue = withoutBlanks(text)
      const asker = uid.value
      await editNickname({ type, typeValue })
      if (uid.value === asker) await saved(typeValue)
    },
    { problem: (text) => (withoutBlanks(text) ? undefined : empty) },
  )
