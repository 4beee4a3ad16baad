import { editNickname } from '@/api/account'
import { useSend } from '@/composables/useSend'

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
      await editNickname({ type, typeValue })
      await saved(typeValue)
    },
    { problem: (text) => (withoutBlanks(text) ? undefined : empty) },
  )
