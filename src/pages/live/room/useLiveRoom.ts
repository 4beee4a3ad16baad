import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { ROOM_STATUS } from '@/api/codes'
import { createOrJoinRoom, type LiveRoom, type RoomBreak, roomDetailInfo, stopLive } from '@/api/live'
import type { Query } from '@/platform/address'
import { modal, toast } from '@/platform/dialogs'
import {
  back,
  onSystemBack,
  onUnload,
  type PageName,
  pageStack,
  redirectPage,
  topPage,
  usePage,
} from '@/platform/pages'
import { keepAwake } from '@/platform/wakeLock'
import { checkLogin, toLogin } from '@/services/session'
import { uid } from '@/store/app'
import { failureText, isOn, sameId } from '@/utils/values'
import { readEntry } from './entry'
import { openDevices } from './openDevices'
import { roomLog } from './roomLog'
import { useBroadcast } from './useBroadcast'
import { useJoinBanner } from './useJoinBanner'
import { useRoomChat } from './useRoomChat'
import { useRoomVideo } from './useRoomVideo'

/** "20:15:00" in Beijing, as the server writes it. */
const timeOfDay = () => new Date().toLocaleTimeString('en-GB', { timeZone: 'Asia/Shanghai' })

/** The life of a live room, from its opening until everybody has left it, for the broadcaster and for those who watch. */
export function useLiveRoom() {
  const page = usePage()
  const entry = readEntry(page.query)
  const room = shallowRef<LiveRoom>()
  const details = shallowRef<RoomBreak>()
  /** Why the room can't be opened. */
  const problem = ref('')
  /** The broadcaster's camera runs, and he hasn't begun yet. */
  const isWaiting = ref(false)
  const opened = timeOfDay()
  /** He comes back to a live that is on air, and may be recorded already. */
  let isResumed = entry.hasBegun
  let isClosed = false

  const isStream = computed(() => isOn(room.value?.cdn_status))
  const log = roomLog(() => String(room.value?.room_id_str ?? ''))
  const banner = useJoinBanner()
  const chat = useRoomChat(entry, log, { ended: endLive, came: banner.greet })
  const video = useRoomVideo(entry, log, {
    entered: () => void (entry.isOwner && broadcast.begin(isResumed)),
    ended: endLive,
    moved: watchElsewhere,
    reconnect,
    leave,
  })
  const broadcast = useBroadcast(entry, {
    id: () => room.value!.room_id,
    log,
    leave,
    reconnect: () => reconnect(),
    recordingBegan: loadDetails,
  })
  let sleep = () => {}

  /** Again with each recording: it tells which round is being opened. */
  function loadDetails() {
    roomDetailInfo(entry.productId).then(({ data }) => {
      details.value = data
    }, console.warn)
  }

  async function open() {
    problem.value = ''
    log('live_room-onLoad', page.query)
    void chat.loadWords()
    loadDetails()
    const reply = await createOrJoinRoom({ product_id: entry.productId, status: entry.isOwner ? 1 : 2 }).catch(
      (error) => {
        log('createOrJoinRoom error', error)
        problem.value = failureText(error, '开启直播失败，请稍后重试')
      },
    )
    if (!reply || isClosed) return
    const { trtc_user_sig: _, im_user_sig: __, ...known } = reply.data
    log('createOrJoinRoom res', known)
    room.value = reply.data
    chat.showHistory(reply.data)
    if (Number(reply.data.is_live) === ROOM_STATUS.ended) return endLive()
    isResumed ||= isOn(reply.data.is_live) && sameId(reply.data.uid, uid.value)
    await setUp(reply.data)
  }

  async function setUp(given: LiveRoom) {
    sleep = keepAwake()
    if (entry.isOwner) {
      const isReady = await openDevices(video, log)
      if (isClosed) return
      if (!isReady) return leave()
      isWaiting.value = true
    } else if (!isStream.value) video.enter(given)
    chat.join(given)
    if (entry.isOwner && (entry.isRetry || isResumed)) begin()
  }

  function begin() {
    isWaiting.value = false
    video.enter(room.value!)
  }

  /**
   * Whatever leads out of the room leads through here. With `notify` a broadcaster's live is over; without, his viewers stay
   * and wait for him, until the server gives him up.
   */
  function close({ notify }: { notify: boolean }) {
    if (isClosed) return
    isClosed = true
    sleep()
    const ends = notify && entry.isOwner
    if (ends && room.value) stop(room.value).catch((error) => log('stopLive error:', error))
    chat.close({ tellsEnd: ends && isStream.value && !isWaiting.value })
    video.close({ returns: entry.isOwner && !notify })
    broadcast.close()
  }

  /** Who hasn't begun here may have begun on another phone, or opened the live anew on this one: then it goes on. */
  async function stop({ room_id }: LiveRoom) {
    if (isWaiting.value) {
      const now = await createOrJoinRoom.answer({ product_id: entry.productId, status: 2 })
      const isBack = pageStack().some((other) => other !== page && other.query.productId === page.query.productId)
      if (!now || isOn(now.data?.is_live) || isBack) return
    }
    await stopLive({ room_id })
    log('stopLive')
  }

  /** The page can go without a word: the login has ended, or a link has taken its place. */
  onUnload(() => {
    log('live_room-onUnload')
    close({ notify: false })
  })

  /** After a failure the live itself may well be on air, here or on another phone: it must not end by that. */
  function leave({ notify = false } = {}) {
    close({ notify })
    if (topPage.value === page) void back() // its last question may be answered after a reconnect
  }

  function leaveTo(route: PageName, query: Query) {
    close({ notify: true })
    return redirectPage(route, query)
  }

  function endLive() {
    if (isClosed) return
    log('endLive')
    const { start_live_time, end_live_time, product_name, product_image } = room.value ?? {}
    void leaveTo('pages/live/room/live_end', {
      time: `${start_live_time || opened}-${end_live_time || timeOfDay()}`,
      machineName: product_name,
      machineIcon: product_image,
      mer_id: entry.isOwner ? 0 : entry.merId,
    })
  }

  /** Takes the same place again, with everything made anew; the recording goes on meanwhile. */
  function reconnect({ byItself = false, onlyWatches = false } = {}) {
    if (isClosed) return // a second question was still open
    log('执行重连操作')
    const hasBegun = isResumed || broadcast.isLive.value
    close({ notify: false })
    const now = { scheduleId: broadcast.scheduleId.value, hasBegun, isFrontCamera: video.isFrontCamera.value, byItself }
    void redirectPage('pages/live/room/live_room', { ...entry.again(now), ...(onlyWatches && { roomType: 1 }) })
  }

  /** Nobody should film on for nobody: the broadcaster has taken another phone, or a colleague was sooner. */
  function watchElsewhere() {
    if (isClosed) return
    log('onExitRoom退出房间-退出原由被服务器踢出当前房间')
    reconnect({ onlyWatches: true })
    if (entry.isOwner) void toast('本场直播正在其他手机上进行')
  }

  async function askReconnect() {
    if (isWaiting.value) return
    const content = '直播出现问题？可尝试使用重连功能解决'
    if (await modal({ title: '提示', content, confirmText: '重连' })) reconnect()
  }

  async function goBack() {
    if (!entry.isOwner || isWaiting.value || problem.value) return leave({ notify: true })
    if (broadcast.isRecording.value) {
      const content = '录像中无法关闭直播，请先结束录像'
      return void modal({ title: '提示', content, confirmText: '知道了', showCancel: false })
    }
    if (await modal({ title: '提示', content: '是否结束本场直播？', confirmText: '确认' })) endLive()
  }
  onSystemBack(() => {
    void goBack()
    return true
  })
  onScopeDispose(() => close({ notify: false }))

  if (checkLogin()) void open()
  else toLogin()

  return {
    entry,
    room,
    details,
    problem,
    open,
    isStream,
    isWaiting,
    log,
    banner,
    chat,
    video,
    broadcast,
    begin,
    goBack,
    close,
    leaveTo,
    askReconnect,
  }
}
export type LiveRoomState = ReturnType<typeof useLiveRoom>
