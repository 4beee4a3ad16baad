/*
 * Enters a room's video and holds the stream to be shown: the broadcaster's own camera, or what a
 * viewer receives from him. enter sets a deadline, and any result of the entry clears it. Success
 * makes a viewer watch the owner's uid; failure enters again until the tries are used up, then
 * asks the user. What happens to the room itself is left to the events.
 */
import { onScopeDispose, ref, shallowRef } from 'vue'
import type { LiveRoom } from '@/api/live'
import { SOCKET_URL } from '@/config/app'
import { modal } from '@/platform/dialogs'
import { createLiveVideo } from '@/platform/liveVideo'
import { token } from '@/store/app'
import type { Entry } from './entry'
import type { RoomLog } from './roomLog'

/** Each reconnect waits so much longer: on a slow network nobody would ever get in. */
const LONGEST_ENTRY = 1500
const RE_ENTRIES = 5

interface Events {
  entered: () => void
  /** The broadcaster has left for good. */
  ended: () => void
  moved: () => void
  reconnect: (how: { byItself: boolean }) => void
  leave: () => void
}

/** The picture and sound of a room: the broadcaster's own camera, or what he sends. */
export function useRoomVideo(entry: Entry, log: RoomLog, events: Events) {
  const stream = shallowRef<MediaStream>()
  const isFrontCamera = ref(entry.isFrontCamera)
  let room: LiveRoom | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let reEntries = RE_ENTRIES

  const show = (theirs?: MediaStream) => {
    stream.value = theirs
  }
  const video = createLiveVideo({
    entered(result) {
      clearTimeout(timer)
      if (result > 0) {
        log(`进房成功，耗时: ${result}ms`)
        if (!entry.isOwner) video.watch(String(room!.uid), show)
        events.entered()
      } else if (reEntries > 0) {
        reEntries--
        log('进房失败，重新进入', `当前尝试次数${reEntries}`)
        enter(room!)
      } else void ask()
    },
    left(user) {
      if (!entry.isOwner && user === String(room?.uid)) events.ended()
    },
    moved: events.moved,
  })

  function enter(given: LiveRoom) {
    room = given
    clearTimeout(timer)
    // With no retries behind it an entry has 1500 ms, with two it has 4500. Once the time is up,
    // the room reconnects by itself as long as mayRetry holds, and then the user decides.
    timer = setTimeout(
      () => {
        log('请求进入房间超时-准备重连')
        if (entry.mayRetry) events.reconnect({ byItself: true })
        else void ask()
      },
      LONGEST_ENTRY * (entry.retries + 1),
    )
    video.enter({ server: SOCKET_URL, room: String(given.room_id_str), token: token.value ?? '' })
  }

  async function ask() {
    const content = '创建直播房间失败，是否使用重连尝试解决问题'
    const again = await modal({ title: '提示', content, confirmText: '重连', cancelText: '退出房间' })
    if (again) events.reconnect({ byItself: false })
    else events.leave()
  }

  async function startCamera(front: boolean) {
    // Both values change only when the camera has started. After a failed switch isFrontCamera
    // still names the former side, so the next tap tries the same switch again.
    stream.value = await video.startCamera(front)
    isFrontCamera.value = front
  }

  function close(how?: { returns: boolean }) {
    clearTimeout(timer)
    video.close(how)
    stream.value = undefined
  }
  onScopeDispose(() => close())

  return {
    stream,
    isFrontCamera,
    enter,
    startMicrophone: video.startMicrophone,
    startCamera: () => startCamera(entry.isFrontCamera),
    switchCamera: () => startCamera(!isFrontCamera.value),
    close,
  }
}
