import { getconfig } from '@/api/app'
import { modal, whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'

/** Texts of the operator about who sells. */
const notices = async () => (await getconfig()).data.mall_system_tip ?? {}

export const buyNotice = async (isOfficial: boolean): Promise<string> =>
  (await notices())[isOfficial ? 'GFGMTIP' : 'KSGMTIP'] ?? ''

/** What it means that a shop isn't the platform's own. */
export async function explainPartners(): Promise<void> {
  try {
    const { HZKSSM: content = '' } = await whileLoading(notices)
    await modal({ title: '关于第三方卡社说明', content, confirmText: '我已知晓', showCancel: false })
  } catch (error) {
    tellFailure(error)
  }
}
