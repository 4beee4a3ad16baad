import { type Amount, get, guest, type Id, list, type Paging, type Plain, post, type Switch } from './endpoint.ts'
import type { OrderRecord, RefundOrder } from './orders.ts'
import type { Person } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Messages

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
/** Messages of all kinds; some come with a subsidy. */
export const getMessageDetail = get<(paging: Paging) => { list: (Message & { is_receive_subsidy?: Switch })[] }>(
  'user/message/lst',
  guest,
)
/** Marks that kind as read. */
export const messageRead = get<(kind: { type: MessageKind }) => void>('user/message/read', guest)
/** The subsidy of a message; the second call of the page ends it. */
export const receiveSubsidy = post<(message: Id, view: Plain) => void>('store/product/group/receive/:id', guest)
export const getMessageReceive = ({ message_id, ...view }: { message_id: Id } & Plain) =>
  receiveSubsidy(message_id, view)
export const getAgentGroupReceive = post<(id: Id) => void>('user/agent_group/receive/:id', guest)
export const getSubsidyOrder = get<(record: Plain) => Plain>('store/product/group/subsidyOrder', guest)
export const subsidy = get<(record: Plain) => Plain>('user/subsidy', guest)

// Feedback

export interface FeedbackCategory {
  cate_name: string
  children?: { feedback_category_id: Id; cate_name: string }[]
}

export const feedbackType = get<() => FeedbackCategory[]>('user/feedback/type', list)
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

export interface FeedbackRecord {
  feedback_id: Id
  type: { cate_name: string }
  content: string
  create_time: string
  /** 0: there is something new in it. */
  user_is_read: Switch
}

export const feedbackList = get<(paging: Paging) => { list: FeedbackRecord[] }>('user/feedback/list')

export interface FeedbackDetail {
  category: string
  type: string
  realname: string
  contact: string
  order_sn: string
  content: string
  images: string[]
}

export const feedbackDetail = get<(id: Id) => FeedbackDetail>('user/feedback/detail/:id')
/** The count comes in `message`. */
export const feedbackIsNoReadCount = get<() => void>('user/feedback/getIsNoReadCount')

export interface FeedbackAnswer {
  create_time: string
  /** 0 stands on the left, any other on the right. */
  user_type: number
  user_name: string
  answer_content: string
}

/** Newest first. */
export const feedbackTalk = get<(id: Id) => FeedbackAnswer[]>('user/feedback/feedbackAnswerList/:id', list)
export const feedbackTalkCummit = post<(answer: { feedback_id: Id; answer_content: string }) => void>(
  'user/feedback/addFeedbackAnswer',
)

// Conversations

export interface Conversation {
  uid: Id
  mer_id: Id
  /** Unread messages. */
  num: number
  last: { msn_type: Id; msn?: string; create_time: string }
  /** Whom a user talks to. */
  merchant?: { mer_id: Id; mer_name: string; mer_avatar: string }
  /** Whom a merchant's staff talks to. */
  user?: { uid: Id; nickname: string; avatar: string }
}

export const serviceList = get<(paging: Paging) => { list: Conversation[] }>('service/list')
/** For a merchant's staff. */
export const serviceUserList = get<(paging: Paging) => { list: Conversation[] }>('service/user_list')
export interface ServiceMessage {
  service_log_id: Id
  /** See `MESSAGE_TYPE`. */
  msn_type: Id
  /** A text, a picture's address, or an emoji's name. */
  msn: string
  /** 0 the user, 1 the merchant's staff. */
  send_type: Id
  create_time: string
  user?: Person
  service?: Person
  product?: { product_id: Id; image: string; price: Amount; store_name: string }
  orderInfo?: Pick<OrderRecord, 'order_id' | 'order_sn' | 'total_num' | 'orderProduct'>
  refundOrder?: RefundOrder
  presell?: { product_presell_id: Id; price: Amount; store_name: string; product?: { image: string } }
  productGroup?: { product_group_id: Id; product?: { image: string; price: Amount; store_name: string } }
}
/** The latest first; `before` and `after` name a message. `uid` is whom a merchant's staff talks to, else 0. */
export const serviceLog = get<
  (query: { mer_id: Id; uid: Id; limit: number; before?: Id; after?: Id }) => ServiceMessage[]
>('service/log', list)
export const getServerIsOnline = get<(record: Plain) => Plain>('service/isOnline')

// Invitations

export const spread = post<(inviter: Id) => void>('user/spread/:uid')
export const clickInvite = post<() => void>('common/clickInvite')
export const shareQRCode = get<(record: Plain) => Plain>('user/shareQrcode', guest)
export const spreadImage = get<(record: Plain) => Plain>('user/v2/spread_image', guest)
export const spreadMsg = (record: Plain) => spreadImage({ ...record, type: 'routine' })
/** `activity_rule` is HTML. */
export const inviteConfigApi = get<() => { activity_rule: string; explain_pic: string }>('distribution/inviteConfig')
export const inviteTotalApi =
  get<() => { total_count: number; total_income: Amount; withdraw_price: Amount }>('distribution/inviteTotal')
/** A page without rows may come as a bare empty list, which has no `list`. */
type Rows<Row> = { list?: Row[] }

/** What an invited user's purchases brought. */
export interface Income {
  nickname: string
  price: Amount
  create_time: string
}

export const incomeListApi = get<(paging: Paging) => Rows<Income>>('distribution/incomeList')

export interface InvitedUser {
  nickname: string
  spread_time: string
}

export const inviteListApi = get<(paging: Paging) => Rows<InvitedUser>>('distribution/inviteList')

// Cash-out

export interface CashOut {
  extract_price: Amount
  create_time: string
  /** 1 paid, 0 and 2 under way, 3 and -1 failed. */
  status: number
}

export const withdrawListtApi = get<(paging: Paging) => Rows<CashOut>>('distribution/withdrawList')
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
