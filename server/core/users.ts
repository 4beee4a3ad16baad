/*
 * Keeps a world's accounts in one slice, keyed by uid, and its logins in another, keyed by token.
 * `logIn` stores a token with the uid and an expiry, and `userOfToken` goes from token to uid to
 * the current record, so later changes to a user show at once. Passwords are kept as salted scrypt
 * locks, which `locked` makes and `opens` tests.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { slice, type World } from './world.ts'

/** The record that the app gets, and under `own` what never leaves the server. */
export interface User {
  uid: number
  nickname: string
  avatar: string
  account: string
  phone: string
  wechat_id: string
  user_random_id: string
  now_money: string
  total_point: number
  real_name: string
  real_name_status: 0 | 1
  extension_status: 0 | 1
  is_promoter: 0 | 1 | 2
  level_image: string
  level_bubble: string
  service: Record<string, unknown>
  own: {
    /**
     * The result of `locked`, not the password itself; absent for people without one.
     */
    password?: string
    wechat?: string
    apple?: string
    client_id?: string
    spread?: number
    pieces?: number
    stars?: number
    players?: number
  }
}

export const TOKEN_LIFE = 30 * 86400 // seconds

/** The people that a world begins with. Everybody logs in with the code 1234, the first buyer with a password too. */
export const PHONES = {
  buyer: '13800000000',
  secondBuyer: '13900000000',
  thirdBuyer: '13900000001',
  fourthBuyer: '13900000002',
  /** They run 极昼卡社 together; the owner of the official shop is nobody here. */
  merchant: '13600000000',
  editor: '13600000001',
  secondEditor: '13600000002',
}
export const PASSWORD = 'lumivex123'

export const users = slice('users', (world): Record<number, User> => {
  const buyer = {
    nickname: '拆卡的小满',
    now_money: '2888.00',
    total_point: 12600,
    real_name: '林*',
    real_name_status: 1,
    wechat_id: 'xiaoman_cards',
    own: { password: locked(PASSWORD), pieces: 32, players: 480, stars: 1260 },
  } as const
  const collector = { now_money: '860.00', total_point: 1500, real_name_status: 1 } as const
  const people: Record<keyof typeof PHONES, Partial<User>> = {
    buyer,
    secondBuyer: {
      nickname: '阿树收卡',
      now_money: '520.00',
      total_point: 300,
      own: { players: 620, stars: 340 },
    },
    thirdBuyer: { nickname: '橘子汽水', wechat_id: 'juzi_qishui', ...collector },
    fourthBuyer: { nickname: '三分雨', wechat_id: 'sanfenyu_33', ...collector },
    merchant: { nickname: '极昼店长', real_name_status: 1 },
    editor: { nickname: '极昼小北' },
    secondEditor: { nickname: '极昼阿南' },
  }
  // Uids are drawn in the order of `people`: the counter starts at 1000, so in a new world the
  // buyer gets 1001 and the second editor 1007. Reordering the entries moves uids and avatars.
  const all = Object.entries(people).map(([who, given]) => newUser(world, PHONES[who as keyof typeof PHONES], given))
  return Object.fromEntries(all.map((user) => [user.uid, user]))
})

export const tokens = slice('tokens', (): Record<string, { uid: number; expires: number }> => ({}))

/**
 * Builds a record without storing it. `given` is spread last and wins over the defaults, and its
 * `own` replaces the empty one whole. Uid 1001 gives the `user_random_id` 80000000 + 1001 * 7919 =
 * 87926919.
 */
function newUser(world: World, phone: string, given: Partial<User> = {}): User {
  const uid = world.id('user')
  return {
    uid,
    nickname: `卡友${String(uid).padStart(6, '0')}`,
    avatar: `/img/avatar/${uid}.svg`,
    account: phone,
    phone,
    wechat_id: '',
    user_random_id: String(80_000_000 + uid * 7919),
    now_money: '0.00',
    total_point: 0,
    real_name: '',
    real_name_status: 0,
    extension_status: 1,
    is_promoter: 1,
    level_image: '/img/icon/level-1.svg',
    level_bubble: '',
    service: {},
    own: {},
    ...given,
  }
}

export function register(world: World, phone: string, given?: Partial<User>): User {
  // Asked for before `newUser`, so that the seeded people draw their uids first. Nothing here
  // looks for an existing account with the same phone.
  const list = users(world)
  const user = newUser(world, phone, given)
  list[user.uid] = user
  return user
}

export const findUser = (world: World, test: (user: User) => boolean) => Object.values(users(world)).find(test)
export const userOfPhone = (world: World, phone: unknown) =>
  phone ? findUser(world, (user) => user.phone === String(phone)) : undefined

/** The user behind a token, while it is valid. */
export function userOfToken(world: World, token: string): User | undefined {
  // `hasOwn` keeps a token such as "constructor" from finding something inherited by the record.
  const known = Object.hasOwn(tokens(world), token) ? tokens(world)[token] : undefined
  return known && known.expires > world.now() ? users(world)[known.uid] : undefined
}

export const publicRecord = ({ own: _, ...record }: User) => record

/** A new login: other devices stay logged in. */
export function logIn(world: World, user: User) {
  const token = randomBytes(24).toString('base64url')
  // The world's clock runs in milliseconds and `TOKEN_LIFE` in seconds, hence the factor; `exp`
  // below stays in seconds.
  tokens(world)[token] = { uid: user.uid, expires: world.now() + TOKEN_LIFE * 1000 }
  return { token, exp: TOKEN_LIFE, user: publicRecord(user) }
}

export function logOutEverywhere(world: World, uid: number) {
  // `Object.entries` takes a snapshot, so deleting doesn't disturb the loop.
  for (const [token, login] of Object.entries(tokens(world))) {
    if (login.uid === uid) delete tokens(world)[token]
  }
}

/**
 * Shared by `locked` and `opens`: another length or cost would no longer match locks already
 * stored.
 */
const stretched = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 })

export function locked(password: string): string {
  const salt = randomBytes(8).toString('hex')
  return `${salt}:${stretched(password, salt).toString('hex')}`
}

/**
 * False for a missing lock, before anything is hashed. `timingSafeEqual` throws on unequal
 * lengths, so a key must be 64 hex digits, the 32 bytes of `stretched`.
 */
export function opens(password: string, lock = ''): boolean {
  const [salt, key] = lock.split(':')
  return !!salt && !!key && timingSafeEqual(stretched(password, salt), Buffer.from(key, 'hex'))
}
