import { type Amount, get, guest, type Id, type Paging, post, type Switch } from './endpoint.ts'

// Lives

/** A row of the live list. */
export interface LiveItem {
  product_id: Id
  product_type: Id
  /** 1 live now, 2 recorded, 3 waiting to be opened. */
  status: number
  video_url: string
  group_number?: number
  schedule_number?: number
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  image: string
  store_name: string
}

/** `type`: 0 all, 1 live now, 2 recorded, 3 the user's. */
export const getLiveDataList =
  get<(query: Paging & { type: Id; keywords: string }) => { list: LiveItem[] }>('store/live/lst')

/** A merchant who is live or has a recording. */
export interface LiveRow {
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  care_count: number
  /** 1: live now. */
  living: number
  product_id: Id
  product_type: Id
  video_url: string
  schedule_number?: number
  group_number?: number
}

export const getLiveHomeLstData = get<() => { list: LiveRow[] }>('store/live/homeLst', guest)
/** The user's own live that didn't end; `time` seconds until the server ends it. */
export const liveActionCheck = get<() => { res?: { time: number; product_id: Id; mer_id: Id } }>('store/live/popWindow')

export interface LiveMessage {
  user_name: string
  msg: string
  level_image: string
  /** A colour, "#RRGGBB". */
  level_bubble: string
}

export interface LiveRoom {
  room_id: Id
  /** Names the chat group and the video room. */
  room_id_str: Id
  /** The broadcaster. */
  uid: number
  /** See `ROOM_STATUS`; whatever is neither live nor ended has not started yet. */
  is_live: number
  /** 1: play `play_url`. */
  cdn_status: Switch
  play_url: string
  trtc_user_sig: string
  im_user_sig: string
  product_name: string
  product_image: string
  mer_name?: string
  mer_logo?: string
  room_notice: string
  system_notice: string
  /** Newest first. */
  msg_list: LiveMessage[]
  start_live_time: string
  end_live_time: string
}

/** `status`: 1 the broadcaster opens the room, 2 a viewer joins it. */
export const createOrJoinRoom =
  post<(room: { product_id: Id; status: 1 | 2 }) => LiveRoom>('store/live/createOrJoinRoom')

export interface RoomBreak {
  group_number: number
  schedule_number: number
  /** Shares in all, and sold. */
  pit_count: number
  pit_buy_count: number
  award_product_image: string
  product_name?: string
  product_image?: string
}

export const roomDetailInfo = get<(id: Id) => RoomBreak>('store/live/roomDetail?product_id=:id')
export const recordRoomDetail = get<(id: Id) => RoomBreak>('store/live/recordRoomDetail?product_id=:id')

export interface RoomMerchant {
  logo: string
  name: string
}

/** A break as the live room's panels show it. */
export interface RoomProduct {
  name: string
  banner: string[]
  random_tag?: string
  specifications: string
  price: Amount
}

export const myOpenCardSecret =
  get<
    (query: { product_id: Id; secret_name: string }) => {
      mer_info: RoomMerchant
      /** `secret_count`: the user's keys. */
      product: RoomProduct & { secret_count: number }
      my_secrets?: string[]
    }
  >('store/live/myOpenCardSecret')
/** What else the merchant sells: `secret_number` keys in all, `secret_buy_number` of them sold. */
export const openCardOtherSell = get<
  (id: Id) => {
    mer_info: RoomMerchant & { mer_id: Id; attention_status: Switch }
    other_product_infos?: (RoomProduct & {
      product_id: Id
      product_type: Id
      secret_number: number
      secret_buy_number: number
    })[]
  }
>('store/live/openCardOtherSell?product_id=:id')
type Room = { room_id: Id }
export const saveLiveMessage = post<(message: Room & LiveMessage) => void>('store/live/saveLiveMessage')
/** A recording has no room any more: it is named by its product. */
export const reportLive = post<(what: { room_id?: Id; product_id?: Id }) => void>('store/live/reportLive')

// Broadcasting

/** `need_record` 1: start recording now. `record_time`: seconds recorded so far; -1: the recording has ended. */
export const startLive =
  post<(room: Room & { is_reconnection: 0 | 1 }) => { status: number; need_record: Switch; record_time: number }>(
    'store/live/startLive',
  )
/** Every 5 s; any status but 1 means that the recording fails. */
export const liveHeartbeat = post<(room: Room) => { status: number }>('store/live/liveHeartbeat')
export const stopLive = post<(room: Room) => void>('store/live/stopLive')
export const startRecord = post<(room: Room & { schedule_id?: Id }) => void>('store/live/startRecord')
export const stopRecord = post<(room: Room) => void>('store/live/stopRecord')
export const updateRoomNotice = post<(notice: Room & { notice_str: string }) => void>('store/live/updateRoomNotice')

export interface LiveLogEntry {
  uid: Id
  room_id: Id
  /** `send_time` in ms. */
  info: { send_time: number; title: string; value?: unknown }
}

/** A refused entry is no reason to open the login: every reply will do. */
export const upLoadLiveLog = post<(entry: LiveLogEntry) => void>('store/live/uploadLog', { noVerify: true })

// Recordings

/**
 * A break that can be opened live, or that was: a round of a chicken box, the final draw of a whole box, or a card-key
 * break or lucky box.
 */
export interface LiveSchedule {
  product_id: Id
  mer_id?: Id
  product: { product_type?: Id; image: string; store_name: string }
  /** 1: the final draw. */
  is_chicken_group?: number
  group_schedule_id?: Id
  schedule_number?: number
  chickenFleetGroup?: { group_number: number; fleet_group_id?: Id }
  group_number?: number
  fleet_group_id?: Id
  sold_out_time?: string
  join_time?: string
  upload_time?: string
  /** 1: the recording may be shown. */
  display_status?: Switch
  record_url?: string
  /** See `ROUND_STATUS`: a drawn one's result is entered. */
  schedule_status?: number
  /** See `GROUP_STATUS`: the result of an opened one is entered. */
  group_status?: number
  /** See `BREAK_STATUS`. */
  open_card_status?: number
  /** 3: the report was changed as often as allowed. */
  is_update_report?: number
}

export const playBack = get<(query: Record<string, string>) => { list: LiveSchedule[] }>('store/product/livePlayBack')
/** Takes the query as a text: "?product_id=3&page=1&limit=20", with `fleet_group_id` for a single box. */
export const livePlayBack = (query: string) => playBack(Object.fromEntries(new URLSearchParams(query)))
