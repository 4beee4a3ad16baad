import { onScopeDispose, ref, shallowRef } from 'vue'
import { type LiveRoom, saveLiveMessage } from '@/api/live'
import { SOCKET_URL } from '@/config/app'
import { toast } from '@/platform/dialogs'
import { type GroupChat, joinGroupChat, type Member } from '@/platform/groupChat'
import { token } from '@/store/app'
import { inLines } from '@/utils/text'
import { pause } from '@/utils/time'
import { badgeAddress, bubbleColour } from '../wording'
import type { Entry } from './entry'
import type { RoomLog } from './roomLog'
import { loadSensitiveWords } from './sensitiveWords'

export interface ChatRow {
  id: number
  name: string
  text: string
  kind?: 'system' | 'room'
  badge?: string
  colour?: string
  isMine?: boolean
}

/** The oldest rows go, or a long live would fill a cheap phone. */
const MOST_ROWS = 100
const NOTICE_LINES = 5
const COOL_DOWN = 5000
const MOMENT = 150
const COUNT_PAUSE = 1000

interface Events {
  ended: () => void
  /** Somebody to be greeted. */
  came: (nickname: string) => void
}

/** The chat of a room. Only the broadcaster's signals count: he tells how many watch, and when it is over. */
export function useRoomChat(entry: Entry, log: RoomLog, events: Events) {
  const rows = shallowRef<ChatRow[]>([])
  const watchCount = ref('0')
  const text = ref('')
  let chat: GroupChat | undefined
  let room: LiveRoom | undefined
  let isForbidden = (_: string) => false
  let mayTalkAt = 0
  let lastId = 0

  /** What comes in one moment is drawn together: in a rush a cheap phone has no time for each alone. */
  let waiting: ChatRow[] = []
  let moment: ReturnType<typeof setTimeout> | undefined
  function add(row: Omit<ChatRow, 'id'>) {
    waiting = [...waiting.slice(1 - MOST_ROWS), { ...row, id: ++lastId }]
    moment ??= setTimeout(() => {
      moment = undefined
      rows.value = [...rows.value, ...waiting].slice(-MOST_ROWS)
      waiting = []
    }, MOMENT)
  }

  const addMessage = (name: string, message: string, badge: string, colour: string, isMine = false) =>
    add({
      name: inLines(name, 1),
      text: inLines(message, 1),
      badge: badgeAddress(badge),
      colour: bubbleColour(colour),
      isMine,
    })
  const addMember = ({ nickname, badge, colour }: Member, message: string) =>
    addMessage(nickname, message, badge, colour)

  function showHistory({ system_notice, room_notice, msg_list = [] }: LiveRoom) {
    if (system_notice) add({ name: '系统公告', text: system_notice, kind: 'system' })
    if (room_notice) add({ name: '房间公告', text: inLines(room_notice, NOTICE_LINES), kind: 'room' })
    for (const { user_name, msg, level_image, level_bubble } of [...msg_list].reverse()) {
      addMessage(user_name, msg, level_image, level_bubble)
    }
  }

  /**
   * Told again whenever somebody comes, also where the number stays: he doesn't know it yet. Each number goes to every viewer,
   * so there is one a second at most; in a rush the ones between are left out.
   */
  let count = 0
  let [isTold, isTelling] = [true, false]
  async function tellCount(now: number) {
    count = now
    isTold = false
    if (isTelling) return
    isTelling = true
    while (!isTold) {
      isTold = true
      const next = String(count)
      const isSent = await chat?.sendSignal('group_member_count', next).catch(() => undefined)
      if (isSent) watchCount.value = next
      await pause(COUNT_PAUSE)
    }
    isTelling = false
  }

  function join(given: LiveRoom) {
    room = given
    const owner = String(given.uid)
    const place = { server: SOCKET_URL, group: String(given.room_id_str), token: token.value ?? '' }
    chat = joinGroupChat(place, {
      text: addMember,
      signal(from, name, value) {
        if (entry.isOwner || from.user !== owner) return
        if (name === 'group_member_count') watchCount.value = value
        if (name === 'end_live') events.ended()
      },
      members({ came, count: now }) {
        if (came && came.user !== owner) events.came(came.nickname)
        if (entry.isOwner) void tellCount(now)
        else if (!Number(watchCount.value)) watchCount.value = String(now) // until the broadcaster tells it
      },
    })
  }

  async function send({ isChecked = true } = {}) {
    const message = text.value
    if (Date.now() < mayTalkAt) return void toast('发言过快')
    if (!message.trim()) return void toast('请输入内容')
    if (isChecked && isForbidden(message)) return void toast('内容包含敏感词')
    mayTalkAt = Number.POSITIVE_INFINITY
    try {
      if (!chat) throw new Error('Not in the group')
      const me = await chat.sendText(message)
      mayTalkAt = Date.now() + COOL_DOWN
      if (text.value === message) text.value = ''
      const { nickname: user_name, badge: level_image, colour: level_bubble } = me
      addMessage(user_name, message, level_image, level_bubble, true)
      saveLiveMessage({ room_id: room!.room_id, user_name, msg: message, level_image, level_bubble }).catch(
        console.warn,
      )
    } catch (error) {
      mayTalkAt = 0
      log('sendMessage error:', String(error))
      void toast('发送失败，请重试')
    }
  }

  /** Viewers of a stream don't see the broadcaster leave, so he tells them. */
  function close({ tellsEnd = false } = {}) {
    if (tellsEnd) chat?.sendSignal('end_live').catch(() => {})
    chat?.leave()
    chat = undefined
  }
  onScopeDispose(() => {
    clearTimeout(moment)
    close()
  })

  return {
    rows,
    watchCount,
    text,
    send,
    /** A card key goes out as it is: its words are the operator's own. */
    sendKey(key: string) {
      text.value = key
      void send({ isChecked: false })
    },
    isForbidden: (message: string) => isForbidden(message),
    loadWords: async () => {
      isForbidden = await loadSensitiveWords()
    },
    showHistory,
    join,
    close,
  }
}
export type RoomChat = ReturnType<typeof useRoomChat>
