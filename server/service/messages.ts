/*
 * Keeps the notifications of a world and tells users which are new to them. One list holds
 * messages for everybody and for single users; other modules add to its front through the exported
 * function. Reading isn't tracked by message: there is one time for each user and kind, and
 * whatever is later than it counts as unread. The home call relies on the list being newest first
 * within a kind, as it takes the first entry for the latest.
 */
import { messageHome, messageList, messageRead } from '../../src/api/service.ts'
import { moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { PHONES, type User, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

const KINDS = ['system', 'active', 'logistics'] as const
type Kind = (typeof KINDS)[number]

interface Message {
  message_id: number
  /** 0: for everybody. */
  uid: number
  kind: Kind
  title: string
  content: string
  time: number
  cover: string
  /** A page of the app, or a web address. */
  url: string
}

const MINUTE = 60_000
type Write = (minutes: number, kind: Kind, title: string, content: string) => Message
function parcels(world: World, write: Write): Message[] {
  // The fallback must not be 0, or the parcel messages would go to everybody; -1 matches nobody.
  const uid = userOfPhone(world, PHONES.buyer)?.uid ?? -1
  return [
    write(2600, 'logistics', '包裹已签收', '您的 3 张卡片已由本人签收，请在七天内确认收货。'),
    write(5400, 'logistics', '包裹已发出', '您的 3 张卡片已从极昼卡社寄出，预计两天内送达。'),
  ].map((message) => ({ ...message, uid }))
}
const messages = slice('messages', (world): Message[] => {
  const old = (minutes: number, kind: Kind, title: string, content: string, url = '', cover = '') => ({
    message_id: world.id('message'),
    uid: 0,
    kind,
    title,
    content,
    time: world.now() - minutes * MINUTE,
    cover,
    url,
  })
  // Within each kind the newest stands first; keep that when adding entries.
  return [
    old(
      95,
      'active',
      '冬季明星赛专场开拆',
      '今晚八点，三十队齐开，前 50 名下单立减。',
      '/pages/home/home',
      '/img/banner/冬季明星赛-三十队齐开.svg',
    ),
    old(1500, 'system', '理性消费提醒', '拆卡结果随机，请按自己的承受能力参与。', '/pages/news_details/index?id=1587'),
    ...parcels(world, old),
    old(4300, 'system', '欢迎来到 Lumivex', '第一次拆卡？花两分钟看看常见问题。', '/pages/news_list/customQA'),
    ...Array.from({ length: 24 }, (_, week) =>
      old(10_000 * (week + 1), 'system', '每周维护通知', '周三凌晨 3:00 至 4:00 系统维护，期间暂停下单与开播。'),
    ),
  ]
})

/** When a user last read each kind. */
const readMarks = slice('readMarks', (): Record<number, Partial<Record<Kind, number>>> => ({}))

export function notify(world: World, uid: number, kind: Kind, title: string, content: string, url = '', cover = '') {
  // Put in front because the list isn't sorted when it is read.
  messages(world).unshift({ message_id: world.id('message'), uid, kind, title, content, time: world.now(), cover, url })
}

/**
 * A guest gets the messages for everybody only. A missing or empty kind lets all through, an
 * unknown one none.
 */
const of = (world: World, user: User | undefined, kind?: unknown) =>
  messages(world).filter(({ uid, kind: own }) => (!uid || uid === user?.uid) && (!kind || own === kind))
/**
 * 0 for a kind never read, so all its messages are unread: a new user starts with 26 in 'system',
 * the reminder, the welcome and 24 maintenance notices.
 */
const readTime = (world: World, user: User | undefined, kind: Kind) => (user && readMarks(world)[user.uid]?.[kind]) || 0

/** Guests can't mark anything as read: nothing counts as unread for them. */
answer(messageHome, { guest: true }, ({ world, user }) => {
  const group = (kind: Kind) => {
    const list = of(world, user, kind)
    const unread_num = user ? list.filter(({ time }) => time > readTime(world, user, kind)).length : 0
    const [newest] = list
    // A kind without messages has no `message` key at all, as with 'logistics' for a user who has
    // no parcels.
    if (!newest) return { unread_num }
    const time = moment(newest.time)
    return { unread_num, message: { content: newest.content, send_time: time, create_time: time } }
  }
  return { system: group('system'), active: group('active'), logistics: group('logistics') }
})

/** Without a type the notification page gets all kinds. */
answer(messageList, { guest: true }, ({ world, user }, { type, ...query }) => {
  const rows = of(world, user, type)
  // `read_time` is that of the whole kind, the same for all its messages.
  const list = paged(rows, query, 20).map(({ message_id, kind, title, content, time, cover, url }) => ({
    message_id,
    title,
    content,
    send_time: moment(time),
    create_time: moment(time),
    read_time: moment(readTime(world, user, kind)),
    message_cover: cover,
    message_url: url,
    message_url_type: url.startsWith('http') ? 'url' : 'intent',
    message_type: kind,
  }))
  // The count covers all matching rows, not just this page.
  return { list, count: rows.length }
})

answer(messageRead, ({ world, user }, { type }) => {
  const kind = KINDS.find((one) => one === type)
  // The old marks are spread first, so reading one kind keeps the times of the others. An unknown
  // type changes nothing and raises no error.
  if (kind) readMarks(world)[user.uid] = { ...readMarks(world)[user.uid], [kind]: world.now() }
})
