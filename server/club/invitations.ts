/*
 * Records who invited whom and pays inviters when the people they brought have trained. `bindUser`
 * appends a bond for the user who enters a code; `shareGain` later climbs the bonds by up to two
 * levels, pays through `earn` and logs each payment of stars as a share. The lists and totals only
 * read these two slices. Both are kept oldest first, so views that begin with the latest have to
 * reverse them.
 */
import { bindConfig, bindUser, inviteConfig, inviteLst, inviteTotal, spreadInfo } from '../../src/api/club.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { earn, sum } from '../core/money.ts'
import { findUser, PHONES, type User, userOfPhone, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/** Who brought whom into the club, and what their training brings to those who did. Players are counted in hundredths. */
interface Bond {
  uid: number
  inviter: number
  time: number
  /** Has trained since. */
  isActive: boolean
  /** What the inviter has got for it. */
  players: number
  /** Somebody of before this world began. */
  nickname?: string
}
interface Share {
  uid: number
  from: number
  nickname?: string
  /** 1: by the user's own invitee, 2: by an invitee's invitee. */
  level: 1 | 2
  amount: number
  time: number
}

/** For whoever binds an inviter, in hundredths of a player. */
export const BIND_AWARD = 100
const [FIRST_TRAINING, LATER_TRAINING] = [100, 5]
/** In per cent. */
export const RATIOS = { 1: 10, 2: 5 } as const
const FROM_FRIENDS = '下级球员贡献'

const DAY = 86_400_000
const FRIENDS = [
  '阿北',
  '周末去拆卡',
  '北极星上的小熊软糖饼干铺',
  '灯塔',
  '晚风',
  '卡册守护者',
  '小满的表弟',
  '二十四秒',
]
/**
 * The uid of friends who have no user record, and the default for a guest. `invited` finds nothing
 * for it.
 */
const NOBODY = 0

const bonds = slice('clubBonds', (world): Bond[] => {
  const [inviter = 0, friend = 0] = [PHONES.buyer, PHONES.secondBuyer].map((phone) => userOfPhone(world, phone)?.uid)
  const earlier = Array.from({ length: 23 }, (_, at): Bond => {
    const isActive = at % 4 !== 1
    // From the ninth on a number is added, so that names don't repeat: at 8 gives 阿北8.
    const nickname = FRIENDS[at % FRIENDS.length]! + (at < FRIENDS.length ? '' : at)
    // In hundredths: at 4 gives 100 + 4 * 5 = 120, which is 1.20 players; at 1 isn't active and
    // gives 0.
    const players = isActive ? FIRST_TRAINING + at * LATER_TRAINING : 0
    return { uid: NOBODY, inviter, time: world.now() - (at * 3 + 2) * DAY, isActive, players, nickname }
  })
  // At 0 is the latest of the earlier bonds, two days old, so they are turned round and
  // yesterday's bond goes last.
  return [...earlier.reverse(), { uid: friend, inviter, time: world.now() - DAY, isActive: false, players: 0 }]
})

export const shares = slice('clubShares', (world): Share[] => {
  const uid = userOfPhone(world, PHONES.buyer)?.uid ?? 0
  return Array.from({ length: 26 }, (_, at): Share => {
    const nickname = FRIENDS[(at * 3) % FRIENDS.length]!
    // Runs from 20.8 days ago to 0.8 days ago, oldest first, as later pushes continue it.
    const time = world.now() - (26 - at) * 0.8 * DAY
    return { uid, from: NOBODY, nickname, level: at % 3 === 2 ? 2 : 1, amount: 2 + ((at * 7) % 11), time }
  })
})

export const bondOf = (world: World, uid: number) => bonds(world).find((bond) => bond.uid === uid)
/**
 * The filter makes a new array, so reversing it leaves the order of the slice alone.
 */
export const invited = (world: World, uid = NOBODY) =>
  bonds(world)
    .filter(({ inviter }) => uid !== NOBODY && inviter === uid)
    .reverse()

/** Somebody has trained and got so much star value: those who brought him, and who brought them, get their share on top. */
export function shareGain(world: World, user: User, amount: number): void {
  let from = user.uid
  for (const level of [1, 2] as const) {
    const bond = bondOf(world, from)
    const inviter = bond && users(world)[bond.inviter]
    // The climb ends at the first person without a bond, or whose inviter has no user record; what
    // the first level got stays paid.
    if (!bond || !inviter) return
    if (level === 1) {
      // Has to be read before `isActive` is set in the next line, or the first training would
      // bring 5 instead of 100.
      const players = bond.isActive ? LATER_TRAINING : FIRST_TRAINING
      bond.isActive = true
      bond.players += players
      earn(world, inviter, 'players', players, FROM_FRIENDS)
    }
    // Rounded down: a gain of 57 brings 5 stars at level 1 and 2 at level 2. A gain of 9 brings
    // none at level 1 and leaves no share row, though the players above are still paid.
    const share = Math.floor((amount * RATIOS[level]) / 100)
    if (share > 0) {
      earn(world, inviter, 'stars', share, FROM_FRIENDS)
      shares(world).push({ uid: inviter.uid, from: user.uid, level, amount: share, time: world.now() })
    }
    // The next level looks for the bond of this inviter, while `from` in the share rows remains
    // the one who trained.
    from = inviter.uid
  }
}

/** Those of the world have their face and name from their own record. */
export const faceOf = (world: World, uid: number, known = '') => {
  const { nickname = known, avatar = picture('avatar', known) } = users(world)[uid] ?? {}
  return { nickname, avatar }
}

const GUEST = { guest: true } as const
const RULES = [
  '1. 好友绑定您的邀请码并完成首次锻炼后即为激活，您获得 1 名球员。',
  '2. 好友此后每次锻炼，您再获得 0.05 名球员，以及其球星值的 10%；好友邀请的人锻炼时，您获得 5%。以上均由平台额外赠送，不会减少好友的收益。',
  '3. 每位用户只能绑定一位邀请人，绑定后不可更改。',
  '4. 使用虚假账号获得的奖励将被取消。',
]

answer(inviteConfig, GUEST, () => ({
  head_pic: picture('head', '邀请新人-一起练球 一起得球星值'),
  rule_content: RULES.join('\n'),
}))
answer(bindConfig, GUEST, () => ({ head_pic: picture('banner', '绑定邀请人-立得 1 名球员') }))

answer(inviteTotal, GUEST, ({ world, user }) => {
  const all = invited(world, user?.uid)
  return {
    invite_code: user?.user_random_id ?? '',
    total_bind_num: all.length,
    total_activation_num: all.filter(({ isActive }) => isActive).length,
    total_player_num: (sum(all.map(({ players }) => players)) / 100).toFixed(2),
  }
})

answer(inviteLst, GUEST, ({ world, user }, query) => ({
  invite_list: paged(invited(world, user?.uid), query, 20).map(({ uid, nickname, isActive, players, time }) => ({
    ...faceOf(world, uid, nickname),
    activation_status: isActive ? 1 : 0,
    player_num: (players / 100).toFixed(2),
    bind_time: moment(time),
  })),
}))

answer(spreadInfo, GUEST, ({ world, user }) => {
  const bond = user && bondOf(world, user.uid)
  return bond ? { status: 1, ...faceOf(world, bond.inviter) } : { status: 0, nickname: '', avatar: '' }
})

answer(bindUser, ({ world, user }, { code }) => {
  const inviter = findUser(world, ({ user_random_id }) => user_random_id === String(code ?? '').trim())
  if (!inviter) throw refuse(400, '邀请码不存在，请核对后重试')
  if (inviter === user) throw refuse(400, '不能绑定自己的邀请码')
  if (bondOf(world, user.uid)) throw refuse(400, '您已绑定过邀请人')
  // Walks up from the inviter to see whether the user is already above him. If A brought B and B
  // brought C, A can't bind to C: C's bond leads to B, and B's to A. A loop let in here would keep
  // this walk from ending.
  for (let above = bondOf(world, inviter.uid); above; above = bondOf(world, above.inviter)) {
    if (above.inviter === user.uid) throw refuse(400, '对方是您邀请的好友，不能互相绑定')
  }
  // `players` counts what the inviter gets from this bond, so the award paid to the user below
  // isn't part of it.
  bonds(world).push({ uid: user.uid, inviter: inviter.uid, time: world.now(), isActive: false, players: 0 })
  earn(world, user, 'players', BIND_AWARD, '绑定邀请人')
})
