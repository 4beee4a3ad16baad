/*
 * Keeps customer service conversations in one log for the whole world and passes new messages on
 * over sockets. A message comes in through the room, is checked and perhaps given a card by
 * `hear`, then logged, confirmed to its sender and told to the others. Two further kinds of reader
 * use the same log: the history endpoint and the lists of conversations. What counts as unread
 * follows from comparing message ids with the last id each side has seen, so ids must rise in the
 * order of the log.
 */
import { MESSAGE_TYPE } from '../../src/api/codes.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { getOrderDetail, refundDetail } from '../../src/api/orders.ts'
import { type ServiceMessage, serviceList, serviceLog, serviceUserList } from '../../src/api/service.ts'
import { moment } from '../core/clock.ts'
import { answer, callEndpoint, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { merchants, merchantsRunBy, OFFICIAL_SHOP, STAFFED_SHOP } from '../core/merchants.ts'
import { type Member, type Message, rooms, toRoom } from '../core/sockets.ts'
import { PHONES, tokens, type User, userOfPhone, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/**
 * Customer service: one conversation for each user and merchant, in a room that both find by their numbers,
 * `/ws/service/1001-101`. What is said stays, and either side reads what it has missed in the log.
 */
interface Said {
  service_log_id: number
  uid: number
  mer_id: number
  send_type: 0 | 1
  msn_type: number
  msn: string
  /** The card's record, as it was when it was sent. */
  card?: Partial<ServiceMessage>
  /** The sender's own mark, by which a second sending is known. */
  key: string
  time: number
}

/**
 * Holds just the reading marks; the messages themselves are found in the log by the same two
 * numbers.
 */
interface Talk {
  uid: number
  mer_id: number
  /** The last message that each side has seen. */
  seen: Record<0 | 1, number>
}

const MINUTE = 60_000
/**
 * These serve both as `send_type` and as keys of `seen`.
 */
const [USER, STAFF] = [0, 1] as const

const log = slice('serviceLog', (world): Said[] => {
  const uid = userOfPhone(world, PHONES.buyer)?.uid ?? 0
  const old = (
    mer_id: number,
    minutes: number,
    send_type: 0 | 1,
    msn: string,
    msn_type: number = MESSAGE_TYPE.text,
  ): Said => {
    // Ids are handed out in the order of the calls, so within a conversation older messages have
    // to be made first.
    const time = world.now() - minutes * MINUTE
    return { service_log_id: world.id('service'), uid, mer_id, send_type, msn_type, msn, key: '', time }
  }
  // 26 questions, each answered 10 minutes later, from 9000 minutes ago down to 1500: enough to
  // fill more than one page of history.
  const asked = Array.from({ length: 26 }, (_, at) => [
    old(STAFFED_SHOP, 9000 - at * 300, USER, `第 ${at + 1} 箱什么时候开拆？`),
    old(STAFFED_SHOP, 8990 - at * 300, STAFF, '组齐当晚八点直播，开播前会通知您。'),
  ]).flat()
  return [
    ...asked,
    old(STAFFED_SHOP, 42, STAFF, '您上次中的签字卡已经装好卡砖，随时可以申请发货。'),
    old(OFFICIAL_SHOP, 300, STAFF, '您好，我是 Lumivex 客服。订单、发货或账号有问题，都可以在这里告诉我。'),
  ]
})

const roomOf = ({ uid, mer_id }: Pick<Said, 'uid' | 'mer_id'>) => `${uid}-${mer_id}`
/** Of what was said before, only the last is new. */
const talks = slice('serviceTalks', (world): Record<string, Talk> => {
  const all = log(world).map(({ uid, mer_id, service_log_id }) => {
    // A room turns up once for each of its messages, and `fromEntries` keeps the last, so the mark
    // ends just below the newest id.
    const seen = service_log_id - 1
    return [roomOf({ uid, mer_id }), { uid, mer_id, seen: { 0: seen, 1: seen } }]
  })
  return Object.fromEntries(all)
})
/**
 * Takes the room's name apart again, `1001-101` into user 1001 and merchant 101, and starts a
 * conversation in which nothing has been seen.
 */
function talkOf(world: World, room: string): Talk {
  const [uid = 0, mer_id = 0] = room.split('-').map(Number)
  talks(world)[room] ??= { uid, mer_id, seen: { 0: 0, 1: 0 } }
  return talks(world)[room]!
}
const said = (world: World, { uid, mer_id }: Pick<Said, 'uid' | 'mer_id'>) =>
  log(world).filter((one) => one.uid === uid && one.mer_id === mer_id)

const runs = (world: World, user: User, mer_id: number) =>
  merchantsRunBy(world, user).some((merchant) => merchant.mer_id === mer_id)

/** On which side of a conversation somebody stands; undefined: it is none of his business. */
function sideOf(world: World, user: User, { uid, mer_id }: Pick<Said, 'uid' | 'mer_id'>) {
  // Both must exist. `record` relies on this when it reads the merchant without a check.
  if (!merchants(world)[mer_id] || !users(world)[uid]) return undefined
  // Comes first, so somebody who writes to a shop he runs himself is its customer there.
  if (user.uid === uid) return USER
  return runs(world, user, mer_id) ? STAFF : undefined
}

/**
 * Builds what either side gets to see. Names and pictures are looked up at each reading, while the
 * card is the copy stored with the message.
 */
function record(world: World, { service_log_id, uid, mer_id, send_type, msn_type, msn, card, time }: Said) {
  const { nickname = '已注销用户', avatar = '' } = users(world)[uid] ?? {}
  const shop = merchants(world)[mer_id]!
  return {
    service_log_id,
    msn_type,
    msn,
    send_type,
    create_time: moment(time),
    user: { nickname, avatar },
    service: { nickname: shopName(mer_id, shop.name), avatar: shop.logo },
    ...card,
  }
}
const shopName = (mer_id: number, name: string) => (mer_id === OFFICIAL_SHOP ? 'Lumivex客服' : name)

// Talking

const LONGEST = 500
const SAID: number[] = [MESSAGE_TYPE.text, MESSAGE_TYPE.emoji, MESSAGE_TYPE.picture]
/** What a card shows comes from here, never from the sender. */
const CARDS: Record<number, { path: string; as: keyof ServiceMessage }> = {
  [MESSAGE_TYPE.goods]: { path: getProductDetail.path, as: 'product' },
  [MESSAGE_TYPE.order]: { path: getOrderDetail.path, as: 'orderInfo' },
  [MESSAGE_TYPE.refund]: { path: refundDetail.path, as: 'refundOrder' },
}

/**
 * Asks the app's own endpoint for the record, under a login of the sender, so that the endpoint
 * answers as it would to him. Any status but 200 gives no card, and `hear` then refuses the
 * message.
 */
async function cardOf({ world, user }: Member, kind: number, id: string): Promise<Said['card']> {
  const { path, as } = CARDS[kind]!
  const [token = ''] = Object.entries(tokens(world)).find(([, login]) => login.uid === user!.uid) ?? []
  const headers = new Headers({ 'x-token': `Bearer ${token}` })
  // Encoded, so that an id with a slash remains one part of the path.
  const place = path.replace(/:\w+/, encodeURIComponent(id))
  const reply = await callEndpoint({ world, method: 'GET', path: place, query: {}, body: async () => ({}), headers })
  return reply.status === 200 ? { [as]: reply.data } : undefined
}

/**
 * The one place where messages are added while the world runs; pushing at the end keeps the log in
 * the order of ids.
 */
function add(world: World, message: Omit<Said, 'service_log_id' | 'time'>): Said {
  const one = { ...message, service_log_id: world.id('service'), time: world.now() }
  log(world).push(one)
  return one
}

/** Whoever is in the room has read what is said there. */
function tell(world: World, one: Said, except?: Member): void {
  toRoom(world, 'service', roomOf(one), { type: 'message', message: record(world, one) }, except)
}

async function hear(member: Member, { key, msn_type, msn }: Message) {
  const { world, room } = member
  const talk = talkOf(world, room)
  // Can't be undefined here: entering the room already required a side.
  const send_type = sideOf(world, member.user!, talk)!
  const kind = Number(msn_type)
  // Longer text is cut, not refused. For a card this is the id of the record to show.
  const text = String(msn ?? '').slice(0, LONGEST)
  // The side is compared too, since both sides choose their own keys.
  const known = said(world, talk).find((one) => one.key === key && one.send_type === send_type)
  const card = !known && CARDS[kind] ? await cardOf(member, kind, text) : undefined
  // A card's kind isn't in `SAID`, so for it the fetched card alone decides. Plain kinds need text
  // that isn't blank.
  if (!known && (!text.trim() || !SAID.includes(kind)) && !card) return member.send({ type: 'refused', key })
  const { uid, mer_id } = talk
  const one = known ?? add(world, { uid, mer_id, send_type, msn_type: kind, msn: text, card, key: String(key) })
  // A repeated message is confirmed again with the record of the first, so a sender who missed the
  // reply can stop trying; it is neither logged nor told twice.
  member.send({ type: 'sent', key, message: record(world, one) })
  if (known) return
  tell(world, one, member)
  // Limited to what users say, and to shops without an owner, where nobody would reply.
  if (send_type === USER && !merchants(world)[mer_id]!.owner) answerByItself(world, one)
}

/** Shops without people of this world, the platform's own among them, say at least something. */
function answerByItself(world: World, { uid, mer_id, msn }: Said): void {
  // Either automatic reply counts, so the greeting comes once at most. Messages with 礼包 are
  // answered each time.
  const hasAnswered = said(world, { uid, mer_id }).some(({ key }) => key === 'auto')
  const text = /礼包/.test(msn)
    ? '这是您的礼包兑换码，复制后打开“我的-优惠券”即可领取：LUMIYHLB00000061'
    : hasAnswered
      ? ''
      : '您好，留言已收到，客服会尽快回复您。'
  if (!text) return
  const reply = add(world, { uid, mer_id, send_type: STAFF, msn_type: MESSAGE_TYPE.text, msn: text, key: 'auto' })
  // Logged at once but told 600 ms later; whoever reads the log in between finds it there already.
  setTimeout(() => tell(world, reply), 600)
}

rooms('service', {
  // Nobody enters without a side, which is why the handlers below may take it for granted.
  enter: ({ world, user, room }) => Boolean(user && sideOf(world, user, talkOf(world, room)) !== undefined),
  entered: (member) => member.send({ type: 'entered' }),
  message(member, message) {
    if (message.type === 'seen') {
      const talk = talkOf(member.world, member.room)
      // Marks everything up to the newest message, or 0 while nothing has been said.
      talk.seen[sideOf(member.world, member.user!, talk)!] = said(member.world, talk).at(-1)?.service_log_id ?? 0
    } else if (message.type === 'say') void hear(member, message)
  },
})

answer(serviceLog, ({ world, user }, { mer_id, uid, limit, before, after }) => {
  // A user may leave out `uid` and means himself; staff have to name the user.
  const talk = { uid: Number(uid) || user.uid, mer_id: Number(mer_id) }
  const side = sideOf(world, user, talk)
  if (side === undefined) throw refuse(400, '会话不存在')
  const all = said(world, talk)
  const { seen } = talkOf(world, roomOf(talk))
  // Reading any page marks the whole conversation as seen, an older one asked for with `before`
  // too.
  seen[side] = all.at(-1)?.service_log_id ?? 0
  // Both bounds are exclusive: `after` 40 starts with the next id above 40.
  const inRange = ({ service_log_id: id }: Said) => (!before || id < Number(before)) && (!after || id > Number(after))
  const rows = all.filter(inRange).reverse()
  // With `after` everything missed comes at once, so that no gap remains; otherwise it is paged,
  // newest first.
  return (after ? rows : paged(rows, { limit }, 20)).map((one) => record(world, one))
})

// The lists

/** The latest conversation first. */
function conversations(world: World, side: 0 | 1, isMine: (one: Said) => boolean) {
  const last = new Map<string, Said>()
  // The log runs from old to new, so each room ends up with its latest message.
  for (const one of log(world)) if (isMine(one)) last.set(roomOf(one), one)
  return [...last.values()]
    .sort((a, b) => b.time - a.time || b.service_log_id - a.service_log_id)
    .map((one) => {
      const { seen } = talkOf(world, roomOf(one))
      // What a side has said itself isn't new to it.
      const isNew = ({ service_log_id, send_type }: Said) => service_log_id > seen[side] && send_type !== side
      const { msn_type, msn, create_time, user } = record(world, one)
      const shop = merchants(world)[one.mer_id]!
      return {
        uid: one.uid,
        mer_id: one.mer_id,
        num: said(world, one).filter(isNew).length,
        last: { msn_type, msn, create_time },
        merchant: { mer_id: one.mer_id, mer_name: shopName(one.mer_id, shop.name), mer_avatar: shop.logo },
        user: { uid: one.uid, ...user },
      }
    })
}

const talksOf = (world: World, { uid }: User) => conversations(world, USER, (one) => one.uid === uid)
/** Whether a shop has said something that the user hasn't read. */
export const hasAnswer = (world: World, user: User) => talksOf(world, user).some(({ num }) => num > 0)

answer(serviceList, ({ world, user }, query) => ({ list: paged(talksOf(world, user), query, 20) }))
answer(serviceUserList, ({ world, user }, query) => ({
  list: paged(
    conversations(world, STAFF, ({ mer_id }) => runs(world, user, mer_id)),
    query,
    20,
  ),
}))
