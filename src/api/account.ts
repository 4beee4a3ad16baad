import {
  type Amount,
  get,
  guest,
  guestList,
  type Id,
  list,
  type Paging,
  type Plain,
  post,
  type Switch,
} from './endpoint.ts'
import type { Address } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Logging in

const everyStatus = { noAuth: true, noVerify: true }
/** `spread` is the inviter's id, or an empty text. */
type Inviter = { spread?: Id }

export interface UserInfo {
  uid: number
  nickname: string
  avatar: string
  /** The public id. */
  user_random_id: Id
  account: string
  phone: string
  wechat_id: string
  /** Balance and points. */
  now_money: Amount
  total_point: Amount
  real_name: string
  real_name_status: Switch
  extension_status: Switch
  is_promoter: 0 | 1 | 2
  level_image: string
  level_bubble: string
  pay_price_220324?: Amount
  /** Staff only. */
  service?: { is_verify?: Switch; customer?: number | string } | null
}

/** Answers every way of logging in. `exp` is the token's lifetime in seconds. */
export interface LoginReply {
  token: string
  exp: number
  user: UserInfo
}

export const loginMobile = post<(login: { phone: string; sms_code: string } & Inviter) => LoginReply>(
  'auth/smslogin',
  guest,
)
export const loginH5 = post<(login: { account: string; password: string } & Inviter) => LoginReply>('auth/login', guest)
type AppId = { uni_appid: string }
export const phoneLogin = post<(grant: { openid: string; access_token: string } & Inviter & AppId) => LoginReply>(
  'auth/phoneLogin',
  guest,
)
export const aliPhoneLogin = post<(grant: { access_token: string } & Inviter & AppId) => LoginReply>(
  'auth/aliPhoneLogin',
  guest,
)
/** Like `appleLogin`; status 470 gives the `unionid` to bind. */
export const wechatLogin = post<
  (grant: { code?: string; unionid?: string; phone?: string; sms_code?: string }) => LoginReply & { unionid?: string }
>('auth/wechat_login', everyStatus)
/** Status 470: the account needs a phone first; the same call with phone and code then binds it and logs in. */
export const appleLogin = post<
  (grant: { client_user: string; identity_token: string; phone?: string; sms_code?: string }) => LoginReply
>('auth/apple_login', everyStatus)
/** The authorisation of the partner platform. */
export const authTarvel = post<(record: Record<string, unknown>) => Record<string, unknown>>('tarvel/authTarvel', guest)
export const getPhone =
  post<(grant: { code: string; encryptedData: string; iv: string }) => { phoneNumber: string }>('auth/mp_phone')
export type SmsPurpose = 'login' | 'change_pwd' | 'accountCancel' | 'withdraw' | 'intention'
/** Asks for an SMS code; the first two purposes need a captcha. */
export const registerVerify = post<(ask: { phone: string; type: SmsPurpose; key?: string; code?: string }) => void>(
  'auth/verify',
  guest,
)
export const getCaptcha = get<() => { captcha: string; code?: string; key: string }>('auth/captcha', guest)
export const registerForget = post<
  (change: { phone: string; sms_code: string; pwd: string; confirm_pwd: string }) => void
>('auth/change_pwd', guest)
export const getLogout = post<() => void>('logout')
export const delAccount = post<(proof: { phone: string; sms_code: string }) => void>('delAccount', guest)

// The user

export const getUserInfo = get<() => UserInfo>('user')
export const userEdit = post<(profile: { nickname: string; avatar: string } & Plain) => void>('user/change/info')
const update =
  post<(change: { type: 'nickname' | 'wechat_id' | 'avatar'; typeValue: string }) => void>('user/update_baseinfo')
export const editNickname = update
/** The address of a picture that was uploaded. */
export const editheadimg = update
export const imgToBase = post<(picture: { image: string }) => { image: string }>('common/base64')
export const getimglist = get<() => Plain[]>('common/avatars', list)
export const getMyAwardFleetCount =
  get<() => { arewardCount: number; fleetCount: number; fuBoxCount: number; openCardCount: number }>(
    'user/getMyAwardFleetCount',
  )
export const bindingPhone = post<(proof: { phone: string; sms_code: string }) => void>('user/binding')
export const bindCid = post<(device: { cid: string }) => void>('user/bind_cid', everyStatus)
/** Where the phone's messages go. Without an address nothing is sent. */
export const pushBindCid = (cid: string) => (cid ? bindCid({ cid }) : undefined)

// The check of the real name

export const realNameCommitInfo =
  post<(person: { real_name: string; id_card: string; meta_info: unknown }) => { certify_id: string }>(
    'user/real_name/commit_info',
  )
export const realNameCheck = post<(check: { certify_id: string }) => void>('user/real_name/check_new')
export const verifiedCheck = post<(person: Plain) => void>('user/real_name/check')
/** With a picture of the face, by the legacy server. */
export const verifiedCheckStatic = post<(person: { real_name: string; id_card: string; photo: string }) => void>(
  'user/real_name/check',
  { legacy: true },
)

// Addresses

/** The default first. */
export const getAddressList = get<(paging?: Paging) => { list: Address[] }>('user/address/lst')
export const getAddressDetail = get<(id: Id) => Address>('user/address/detail/:id')
/** What the phone's own address book gives has these fields too. */
type PhoneAddress = { id?: Id; type?: 1; address?: Pick<Address, 'province' | 'city' | 'district'> }
/** `address_id` 0 makes a new one. */
export const editAddress = post<(address: Partial<Address> & PhoneAddress) => { id: Id }>('user/address/create')
export const delAddress = post<(id: Id) => void>('user/address/delete/:id')
export const setAddressDefault = post<(id: Id) => void>('user/address/default/:id')

/** Provinces, their cities, and their districts. */
export interface Region {
  city_id: number
  name: string
  children?: Region[]
  merger_name?: string
  parent_id?: number
  level?: number
}

export const getCity = get<() => Region[]>('system/city/lst', guestList)
