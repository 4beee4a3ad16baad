/*
 * Starts a live on the server, sends a heartbeat while it runs, and has the server record it, with
 * a clock for the screen. begin belongs after the room has been entered; it may start a recording
 * at once, and recordRound starts one later. Failed starts and bad heartbeats end in a question
 * that leaves the room or reconnects. close stops the timers and sets the flag that late replies
 * look at.
 */
import { onScopeDispose, ref } from 'vue'
import type { LiveSchedule } from '@/api/live'
import { liveHeartbeat, startLive, startRecord, stopRecord } from '@/api/live'
import { modal, whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { runLabel } from '@/utils/chicken'
import { changeTime } from '@/utils/time'
import { isOn } from '@/utils/values'
import type { Entry } from './entry'
import type { RoomLog } from './roomLog'

const HEARTBEAT = 5000
const READING = 1500

interface Room {
  id: () => number | string
  log: RoomLog
  /** After a failure that only a new beginning mends. */
  leave: () => void
  reconnect: () => void
  recordingBegan: () => void
}

/** What the broadcaster's side does besides the picture: it keeps the live alive and has it recorded on the server. */
export function useBroadcast(entry: Entry, { id, log, leave, reconnect, recordingBegan }: Room) {
  const isLive = ref(false)
  const isRecording = ref(false)
  const clock = ref('00:00:00')
  const scheduleId = ref(entry.scheduleId)
  const run = ref('')
  let heartbeat: ReturnType<typeof setInterval> | undefined
  let ticks: ReturnType<typeof setInterval> | undefined
  let isAsking = false
  let isOver = false

  async function askOnce(question: () => Promise<void>) {
    // Heartbeats go on every five seconds beneath an open dialog, and without this each bad one
    // would lay another question on top. After close nothing is asked at all.
    if (isAsking || isOver) return
    isAsking = true
    await question()
    isAsking = false
  }

  const giveUp = () =>
    askOnce(async () => {
      await modal({
        title: '提示',
        content: '网络不稳定，请退出房间重新开播',
        confirmText: '退出房间',
        showCancel: false,
      })
      leave()
    })

  async function beat() {
    const reply = await liveHeartbeat({ room_id: id() }).catch(() => undefined)
    // A request that fails is passed over, and the next beat tries again; only a reply whose
    // status is off leads to the question. An empty heartbeat means that close ran while the reply
    // was on its way.
    if (!reply || !heartbeat || isOn(reply.data?.status)) return
    void askOnce(async () => {
      log('直播录制似乎出现问题', reply.data)
      const content = '直播录制似乎出现问题了，是否使用重连尝试解决问题'
      if (await modal({ title: '提示', content, confirmText: '重连' })) reconnect()
    })
  }

  /** The first second shows the beginning itself. */
  function runClock(seconds: number) {
    clearInterval(ticks)
    isRecording.value = true
    // The beginning is set one second late. With 65 seconds the first tick computes 64, which
    // Math.max lifts to 65; a second later it is 65 again, then 66. Reading Date.now() each time
    // keeps the clock right when ticks come late.
    const began = Date.now() + 1000 - seconds * 1000
    const tick = () => {
      clock.value = changeTime(Math.max(seconds, Math.round((Date.now() - began) / 1000)))
    }
    ticks = setInterval(tick, 1000)
    tick()
    recordingBegan()
  }

  async function record() {
    try {
      await startRecord({ room_id: id(), ...(scheduleId.value && { schedule_id: scheduleId.value }) })
      log('startRecord')
      if (!isOver) runClock(0)
    } catch (error) {
      log('startRecord error:', error)
      if (isOver) return
      // A reconnect passes scheduleId on to the next room, so a round that couldn't be recorded is
      // dropped here.
      scheduleId.value = 0
      tellFailure(error)
      setTimeout(giveUp, READING) // sooner the question would lie beneath the reason
    }
  }

  /** The room has been entered. A live that goes on may have a recording that goes on too. */
  async function begin(isResumed: boolean) {
    // Not awaited: the recording and the live are requested side by side, and record handles its
    // own errors, so its failure doesn't keep startLive from going out.
    if (!isResumed && (scheduleId.value > 0 || entry.isCardKey)) void record()
    try {
      const { data } = await startLive({ room_id: id(), is_reconnection: isResumed ? 1 : 0 })
      log('startLive', data)
      if (isOver) return // left while the server was thinking
      isLive.value = true
      clearInterval(heartbeat)
      heartbeat = setInterval(beat, HEARTBEAT)
      if (!isResumed) return
      // From 0 upwards record_time tells how long a recording has been running, and the clock goes
      // on from there; below 0 it stays untouched.
      if (data.record_time >= 0) runClock(data.record_time)
      if (isOn(data.need_record)) void record()
    } catch (error) {
      log('startLive error:', error)
      void giveUp()
    }
  }

  /** A round that was chosen while the live was on. */
  function recordRound(row: LiveSchedule) {
    // A missing or unreadable id becomes 0, and record then leaves schedule_id out of its request.
    scheduleId.value = Number(row.group_schedule_id) || 0
    if (row.chickenFleetGroup) run.value = runLabel(row.chickenFleetGroup.group_number, row.schedule_number)
    void record()
  }

  async function stopRecording() {
    const content = '是否保存录像并上传？'
    const ends = await modal({ title: '提示', content, cancelText: '继续录制', confirmText: '结束并保存' })
    if (!ends) return
    try {
      await whileLoading(() => stopRecord({ room_id: id() }))
      log('stopRecord')
      isRecording.value = false
      scheduleId.value = 0
      clearInterval(ticks)
    } catch (error) {
      log('stopRecord error:', error)
      tellFailure(error)
    }
  }

  function close() {
    isOver = true
    clearInterval(heartbeat)
    clearInterval(ticks)
    heartbeat = undefined
    isLive.value = false
  }
  onScopeDispose(close)

  return { isLive, isRecording, clock, scheduleId, run, begin, recordRound, stopRecording, close }
}
export type Broadcast = ReturnType<typeof useBroadcast>
