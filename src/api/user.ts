import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'

type Plain = Record<string, unknown>
const guest = { noAuth: true }
const everyStatus = { noAuth: true, noVerify: true }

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

// Logging in

/** `spread` is the inviter's id, or an empty text. */
type Inviter = { spread?: Id }
type AppId = { uni_appid: string }

export const aliPhoneLogin = post<(grant: { access_token: string } & Inviter & AppId) => LoginReply>(
  'auth/aliPhoneLogin',
  guest,
)
export const phoneLogin = post<(grant: { openid: string; access_token: string } & Inviter & AppId) => LoginReply>(
  'auth/phoneLogin',
  guest,
)
/** Status 470: the account needs a phone first; the same call with phone and code then binds it and logs in. */
export const appleLogin = post<
  (grant: { client_user: string; identity_token: string; phone?: string; sms_code?: string }) => LoginReply
>('auth/apple_login', everyStatus)
/** Like `appleLogin`; status 470 gives the `unionid` to bind. */
export const wechatLogin = post<
  (grant: { code?: string; unionid?: string; phone?: string; sms_code?: string }) => LoginReply & { unionid?: string }
>('auth/wechat_login', everyStatus)
export const loginH5 = post<(login: { account: string; password: string } & Inviter) => LoginReply>('auth/login', guest)
export const loginMobile = post<(login: { phone: string; sms_code: string } & Inviter) => LoginReply>(
  'auth/smslogin',
  guest,
)

export type SmsPurpose = 'login' | 'change_pwd' | 'accountCancel' | 'withdraw'
/** Asks for an SMS code; the first two purposes need a captcha. */
export const registerVerify = post<(ask: { phone: string; type: SmsPurpose; key?: string; code?: string }) => void>(
  'auth/verify',
  guest,
)
export const getCaptcha = get<() => { captcha: string; code?: string; key: string }>('auth/captcha', guest)
export const registerForget = post<
  (change: { phone: string; sms_code: string; pwd: string; confirm_pwd: string }) => void
>('auth/change_pwd', guest)
export const getAgreementApi = get<(key: 'sys_user_agree') => { sys_user_agree: string }>(
  'common/agreement/:key',
  guest,
)

// The account

export const delAccount = post<(proof: { phone: string; sms_code: string }) => void>('delAccount', guest)
export const getLogout = post<() => void>('logout')
export const bindCid = post<(device: { cid: string }) => void>('user/bind_cid', everyStatus)
/** Where the phone's messages go. Without an address nothing is sent. */
export const pushBindCid = (cid: string) => (cid ? bindCid({ cid }) : undefined)
export const spread = post<(inviter: Id) => void>('user/spread/:uid')
export const clickInvite = post<() => void>('common/clickInvite')

export const getUserInfo = get<() => UserInfo>('user')
export const userEdit = post<(profile: { nickname: string; avatar: string } & Plain) => void>('user/change/info')
const update =
  post<(change: { type: 'nickname' | 'wechat_id' | 'avatar'; typeValue: string }) => void>('user/update_baseinfo')
export const editNickname = update
/** The address of a picture that was uploaded. */
export const editheadimg = update
export const imgToBase = post<(picture: { image: string }) => { image: string }>('common/base64')
export const getimglist = get<() => Plain[]>('common/avatars')
export const getMyAwardFleetCount =
  get<() => { arewardCount: number; fleetCount: number; fuBoxCount: number; openCardCount: number }>(
    'user/getMyAwardFleetCount',
  )
export const kunNum = get<(record: Plain) => Plain>('user/getMyChickenFleetOnList')
export const subsidy = get<(record: Plain) => Plain>('user/subsidy', guest)
export const shareQRCode = get<(record: Plain) => Plain>('user/shareQrcode', guest)
export const spreadImage = get<(record: Plain) => Plain>('user/v2/spread_image', guest)
export const spreadMsg = (record: Plain) => spreadImage({ ...record, type: 'routine' })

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

// Messages and menus

export type MessageKind = 'system' | 'logistics' | 'active'
export interface Message {
  message_id?: Id
  title: string
  /** An empty `send_time` leaves `create_time`. */
  send_time?: string
  create_time: string
  /** When the user last read this kind: what came later is new. */
  read_time?: string
  content: string
  message_cover?: string
  message_url?: string
  /** "intent": a page of the app; "url": a web address. */
  message_url_type?: string
  message_type?: Id
}
export interface MessageGroup {
  unread_num: number
  /** The newest. */
  message?: Pick<Message, 'content' | 'send_time' | 'create_time'>
}
/** A kind without messages may be missing. */
export const messageHome = get<() => Partial<Record<MessageKind, MessageGroup>>>('user/message/home', guest)
export const messageList = get<(query: Paging & { type: MessageKind }) => { list: Message[] }>(
  'user/message/lst',
  guest,
)
/** Marks that kind as read. */
export const messageRead = get<(kind: { type: MessageKind }) => void>('user/message/read', guest)

export interface MenuEntry {
  /** What the entry is. */
  key: string
  name: string
  url?: string
  pic?: string
  red?: Switch
  /** The sub-menu of a business-centre entry. */
  group_data_id?: Id
}
export const menus = get<() => { menu: MenuEntry[]; banner?: Plain[] }>('common/menus')
export const getMenuList = (_noAuth = false) => menus()
export const getSubMenuList = get<(group: Id) => { menu: MenuEntry[] }>('common/secondMenus?group_data_id=:id')
export const menuPowerSwitch =
  get<() => { is_show_recommend_btn: Switch; manage_h5_version: string }>('user/menuPowerSwitch')
/** The user's own live that didn't end; `time` seconds until the server ends it. */
export const liveActionCheck = get<() => { res?: { time: number; product_id: Id; mer_id: Id } }>('store/live/popWindow')

// Feedback and service

export interface FeedbackCategory {
  cate_name: string
  children?: { feedback_category_id: Id; cate_name: string }[]
}
export interface FeedbackRecord {
  feedback_id: Id
  type: { cate_name: string }
  content: string
  create_time: string
  /** 0: there is something new in it. */
  user_is_read: Switch
}
export interface FeedbackDetail {
  category: string
  type: string
  realname: string
  contact: string
  order_sn: string
  content: string
  images: string[]
}
export interface FeedbackAnswer {
  create_time: string
  /** 0 stands on the left, any other on the right. */
  user_type: number
  user_name: string
  answer_content: string
}
export const feedbackType = get<() => FeedbackCategory[]>('user/feedback/type')
/** `type` is the id of a category's child. */
export const feedback =
  post<
    (words: {
      type: Id
      content: string
      images: string[]
      realname: string
      contact: string
      order_sn?: string
    }) => void
  >('user/feedback')
export const feedbackList = get<(paging: Paging) => { list: FeedbackRecord[] }>('user/feedback/list')
export const feedbackDetail = get<(id: Id) => FeedbackDetail>('user/feedback/detail/:id')
/** The count comes in `message`. */
export const feedbackIsNoReadCount = get<() => void>('user/feedback/getIsNoReadCount')
/** Newest first. */
export const feedbackTalk = get<(id: Id) => FeedbackAnswer[]>('user/feedback/feedbackAnswerList/:id')
export const feedbackTalkCummit = post<(answer: { feedback_id: Id; answer_content: string }) => void>(
  'user/feedback/addFeedbackAnswer',
)
export interface Conversation {
  uid: Id
  mer_id: Id
  /** Unread messages. */
  num: number
  last: { msn_type: number; msn?: string; create_time: string }
  /** Whom a user talks to. */
  merchant?: { mer_id: Id; mer_name: string; mer_avatar: string }
  /** Whom a merchant's staff talks to. */
  user?: { uid: Id; nickname: string; avatar: string }
}
export const serviceList = get<(paging: Paging) => { list: Conversation[] }>('service/list')
/** For a merchant's staff. */
export const serviceUserList = get<(paging: Paging) => { list: Conversation[] }>('service/user_list')
export const getServerIsOnline = get<(record: Plain) => Plain>('service/isOnline')

// Addresses

export interface Address {
  /** Above 0: an address is set. */
  address_id: Id
  real_name: string
  phone: string
  province: string
  city: string
  district: string
  detail: string
  /** 0 when the server's id isn't known. */
  city_id: Id
  is_default: Switch
  post_code?: string
}
/** The default first. */
export const getAddressList = get<(paging?: Paging) => { list: Address[] }>('user/address/lst')
export const getAddressDetail = get<(id: Id) => Address>('user/address/detail/:id')
/** What the phone's own address book gives has these fields too. */
type PhoneAddress = { id?: Id; type?: 1; address?: Pick<Address, 'province' | 'city' | 'district'> }
/** `address_id` 0 makes a new one. */
export const editAddress = post<(address: Partial<Address> & PhoneAddress) => { id: Id }>('user/address/create')
export const delAddress = post<(id: Id) => void>('user/address/delete/:id')
export const setAddressDefault = post<(id: Id) => void>('user/address/default/:id')

// Points and repeated cards

export interface PointFigures {
  /** The user has these now. */
  integral: Amount
  /** Earned in all, spent in all, earned today. */
  sum_integral: Amount
  deduction_integral: Amount
  today_integral: Amount
}
export interface PointRecord {
  mark: string
  add_time: string
  /** 1: earned. */
  pm: Switch
  number: Amount
}
export const postSignUser = post<(ask: { sign: 1; integral: 1; all: 1 }) => PointFigures>('user/sign/user')
export const getIntegralList = get<(paging: Paging) => PointRecord[]>('user/integral/lst')
export const findRepeatCardList = get<() => Plain[]>('user/userRepeatCard/findRepeatCardList', guest)
export const findMyRepeatCardList = get<() => Plain[]>('user/userRepeatCard/findMyRepeatCardList', guest)
export const mangheRepeatCardNum = get<(id: Id, record: Plain) => Plain>(
  'user/userRepeatCard/findMangheRepeatCardNum/:id',
)
export const findMangheRepeatCardNum = (record: Plain, id: Id) => mangheRepeatCardNum(id, record)
export const receiveCard = post<(id: Id, record: Plain) => Plain>('user/userRepeatCard/receive/:id')
export const receiveRepeatCard = (record: Plain, id: Id = '') => receiveCard(id, record)
export const receiveShareRepeatCard = post<(record: Plain) => Plain>('user/userRepeatCard/shareGetCard')
export const lingquCoupon = get<(record: Plain) => Plain>('coupon/privilege', guest)
export const getTimeDown = get<() => Plain>('store/product/manghe/recordHandMangheTime', guest)
