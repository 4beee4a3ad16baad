import { get, type Id, type Paging, post, type Switch } from './endpoint.ts'

type Plain = Record<string, unknown>

export interface LiveRoom {
  room_id: Id
  room_id_str: string
  /** The broadcaster. */
  uid: number
  /** 1 live, 2 ended. */
  is_live: 1 | 2
  /** 1: play `play_url`. */
  cdn_status: Switch
  play_url: string
  trtc_user_sig: string
  im_user_sig: string
  product_name: string
  product_image: string
  room_notice: string
  system_notice: string
  /** Newest first. */
  msg_list: { user_name: string; msg: string; level_image: string; level_bubble: string }[]
  start_live_time: string
  end_live_time: string
}

export interface RoomBreak {
  group_number: number
  schedule_number: number
  pit_count: number
  pit_buy_count: number
  award_product_image: string
  product_name?: string
  product_image?: string
}

export const getLiveDataList =
  get<(query: Paging & { type: Id; keywords?: string }) => { list: Plain[] }>('store/live/lst')
/** `status`: 1 the broadcaster opens the room, 2 a viewer joins it. */
export const createOrJoinRoom =
  post<(room: { product_id: Id; status: 1 | 2 }) => LiveRoom>('store/live/createOrJoinRoom')
export const roomDetailInfo = get<(id: Id) => RoomBreak>('store/live/roomDetail?product_id=:id')
export const recordRoomDetail = get<(id: Id) => RoomBreak>('store/live/recordRoomDetail?product_id=:id')
/** `record_time` -1: the recording has ended. */
export const startLive =
  post<
    (room: { room_id: Id; is_reconnection?: 0 | 1 }) => { status: number; need_record: Switch; record_time: number }
  >('store/live/startLive')
/** Every 5 s; any status but 1 means that the recording fails. */
export const liveHeartbeat = post<(room: { room_id: Id }) => { status: number }>('store/live/liveHeartbeat')
export const stopLive = post<(room: { room_id: Id }) => void>('store/live/stopLive')
export const startRecord = post<(room: { room_id: Id; schedule_id: Id }) => void>('store/live/startRecord')
export const stopRecord = post<(room: { room_id: Id }) => void>('store/live/stopRecord')
export const updateRoomNotice =
  post<(notice: { room_id: Id; notice_str: string }) => void>('store/live/updateRoomNotice')
export const saveLiveMessage =
  post<(message: { room_id: Id; user_name: string; msg: string; level_image: string; level_bubble: string }) => void>(
    'store/live/saveLiveMessage',
  )
export const reportLive = post<(room: { room_id: Id }) => void>('store/live/reportLive')
export const playBack = get<(query: Record<string, string>) => { list: Plain[] }>('store/product/livePlayBack')
/** Takes the query as a text that begins with "?". */
export const livePlayBack = (query: string) => playBack(Object.fromEntries(new URLSearchParams(query)))
export const upLoadLiveLog =
  post<(entry: { uid: Id; room_id: Id; info: { send_time: number; title: string; value: unknown } }) => void>(
    'store/live/uploadLog',
  )
