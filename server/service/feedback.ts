/*
 * Takes in users' complaints and suggestions and carries the talk that follows. Each record holds
 * its own answers, from the user and the platform alike, and one flag that says whether the user
 * has seen the latest from the platform. The platform's answer clears the flag, opening the detail
 * sets it, and the unread count follows from it. Endpoints that take a record's id go through
 * `ownRecord`, so users reach just their own.
 */
import {
  feedback,
  feedbackDetail,
  feedbackIsNoReadCount,
  feedbackList,
  feedbackTalk,
  feedbackTalkCummit,
  feedbackType,
} from '../../src/api/service.ts'
import { moment } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/** Complaints and suggestions, and what was answered. */
interface Answer {
  /** 0 the platform, 1 the user. */
  user_type: 0 | 1
  user_name: string
  answer_content: string
  time: number
}
interface Feedback {
  feedback_id: number
  uid: number
  /**
   * A category's id, as `typeOf` resolves it.
   */
  type: number
  content: string
  images: string[]
  realname: string
  contact: string
  order_sn: string
  time: number
  /**
   * About the platform's answers; what the user adds himself leaves it alone.
   */
  isRead: boolean
  answers: Answer[]
}

/**
 * Ids come from the places: tens for the group, from 1, and units for the child, from 0. So 11 is
 * 卡片破损 and 40 is 玩法建议. Moving an entry would give stored records another meaning, and an eleventh
 * child would run into the next group's numbers.
 */
const CATEGORIES = [
  { cate_name: '投诉', children: ['发货太慢', '卡片破损', '商家态度', '直播未按时'] },
  { cate_name: '功能异常', children: ['支付问题', '闪退卡顿', '账号登录'] },
  { cate_name: '其他', children: undefined },
  { cate_name: '建议', children: ['玩法建议', '界面建议', '新品推荐'] },
].map(({ cate_name, children }, group) => ({
  cate_name,
  ...(children && {
    children: children.map((name, at) => ({ feedback_category_id: (group + 1) * 10 + at, cate_name: name })),
  }),
}))
/**
 * Searches the children, each with its group's name added. 其他 has none and so adds no id.
 */
const typeOf = (id: number) =>
  CATEGORIES.flatMap(({ cate_name, children = [] }) => children.map((child) => ({ ...child, group: cate_name }))).find(
    ({ feedback_category_id }) => feedback_category_id === id,
  )

const DAY = 86_400_000
const OFFICE = '平台客服'
const PAST: [type: number, content: string, answer: string][] = [
  [11, '签字卡的卡砖有一道划痕，希望能换一个。', '已为您补寄一个卡砖，单号会发到物流消息。'],
  [40, '希望福盒能一次开十个，十连开要点好久。', '感谢建议，已转给产品同事。'],
  [10, '申请发货三天了还没有揽收。', '仓库已加急处理，今天会寄出。'],
]

const records = slice('feedback', (world): Record<number, Feedback> => {
  const buyer = userOfPhone(world, PHONES.buyer)
  // Without the buyer there is nobody to own the records, so the world starts with none.
  if (!buyer) return {}
  const all = Array.from({ length: 12 }, (_, at): Feedback => {
    const [type, content, reply] = PAST[at % PAST.length]!
    // From 78 days ago to 12, six days apart, so that later ids are also later in time.
    const time = world.now() - (13 - at) * 6 * DAY
    return {
      feedback_id: world.id('feedback'),
      uid: buyer.uid,
      type,
      content,
      images: [picture('card', '签字卡')],
      realname: '林小满',
      contact: buyer.phone,
      order_sn: '',
      time,
      isRead: at < 11,
      answers: [{ user_type: 0, user_name: OFFICE, answer_content: reply, time: time + DAY / 4 }],
    }
  })
  // Integer keys are listed in ascending order, so `Object.values` gives the oldest first.
  return Object.fromEntries(all.map((one) => [one.feedback_id, one]))
})

/**
 * A new array each time; the list endpoint can reverse it without touching what is stored.
 */
const ownRecords = (world: World, uid: number) => Object.values(records(world)).filter((one) => one.uid === uid)
function ownRecord(world: World, uid: number, id: unknown): Feedback {
  const found = records(world)[Number(id)]
  // A missing record and somebody else's get the same refusal, so the reply doesn't tell which ids
  // exist.
  if (found?.uid !== uid) throw refuse(400, '反馈记录不存在')
  return found
}

answer(feedbackType, { guest: true }, () => CATEGORIES)

answer(feedback, ({ world, user }, { type, content, images, realname, contact, order_sn = '' }) => {
  // Has to be the id of a child, not of a group.
  if (!typeOf(Number(type))) throw refuse(400, '请选择问题类型')
  // Text, at least one picture, a name and a contact are required; the order number may be left
  // out.
  if (!content?.trim() || !images?.length || !realname || !contact) throw refuse(400, '请填写完整的反馈信息')
  const feedback_id = world.id('feedback')
  // Overlong input is shortened, to 200 characters and 6 pictures. The record starts as read
  // because there is no answer yet to be told about.
  records(world)[feedback_id] = {
    feedback_id,
    uid: user.uid,
    type: Number(type),
    content: content.slice(0, 200),
    images: images.slice(0, 6).map(String),
    realname,
    contact,
    order_sn,
    time: world.now(),
    isRead: true,
    answers: [],
  }
})

answer(feedbackIsNoReadCount, ({ world, user }) =>
  said(String(ownRecords(world, user.uid).filter(({ isRead }) => !isRead).length)),
)

answer(feedbackList, ({ world, user }, query) => ({
  list: paged(ownRecords(world, user.uid).reverse(), query).map((one) => ({
    feedback_id: one.feedback_id,
    type: { cate_name: typeOf(one.type)?.cate_name ?? '' },
    content: one.content,
    create_time: moment(one.time),
    user_is_read: one.isRead ? 1 : 0,
  })),
}))

answer(feedbackDetail, ({ world, user }, id) => {
  const found = ownRecord(world, user.uid, id)
  // Done here and not in the talk's endpoint: loading the answers alone leaves the record unread.
  found.isRead = true
  const { realname, contact, order_sn, content, images } = found
  const { group = '', cate_name = '' } = typeOf(found.type) ?? {}
  return { category: group, type: cate_name, realname, contact, order_sn, content, images }
})

/** The latest first. */
answer(feedbackTalk, ({ world, user }, id) =>
  [...ownRecord(world, user.uid, id).answers]
    .reverse()
    .map(({ time, ...words }) => ({ ...words, create_time: moment(time) })),
)

answer(feedbackTalkCummit, ({ world, user }, { feedback_id, answer_content }) => {
  const text = String(answer_content ?? '').trim()
  // Checked after trimming, so spaces alone are refused as well.
  if (!text) throw refuse(400, '请输入回复内容')
  // Refuses a foreign or unknown record before anything is written.
  const { answers } = ownRecord(world, user.uid, feedback_id)
  answers.push({ user_type: 1, user_name: user.nickname, answer_content: text.slice(0, 500), time: world.now() })
})

/** `POST /control/feedback { feedback_id, text }` answers as the platform. */
control('feedback', ({ world }, { feedback_id, text }) => {
  const found = records(world)[Number(feedback_id)]
  if (!found) throw new Error('No such feedback')
  found.answers.push({ user_type: 0, user_name: OFFICE, answer_content: String(text), time: world.now() })
  // Raises the user's unread count until he opens the detail again. Several answers in a row still
  // count as one, since it is the records that are counted.
  found.isRead = false
})
