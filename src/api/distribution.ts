import { type Amount, get, type Paging, post } from './endpoint.ts'

type Plain = Record<string, unknown>

// Invitations

export const inviteConfigApi = get<() => { activity_rule: string; explain_pic: string }>('distribution/inviteConfig')
export const inviteTotalApi =
  get<() => { total_count: number; total_income: Amount; withdraw_price: Amount }>('distribution/inviteTotal')
export const incomeListApi = get<(paging: Paging) => { list: Plain[] }>('distribution/incomeList')
export const inviteListApi = get<(paging: Paging) => { list: Plain[] }>('distribution/inviteList')
export const withdrawListtApi = get<(paging: Paging) => { list: Plain[] }>('distribution/withdrawList')

// Cash-out

export const infoExtractApi =
  get<() => { account: string; name: string; phone: string; withdraw_price: Amount }>('user/extract/info')
export const bindAlipayInfoApi = post<(holder: { account: string; name: string }) => void>('user/bindAlipayInfo')
export const withdrawVerifyApi = post<(proof: { phone: string; sms_code: string }) => void>('auth/withdrawVerify')
export const createExtractApi =
  post<
    (cashOut: {
      extract_apply_type: 2
      extract_type: 1
      alipay_code: string
      extract_price: Amount
      real_name: string
    }) => void
  >('user/extract/create')
