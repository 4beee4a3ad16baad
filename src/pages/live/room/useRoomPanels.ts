/*
 * Decides which panel lies over a live room and what follows from a choice made in it. One value
 * holds the open panel, so showing one replaces another. The controls are picked once, from
 * whether the user is the broadcaster and, if not, whether the entry is a card-key one. Playbacks
 * and sales go through leaveTo, which closes the room before the next page opens; for a
 * broadcaster that means giving up the live.
 */
import { computed, ref } from 'vue'
import { type LiveSchedule, updateRoomNotice } from '@/api/live'
import { modal, toast } from '@/platform/dialogs'
import { back } from '@/platform/pages'
import { breakPage } from '@/services/breakPages'
import type { ProductLink } from '@/services/openers'
import { isOn } from '@/utils/values'
import type { GroupChoice } from '../panels/group'
import { report, usePanels } from '../panels/panels'
import type { Control } from './RoomControls.vue'
import type { LiveRoomState } from './useLiveRoom'

/** What can be opened over a room, and where that leads. */
export function useRoomPanels({ entry, room, chat, video, broadcast, isWaiting, leaveTo, close, log }: LiveRoomState) {
  const { open, panel } = usePanels<'notice' | 'schedules' | 'publicity' | 'keys' | 'sales' | 'share'>()
  const group = ref<GroupChoice>()
  const notice = ref('')
  const show = (panel: typeof open.value) => () => {
    open.value = panel
  }

  function chooseRound() {
    if (isWaiting.value) return
    const { isRecording, scheduleId } = broadcast
    // A running recording keeps the list shut if it belongs to a round or the entry is a card-key
    // one. With scheduleId 0 and no card key the list opens even while recording.
    if (isRecording.value && (entry.isCardKey || scheduleId.value > 0)) return void toast('请先结束录制')
    open.value = 'schedules'
  }

  const controls: Control[] = entry.isOwner
    ? [
        { icon: 'flip', name: '翻转', run: () => video.switchCamera().catch(() => toast('切换摄像头失败')) },
        { icon: 'notice', name: '公告', run: show('notice') },
        { icon: 'box', name: '开播', run: chooseRound },
      ]
    : entry.isCardKey
      ? [
          { icon: 'key', name: '卡密', run: show('keys') },
          { icon: 'cards', name: '在售', run: show('sales') },
        ]
      : [
          { icon: 'key', name: '公示', run: show('publicity') },
          { icon: 'film', name: '回放', run: show('schedules') },
        ]

  async function share() {
    const content = '你当前正在直播中，分享到微信可能会导致直播短暂黑屏或掉线建议使用其他手机分享'
    // Only a broadcaster's begin sets isLive, so viewers get the panel without this question.
    if (broadcast.isLive.value && !(await modal({ title: '提示', content, confirmText: '继续分享' }))) return
    open.value = 'share'
  }

  /** The break while it is opened for the record, else the merchant. */
  const shared = computed(() => {
    const { isLive, isRecording } = broadcast
    // A broadcaster shares with is_mer_info 0 before the live and while recording, and with 1 when
    // he is live without a recording. For a viewer it is 1 in both cases.
    const isBreak = entry.isOwner && (isRecording.value || !isLive.value)
    const state = isLive.value || !entry.isOwner ? '正在直播' : '即将直播'
    return {
      ...room.value,
      is_mer_info: isBreak ? 0 : 1,
      share_content: `${state}${isBreak ? '拆卡' : ''}，点击前往查看`,
    }
  })

  async function saveNotice(text: string) {
    if (chat.isForbidden(text)) {
      log('saveNotice匹配到敏感词了：', text)
      return void toast('内容包含敏感词')
    }
    // The panel goes before the server has answered. notice changes only after a success, so a
    // failed save leaves the former text standing.
    open.value = ''
    try {
      await updateRoomNotice({ room_id: room.value!.room_id, notice_str: text })
      notice.value = text
      void toast('房间公告保存成功')
    } catch {
      void toast('房间公告保存失败，请稍后重试')
    }
  }

  function record(row: LiveSchedule) {
    open.value = ''
    broadcast.recordRound(row)
  }

  function play({ display_status, record_url, group_number, schedule_number }: LiveSchedule) {
    // Checked before leaveTo, which would close the room for a video that can't be played.
    if (!isOn(display_status)) return void toast('视频录像已下架')
    const run = { group_number, schedule_number, from: 2 }
    void leaveTo('pages/live/room/live_playback', { productId: entry.productId, video_url: record_url, ...run })
  }

  function openSale({ product_id, product_type }: ProductLink) {
    const query = { from: 1, product_id, live_product_id: entry.productId }
    void leaveTo(breakPage(product_type), query)
  }

  function openBox() {
    if (!entry.isFromBox) return void leaveTo('pages/kun/eatkun', { product_id: entry.productId, from: 1 })
    // Going back bypasses leaveTo, so the room is closed here. Otherwise the page's unload would
    // close it with notify false, and a broadcaster's live would stay on air.
    close({ notify: true })
    void back()
  }

  return {
    entry,
    sendKey: chat.sendKey,
    panel,
    group,
    notice,
    controls,
    share,
    shared,
    saveNotice,
    report: () => room.value && report({ room_id: room.value.room_id }),
    record,
    play,
    openSale,
    openBox,
  }
}
export type RoomPanels = ReturnType<typeof useRoomPanels>
