import { cut, inLines } from '@/utils/text'

/** The names travel, each phone draws them itself. */
const EMOJI = {
  微笑: '😊',
  大笑: '😄',
  笑哭: '😂',
  偷笑: '🤭',
  喜欢: '😍',
  亲亲: '😘',
  酷: '😎',
  思考: '🤔',
  惊讶: '😮',
  流汗: '😅',
  无语: '😑',
  难过: '😞',
  大哭: '😭',
  生气: '😠',
  睡觉: '😴',
  再见: '👋',
  赞: '👍',
  鼓掌: '👏',
  拜托: '🙏',
  好的: '👌',
  加油: '💪',
  爱心: '❤️',
  心碎: '💔',
  庆祝: '🎉',
  礼物: '🎁',
  火: '🔥',
  星星: '⭐',
  篮球: '🏀',
  足球: '⚽',
  奖杯: '🏆',
  卡片: '🃏',
  咖啡: '☕',
  太阳: '☀️',
  月亮: '🌙',
  红包: '🧧',
}
const faces = new Map(Object.entries(EMOJI))
/** Anybody can send any name: a strange one is shown as a short text. */
export const faceOf = (name: string) => faces.get(name) ?? `[${cut(inLines(name, 1), LONGEST_NAME)}]`
const LONGEST_NAME = 8

const PAGE = 14
export const EMOJI_PAGES = Array.from({ length: Math.ceil(faces.size / PAGE) }, (_, at) =>
  [...faces].slice(at * PAGE, (at + 1) * PAGE),
)
