import {
  type Amount,
  type Envelope,
  get,
  guest,
  guestList,
  type Id,
  list,
  type Paging,
  post,
  type Switch,
} from './endpoint.ts'
import type { CouponRange } from './shared.ts'

// The club's home and its training

/** The club puts many of its records one level deeper: read `reply.data.data`. */
interface Nested<T> {
  data: T
}

export interface StarClubHomeInfo {
  /** 1: the user has joined the club. */
  start_status: number
  player_num: Amount
  /** 0 idle, 1 training or ready to collect, 2 trained for today. */
  train_status: 0 | 1 | 2
  /** Seconds, as all times here. */
  train_remain_time: number
  train_total_time: number
  /** 1: the offer to bind an inviter is open with its tips, 3: no entry for it. */
  invite_status: number
  bind_award: Amount
  bind_remain_time: number
  /** Above 0 while the rank is open. */
  week_status: number
  month_status: number
  /** The user's place; 0 without one. */
  week_rank: number
  month_rank: number
  star_point_will: Amount
  star_point_sum: Amount
  star_point_today: Amount
  friend_point_today: Amount
  /** Pictures of the rules. */
  play_method: string[]
}

export const getStarClubHomeInfo = get<() => Nested<StarClubHomeInfo>>('starClub/homeInfo', guest)

export interface PlayMethod {
  invite_num: number
  /** Seconds to the next round of the manager game; -1 hides its entry. */
  manager_time: number
  is_exchangeable: Switch
}

export const getPlayMethod = get<() => Nested<PlayMethod>>('starClub/playMethod', guest)
export const startTrain = post<() => Nested<Record<string, unknown>>>('starClub/startTrain')

export interface TrainResult {
  train_point: Amount
  train_critical_point: Amount
  /** 1: another training may start at once. */
  continue_train: Switch
  player_num: Amount
}

export const stopTrain = post<() => Nested<TrainResult>>('starClub/stopTrain')
/** The request behind `startGame`. */
export const startGameRequest = post<() => void>('starClub/startGame')
/** Joins the club. Whoever has joined already has what they wanted. */
export const startGame = () =>
  startGameRequest().catch((failure: unknown): Envelope<void> => {
    if (typeof failure !== 'string' || !failure.includes('游戏已经开始')) throw failure
    return { status: 200, message: failure, data: undefined }
  })

// Ranks and star value

export interface StarRankRow {
  rank: number
  avatar: string
  nickname: string
  player_num: Amount
}

export interface StarRankReply {
  rank_list: StarRankRow[]
  last_rank_list: StarRankRow[]
  award_image: string
  award_publicity_image: string[]
  my_info?: Omit<StarRankRow, 'rank'> & {
    /** 1 not on the list, 2 the list is empty, 3 on the list. */
    rank_status: 1 | 2 | 3
    rank?: number
    difference_rank_num?: Amount
  }
}

/** `type` 1 is the week's rank, 2 the month's. */
export const getRankLst = get<(query: Paging & { type: 1 | 2 }) => StarRankReply>('starClub/rankLst')

export interface StarPointRow {
  star_point: Amount
  create_time: string
  /** The invitee who brought the gain, in the second tab only, as all below. */
  avatar?: string
  nickname?: string
  /** 1: the user's own invitee, else an invitee's invitee. */
  status?: number
  /** The user's share, in per cent. */
  ratio?: Amount
}

/** `type` 1 is the user's own training, 2 what invitees brought. */
export const getPointLst = get<(query: Paging & { type: 1 | 2 }) => Nested<StarPointRow[]>>('starClub/pointLst')

// Invitations

export const inviteConfig = get<() => { head_pic: string; rule_content: string }>('starClub/inviteConfig', guest)
export const inviteTotal = get<
  () => { invite_code: string; total_bind_num: number; total_activation_num: number; total_player_num: Amount }
>('starClub/inviteTotal', guest)

export interface InviteeRow {
  avatar: string
  nickname: string
  activation_status: Switch
  player_num: Amount
  bind_time: string
}

export const inviteLst = get<(query: Paging) => { invite_list: InviteeRow[] }>('starClub/inviteLst', guest)
/** The user's own inviter; `status` 1 when there is one. */
export const spreadInfo = get<() => { status: number; nickname: string; avatar: string }>('starClub/spreadInfo', guest)
export const bindConfig = get<() => { head_pic: string }>('starClub/bindConfig', guest)
export const bindUser = post<(record: { code: string }) => void>('starClub/bindUser', guest)

// Spend tasks

/** 1 the month's tasks, 2 the week's. */
export type TaskType = 1 | 2

export interface ConsumePlayerTask {
  task_id: Id
  /** 0 not reached, 1 to be claimed, 2 claimed. */
  task_status: 0 | 1 | 2
  consume_amount: Amount
  pay_price: Amount
  award_player_num: Amount
}

export const getConsumePlayerTaskList = get<
  (query: { task_type: TaskType }) => {
    taskList: ConsumePlayerTask[]
    /** Seconds left in the period. */
    countdown: number
    consume_head_image: string
  }
>('activity/consumePlayerTask/getConsumePlayerTaskList', guest)
export const darwConsumePlayerTask = post<(taskId: Id, record: { task_type: TaskType }) => void>(
  'activity/consumePlayerTask/darwConsumePlayerTask/:id',
  guest,
)
export const darwConsumePlayerAllTask = post<(record: { task_type: TaskType }) => void>(
  'activity/consumePlayerTask/darwConsumePlayerAllTask',
  guest,
)

export interface ClaimedTask {
  task_type: TaskType
  consume_amount: Amount
  award_player_num: Amount
  draw_time: string
}

export const getUserDrawTaskList = get<(query: Paging) => ClaimedTask[]>(
  'activity/consumePlayerTask/getUserDrawTaskList',
  guestList,
)

// The basketball-manager game

/** Above 0: that arena is open. */
export const getBmgConfig = get<() => { player_switch: number; star_switch: number }>('activity/bmg/bmgConfig')
export type ArenaType = 'player' | 'star'
export const getCoachRecord =
  get<
    (query: { type: ArenaType }) => {
      list: { room_seq: Id; kill_times: number }[]
      sno_list: { room_seq: Id; game_seq: Id }[]
    }
  >('activity/bmg/coachRecord')
export const getJoinRecord =
  get<
    (query: Paging & { type: ArenaType }) => {
      list: { result: Id; player_value: Amount; open_time: string }[]
      count: number
    }
  >('activity/bmg/joinRecord')

// The exchange shop; `star_point` is the user's star value

export const getStarCategory = get<() => { cate_id: Id; cate_name: string }[]>('store/product/getStarCategory', list)

interface StarOffer {
  /** Price in star value. */
  star_value: Amount
  up_time: string
  /** How many one user may take. */
  user_receives_limit: number
  remain_count: number
}

export interface StarGoodsItem extends StarOffer {
  product_id: Id
  image: string
  store_name: string
  /** How many were offered. */
  stock: number
}

export const starProductList = get<
  (query: Paging & { cate_id: Id; sort: Id }) => { list: StarGoodsItem[]; star_point: Amount }
>('store/product/starProductList')

export interface StarCouponOffer extends StarOffer {
  coupon_config_id: Id
  coupon_id: Id
  coupon_name: string
  coupon_price: Amount
  use_min_price: Amount
  type: CouponRange
  use_rule: string
  /** 1: it cannot be taken now. */
  up_status: number
  get_count: number
  total_count: number
  mer_id: Id
  mer_show_name: string
  /** 1 while the merchant serves. */
  status: number
}

export const starCouponList =
  get<
    (query: Paging & { type: Id; sort: Id }) => {
      list: StarCouponOffer[]
      star_point: Amount
      head_pic: string
      head_url: string
      use_rule: string
    }
  >('coupon/starCouponList')

/** Where the coupon just taken can be used. */
export interface StarCouponClaim {
  type: CouponRange
  use_product_range: Id[]
  product_id: Id[]
  product_type: number
}

export const starReceiveCoupon = post<(couponConfigId: Id) => StarCouponClaim>('coupon/starReceiveCoupon/:id')
