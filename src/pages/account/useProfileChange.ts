import { editNickname } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { toast } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'

/** Saves one text of the profile, without any blanks in it; `saved` gets it as it was kept. */
export function useProfileChange(type: 'nickname' | 'wechat_id', empty: string, saved: (text: string) => unknown) {
  return useOnce(async (text: string) => {
    const typeValue = text.replace(/\s/g, '')
    if (!typeValue) return void toast(empty)
    try {
      await editNickname({ type, typeValue })
    } catch (error) {
      return tellFailure(error)
    }
    await saved(typeValue)
  })
}
