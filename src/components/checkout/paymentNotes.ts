import type { ConfigRecord } from '@/api/app'
import { ARTICLE } from '@/api/codes'
import { getArticleDetails } from '@/api/home'
import { isOn } from '@/utils/values'

export interface PaymentNotes {
  explanation: string
  showsRates: boolean
}

/** What the operator wants to be read before a payment; either may be switched off. */
export async function paymentNotes({
  special_show_control: shown,
}: Pick<ConfigRecord, 'special_show_control'>): Promise<PaymentNotes> {
  const asked = isOn(shown?.pay_explain_is_show) ? getArticleDetails(ARTICLE.payment).catch(() => undefined) : undefined
  return { explanation: (await asked)?.data.content?.content ?? '', showsRates: isOn(shown?.rate_is_show) }
}
