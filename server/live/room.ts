/*
 * Answers the requests that carry a live from opening a room to its end, with its notice, kept
 * messages, reports and logs. A broadcaster first gets a room from `createOrJoinRoom`, puts it on
 * air with `startLive`, keeps it there by heartbeats and starts and stops recordings meanwhile.
 * The `Room` object holds the state all these steps share and change in place. What belongs to the
 * broadcaster alone goes through `ownRoom` or `openRoomOf`, the latter also refusing a room that
 * has ended.
 */
import { ROOM_STATUS } from '../../src/api/codes.ts'
import {
  createOrJoinRoom,
  liveHeartbeat,
  recordRoomDetail,
  reportLive,
  roomDetailInfo,
  saveLiveMessage,
  startLive,
  startRecord,
  stopLive,
  stopRecord,
  updateRoomNotice,
  upLoadLiveLog,
} from '../../src/api/live.ts'
import { STATUS } from '../breaks/records.ts'
import { stockOf } from '../breaks/stock.ts'
import { lastRecorded } from '../chicken/pages.ts'
import type { ChickenBox, Group, Round } from '../chicken/records.ts'
import { findRound, leftIn, onSale } from '../chicken/state.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { staffed } from '../core/merchants.ts'
import { users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { LIVE_FILM } from '../files/film.ts'
import { takeSaid } from './chat.ts'
import { endLive, isNew, keepAlive, resumeRecording, stopRecording } from './life.ts'
import { isChicken, isToBeOpened, merchantFields, productOf, roundsToOpen } from './products.ts'
import type { Room } from './records.ts'
import { openRoom, openRoomOf, ownRoom, roomFor, roomOf, roomsFor } from './state.ts'

/** What the live room asks for. */

const NOTICE = '平台倡导理性消费，拆卡结果以直播录像为准。请勿在直播间外交易。'
const KEPT_MESSAGES = 30

/**
 * A time of 0 stands for something that has not happened, such as the end of a new room, and must
 * not appear as a time of day.
 */
const clock = (time: number) => (time ? moment(time).slice(11) : '')

function roomRecord(world: World, room: Room) {
  const product = productOf(world, room.product_id)
  return {
    room_id: room.room_id,
    room_id_str: String(room.room_id),
    uid: room.uid,
    is_live: ROOM_STATUS[room.state],
    cdn_status: room.isStream ? 1 : 0,
    play_url: room.isStream ? LIVE_FILM : '',
    product_name: product.name,
    product_image: product.image,
    ...merchantFields(world, product),
    room_notice: room.notice,
    system_notice: NOTICE,
    msg_list: room.messages,
    start_live_time: isNew(world, room) ? '' : clock(room.began),
    end_live_time: room.state === 'ended' ? clock(room.ended) : '',
  }
}

/**
 * Only the shop's own people open its breaks, one of them at a time. A live that still runs is taken up again, and one that
 * a lost network has ended: its viewers find it where it was.
 */
answer(createOrJoinRoom, ({ world, user }, { product_id, status }) => {
  const product = productOf(world, product_id)
  // Rooms are compared with `===`, so the id of the product that was found is used; the raw one
  // may be a string and match nothing.
  const last = roomFor(world, product.product_id)
  // Any other status only looks at the latest room and never opens one.
  if (Number(status) !== 1) {
    if (!last) throw refuse(400, '直播还没有开始')
    return roomRecord(world, last)
  }
  staffed(world, user, product.mer_id)
  // Asking twice gives the same room, whether it is ready or live, so a repeated request opens no
  // second one.
  if (last?.uid === user.uid && last.state !== 'ended') return roomRecord(world, last)
  // Only a colleague's room that is on air stands in the way. One that is merely ready does not: a
  // further room is opened beside it, and `startLive` ends the other.
  if (last?.state === 'live') {
    throw refuse(400, `${users(world)[last.uid]?.nickname ?? '其他主播'}正在直播，结束后才能开播`)
  }
  // His own room can only be an ended one by now, as the check above has returned all others.
  const cut = last?.uid === user.uid && last.cut ? last : undefined
  // Chicken boxes pass here whatever their state. A break must be due for opening, or await its
  // report while his own cut room is there to go on with.
  if (!isChicken(product) && !isToBeOpened(product) && !(cut && product.status === STATUS.awaitingReport)) {
    throw refuse(400, product.recording ? '直播已结束' : '组齐后才能开播')
  }
  // The stored room itself is changed, so its id, messages and start time survive. `cut` stays on
  // it for now: `startLive` clears it after trying to resume the recording.
  if (cut) return roomRecord(world, Object.assign(cut, { state: 'ready' }))
  const { mer_id } = product
  return roomRecord(world, openRoom(world, { product_id: product.product_id, mer_id, uid: user.uid }))
})

/**
 * For a chicken box the numbers are those of one round, chosen by `runOf`, or of the round on sale
 * if that finds none. A break has no rounds, so its group and schedule are 0.
 */
function opened(world: World, id: unknown, runOf: (box: ChickenBox) => { group: Group; round: Round } | undefined) {
  const product = productOf(world, id)
  const { name: product_name, image: product_image } = product
  if (!isChicken(product)) {
    const { total, left } = stockOf(world, product)
    // The break's own picture steps in only where there is no first good card.
    const [award_product_image = product.image] = product.goodCards
    return {
      product_name,
      product_image,
      award_product_image,
      pit_count: total,
      pit_buy_count: total - left,
      group_number: 0,
      schedule_number: 0,
    }
  }
  const { group, round } = runOf(product) ?? onSale(product)
  return {
    product_name,
    product_image,
    award_product_image: product.finals[0]!.image,
    group_number: group.number,
    schedule_number: round.number,
    pit_count: round.total,
    pit_buy_count: round.total - leftIn(round),
  }
}
/** The round that is being opened, before that the one whose turn it is. */
answer(roomDetailInfo, ({ world }, id) =>
  opened(world, id, (box) => {
    // While nothing is being recorded this is undefined, and the first round still to be opened is
    // the next choice.
    const schedule = roomFor(world, box.product_id)?.recording?.schedule
    return findRound(world, schedule) ?? roundsToOpen(box)[0]
  }),
)
answer(recordRoomDetail, ({ world }, id) => opened(world, id, lastRecorded))

/** `record_time` -1: what was recorded is complete, and the live goes on without. */
answer(startLive, ({ world, user }, { room_id, is_reconnection }) => {
  // An ended room is refused here, so after a cut `createOrJoinRoom` has to make it ready first.
  const room = openRoomOf(world, user, room_id)
  // A recording that still runs is kept; only without one is the earlier one resumed. This has to
  // come before `cut` is cleared below.
  if (Number(is_reconnection) === 1) room.recording ??= resumeRecording(world, room)
  // Set for a new room only, so that a reconnection keeps the original start.
  if (isNew(world, room)) room.began = world.now()
  Object.assign(room, { state: 'live', cut: undefined })
  // At most one room of a product stays on air: whoever starts last ends the others.
  for (const other of roomsFor(world, room.product_id)) if (other !== room) endLive(world, other)
  const product = productOf(world, room.product_id)
  if (!isChicken(product)) product.isLive = true
  keepAlive(world, room)
  const { recording } = room
  // Whole seconds, rounded down: a recording begun 90.5 seconds ago gives 90. As it is running
  // already, the phone need not start one.
  if (recording) return { status: 1, need_record: 0, record_time: Math.floor((world.now() - recording.began) / 1000) }
  // Asks a reconnecting phone to start recording where a break has none at all. For a chicken box
  // the answer is always 0, since a round must be named.
  const isMissing = !isChicken(product) && !product.recording
  return { status: 1, need_record: Number(is_reconnection) === 1 && isMissing ? 1 : 0, record_time: -1 }
})

answer(liveHeartbeat, ({ world, user }, { room_id }) => {
  // `ownRoom` lets an ended room through, so its broadcaster learns of the end from status 0
  // instead of an error.
  const room = ownRoom(world, user, room_id)
  if (room.state === 'live') keepAlive(world, room)
  return { status: room.state === 'live' ? 1 : 0 }
})

answer(startRecord, ({ world, user }, { room_id, schedule_id }) => {
  const room = openRoomOf(world, user, room_id)
  // A missing or unreadable id becomes 0, which means the whole break.
  const schedule = Number(schedule_id) || 0
  if (room.recording?.schedule === schedule) return // another phone of his was sooner
  const product = productOf(world, room.product_id)
  // Breaks get an empty list, so any schedule other than 0 is refused for them.
  const rounds = isChicken(product) ? roundsToOpen(product) : []
  // A page that was opened for an earlier round may ask for that one again: its recording is complete.
  if (schedule && !rounds.some(({ round }) => round.group_schedule_id === schedule))
    throw refuse(400, '该期不在可开播列表中')
  // Comes after the check, so a refused request leaves the running recording alone, and before the
  // next line, which overwrites it.
  stopRecording(world, room)
  room.recording = { schedule, began: world.now() }
})
answer(stopRecord, ({ world, user }, { room_id }) => stopRecording(world, ownRoom(world, user, room_id)))
answer(stopLive, ({ world, user }, { room_id }) => endLive(world, ownRoom(world, user, room_id)))

answer(updateRoomNotice, ({ world, user }, { room_id, notice_str }) => {
  ownRoom(world, user, room_id).notice = String(notice_str).slice(0, 100)
})

/** Only what has been said, once, under the sender's own name: whoever comes later reads it as the others did. */
answer(saveLiveMessage, ({ world, user }, { room_id, msg }) => {
  const room = roomOf(world, room_id)
  if (!takeSaid(user, room, msg)) throw refuse(400, '消息不存在')
  const { nickname: user_name, level_image, level_bubble } = user
  // The newest goes in front and the list is cut to `KEPT_MESSAGES`, so the oldest falls out.
  room.messages = [{ user_name, msg: String(msg), level_image, level_bubble }, ...room.messages].slice(0, KEPT_MESSAGES)
})

type Report = { uid: number; time: number } & ({ room_id: number } | { product_id: number })
const reports = slice('liveReports', (): Report[] => [])
answer(reportLive, ({ world, user }, { room_id, product_id }) => {
  // If both ids are given, the product counts. Either is looked up first, so a report about
  // something unknown is refused rather than stored.
  const what = product_id
    ? { product_id: productOf(world, product_id).product_id }
    : { room_id: roomOf(world, room_id).room_id }
  reports(world).push({ uid: user.uid, time: world.now(), ...what })
})

const logs = slice('liveLogs', (): string[] => [])
answer(upLoadLiveLog, { guest: true }, ({ world }, { uid, room_id, info }) => {
  logs(world).push(`${moment(info.send_time)} ${uid} ${room_id} ${info.title}`)
  // Keeps the latest 500 lines: with 501 the oldest one goes. Below 500 the number is negative,
  // which `splice` takes as 0, so nothing is removed.
  logs(world).splice(0, logs(world).length - 500)
})
