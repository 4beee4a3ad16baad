import { SHARE_HOST } from '@/config/app'
import { toast } from '@/platform/dialogs'
import { shareMiniProgram, shareServices } from '@/platform/share'
import { globalData } from '@/store/global'

export interface ShareCard {
  title: string
  picture: string
  /** The page that it opens, with its query. */
  path: string
}

/** Cards go to WeChat only, so their buttons show only where it is. */
export const canShareCards = () => shareServices().includes('weixin')

const BACK_IN_APP = 1000 // a message before that would be over by the time the user sees the app again

/**
 * Sends a card into a WeChat chat; true once it is sent. `what` was to be done with it, for the message after a failure;
 * without it, none.
 */
export async function shareCard(
  { title, picture, path }: ShareCard,
  what?: '分享' | '赠送' | '邀请',
): Promise<boolean> {
  if (!canShareCards()) return false
  const { minipro_initid: id, miniProgramType: type } = globalData
  try {
    await shareMiniProgram({ title, picture, program: { id, path, type }, link: SHARE_HOST })
    return true
  } catch (error) {
    const text = String((error as { message?: unknown } | undefined)?.message ?? error)
    const told = text.includes('cancel') ? `已取消${what}` : `${what}失败`
    if (what) setTimeout(() => void toast(told), BACK_IN_APP)
    return false
  }
}
