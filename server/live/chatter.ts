/*
 * Sends made-up texts into the chat of a live at a steady pace, until the time asked for is
 * filled. Each tick draws a name, a colour and a phrase with `world.random`.
 */
import { control } from '../core/control.ts'
import { toRoom } from '../core/sockets.ts'
import { findRoom } from './state.ts'

/** Others who chat: `POST /control/chatter { room_id, every, seconds }`, a message each so many milliseconds. */
const PHRASES = [
  '来了来了',
  '这张好看！',
  '金折保佑',
  '主播慢点开',
  '恭喜恭喜',
  '什么时候开我的',
  '手气不错啊',
  '新秀签字冲',
  '第一次来，怎么买？',
  '收工前再来一盒',
  '哇',
  '这盒有点东西，后面还有大的',
]
const NAMES = ['卡友老杨', '小鹿', '一张入魂', '晚风', '阿树收卡', '南', '追光者9527']
const COLOURS = ['', '', '', '1F6F8B', '#8A4FFF', 'B0522D']

control('chatter', ({ world }, { room_id, every = 1000, seconds = 60 }) => {
  if (!findRoom(world, room_id)) throw new Error('No such room')
  let sent = 0
  const timer = setInterval(() => {
    const pick = <T>(list: T[]) => list[Math.floor(world.random() * list.length)]!
    const from = {
      user: '1',
      nickname: pick(NAMES),
      badge: `/img/icon/level-${(sent % 6) + 1}.svg`,
      colour: pick(COLOURS),
    }
    toRoom(world, 'live-chat', String(room_id), { type: 'text', from, text: pick(PHRASES) })
    // Counted in messages, not by the clock: one each 1000 ms for 60 seconds makes 60. The check
    // follows the sending, so at least one goes out.
    if (++sent * Number(every) >= Number(seconds) * 1000) clearInterval(timer)
  }, Number(every))
  // The chatter alone doesn't keep the process running.
  timer.unref()
})
