import { type Amount, get, type Paging, post } from './endpoint.ts'

/** A page without rows may come as a bare empty list, which has no `list`. */
type Rows<Row> = { list?: Row[] }

// Invitations

/** What an invited user's purchases brought. */
export interface Income {
  nickname: string
  price: Amount
  create_time: string
}
export interface InvitedUser {
  nickname: string
  spread_time: string
}
export interface CashOut {
  extract_price: Amount
  create_time: string
  /** 1 paid, 0 and 2 under way, 3 and -1 failed. */
  status: number
}

/** `activity_rule` is HTML. */
export const inviteConfigApi = get<() => { activity_rule: string; explain_pic: string }>('distribution/inviteConfig')
export const inviteTotalApi =
  get<() => { total_count: number; total_income: Amount; withdraw_price: Amount }>('distribution/inviteTotal')
export const incomeListApi = get<(paging: Paging) => Rows<Income>>('distribution/incomeList')
export const inviteListApi = get<(paging: Paging) => Rows<InvitedUser>>('distribution/inviteList')
export const withdrawListtApi = get<(paging: Paging) => Rows<CashOut>>('distribution/withdrawList')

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
