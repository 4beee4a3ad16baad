import { get, type Id, type Paging, post, type Switch } from './endpoint.ts'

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

export interface LiveRoom {
  room_id: Id
  /** Names the chat group and the video room. */
  room_id_str: Id
  /** The broadcaster. */
  uid: number
  /** 1 live, 2 ended, any other: not started yet. */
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

export interface LiveMessage {
  user_name: string
  msg: string
  level_image: string
  /** A colour, "#RRGGBB". */
  level_bubble: string
}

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
  /** The result of a round: 2 to be entered, 3 entered. */
  schedule_status?: number
  /** The result of a final draw: 6 to be entered, 5 entered. */
  group_status?: number
  /** The result of a card-key break or lucky box: 2 to be entered, 3 published. */
  open_card_status?: number
  /** 3: the report was changed as often as allowed. */
  is_update_report?: number
}

export interface LiveLogEntry {
  uid: Id
  room_id: Id
  /** `send_time` in ms. */
  info: { send_time: number; title: string; value?: unknown }
}

type Room = { room_id: Id }

/** `type`: 0 all, 1 live now, 2 recorded, 3 the user's. */
export const getLiveDataList =
  get<(query: Paging & { type: Id; keywords: string }) => { list: LiveItem[] }>('store/live/lst')
/** `status`: 1 the broadcaster opens the room, 2 a viewer joins it. */
export const createOrJoinRoom =
  post<(room: { product_id: Id; status: 1 | 2 }) => LiveRoom>('store/live/createOrJoinRoom')
export const roomDetailInfo = get<(id: Id) => RoomBreak>('store/live/roomDetail?product_id=:id')
export const recordRoomDetail = get<(id: Id) => RoomBreak>('store/live/recordRoomDetail?product_id=:id')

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

export const saveLiveMessage = post<(message: Room & LiveMessage) => void>('store/live/saveLiveMessage')
export const reportLive = post<(room: Room) => void>('store/live/reportLive')
/** A refused entry is no reason to open the login: every reply will do. */
export const upLoadLiveLog = post<(entry: LiveLogEntry) => void>('store/live/uploadLog', { noVerify: true })

// Recordings

export const playBack = get<(query: Record<string, string>) => { list: LiveSchedule[] }>('store/product/livePlayBack')
/** Takes the query as a text: "?product_id=3&page=1&limit=20", with `fleet_group_id` for a single box. */
export const livePlayBack = (query: string) => playBack(Object.fromEntries(new URLSearchParams(query)))
