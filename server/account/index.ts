/*
 * Answers the calls about a person's account: logging in by code, password, one-key token, WeChat
 * or Apple, then codes, profile, leaving and real names. Each `answer` ties a call from `src/api`
 * to a function that gets the world, the user and what was sent, and that throws `refuse` to turn
 * a request down. The ways in end in `logIn`, and those that may meet a new phone number go
 * through `userFor`, which registers it. Departures, picture codes and certifications under way
 * are kept per world in slices, beside the users themselves.
 */
import {
  aliPhoneLogin,
  appleLogin,
  bindCid,
  bindingPhone,
  delAccount,
  editNickname,
  getCaptcha,
  getLogout,
  getUserInfo,
  loginH5,
  loginMobile,
  phoneLogin,
  realNameCheck,
  realNameCommitInfo,
  registerForget,
  registerVerify,
  userEdit,
  verifiedCheckStatic,
  wechatLogin,
} from '../../src/api/account.ts'
import { getAgreementApi, menuPowerSwitch } from '../../src/api/app.ts'
import { spread } from '../../src/api/service.ts'
import { control } from '../core/control.ts'
import { counted } from '../core/counters.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { checkCode, isPhone, sendCode } from '../core/sms.ts'
import {
  findUser,
  locked,
  logIn,
  logOutEverywhere,
  opens,
  publicRecord,
  register,
  tokens,
  type User,
  userOfPhone,
  users,
} from '../core/users.ts'
import { hash, slice, type World } from '../core/world.ts'
import { tellOnce } from '../discovery/notices.ts'
import { escaped } from '../drawing/svg.ts'
import { articles } from '../operator/articles.ts'

/** How often a phone number has left: after the second time it can't come back. */
const departures = slice('departures', (): Record<string, number> => ({}))
/**
 * A number that has left once may register again; with a count of 2 it is refused.
 */
const LAST_DEPARTURE = 2

/** The account of a phone number, registered at its first login. */
function userFor(world: World, phone: unknown, inviter?: unknown): User {
  const known = userOfPhone(world, phone)
  // Returned before the departures are looked at, which concern only numbers without an account.
  if (known) return known
  if ((departures(world)[String(phone)] ?? 0) >= LAST_DEPARTURE) throw refuse(400, '该手机号已多次注销，无法再次注册')
  // Only an inviter who exists is recorded. A missing or unknown one finds no user and leaves
  // `spread` undefined.
  const invitedBy = users(world)[Number(inviter)]?.uid
  const user = register(world, String(phone), { own: { spread: invitedBy } })
  tellOnce(world, user.uid, 'guide')
  return user
}

// Logging in

answer(loginMobile, { guest: true }, ({ world }, { phone, sms_code, spread }) => {
  // Has to come before `userFor`, which would otherwise register a number whose owner hasn't shown
  // the code.
  checkCode(world, phone, 'login', sms_code)
  return logIn(world, userFor(world, phone, spread))
})

answer(loginH5, { guest: true }, ({ world }, { account, password }) => {
  const user = userOfPhone(world, account)
  // An unknown account and a wrong password get the same message, so the reply doesn't tell which
  // numbers are registered.
  if (!user || !opens(String(password), user.own.password)) throw refuse(400, '账号或密码错误')
  return logIn(world, user)
})

/**
 * WeChat and Apple know people by an identity of their own. One without a phone hears 470 and comes again with phone and
 * code, which ties the two together. Only who `proved` to be that person gets in without a code.
 */
function outsideLogin(
  world: World,
  kind: 'wechat' | 'apple',
  { identity, proved }: { identity: string; proved: boolean },
  { phone, sms_code }: { phone?: unknown; sms_code?: unknown },
) {
  const known = findUser(world, ({ own }) => own[kind] === identity)
  if (known && proved) return logIn(world, known)
  // The identity goes back with the 470, because the second request has to name it again along
  // with phone and code.
  if (!phone) throw refuse(470, '请绑定手机号', { unionid: identity })
  checkCode(world, phone, 'login', sms_code)
  const user = userFor(world, phone)
  // Refuses both kinds of clash: the identity already belongs to another account, or this phone's
  // account is tied to another identity. If neither is tied yet, both comparisons fall back to
  // equal values and the tie is made.
  if ((known ?? user) !== user || (user.own[kind] ?? identity) !== identity) throw refuse(400, '该手机号已绑定其他账号')
  user.own[kind] = identity
  return logIn(world, user)
}

answer(wechatLogin, { guest: true }, ({ world }, { code, unionid, ...binding }) => {
  if (!code && !unionid) throw refuse(400, '微信授权失败，请重试')
  // The first request has a `code`, and its hash makes the same code give the same person again.
  // The second has only the `unionid` from the 470, so it doesn't count as proved and needs the
  // phone's code.
  const identity = code ? `wx${hash(`wechat ${code}`)}` : String(unionid)
  return outsideLogin(world, 'wechat', { identity, proved: Boolean(code) }, binding)
})

answer(appleLogin, { guest: true }, ({ world }, { client_user, identity_token, ...binding }) => {
  if (!client_user || !identity_token) throw refuse(400, 'Apple 授权失败，请重试')
  return outsideLogin(world, 'apple', { identity: String(client_user), proved: true }, binding)
})

/** The carrier would tell the number behind a token; here the token is the number, or makes one. */
const phoneBehind = (token: unknown) =>
  isPhone(token) ? String(token) : `139${String(hash(String(token)) % 100_000_000).padStart(8, '0')}`

// Both calls behave alike. A token that is a phone number stands for itself; any other is hashed
// to 139 and eight digits, so the same token leads to the same account.
for (const oneKey of [aliPhoneLogin, phoneLogin]) {
  answer(oneKey, { guest: true }, ({ world }, { access_token, spread }) => {
    if (!access_token) throw refuse(400, '一键登录失败，请使用验证码登录')
    return logIn(world, userFor(world, phoneBehind(access_token), spread))
  })
}

// Logs in without any code and registers an unknown number, for scripts such as the measurement. A
// bad `phone` is the script's mistake, hence a plain error instead of a refusal.
control('login', ({ world }, { phone }) => {
  if (!isPhone(phone)) throw new Error('`phone` is a phone number')
  return logIn(world, userFor(world, phone))
})

// Codes

const captchas = slice('captchas', (): Record<string, string> => ({}))

answer(getCaptcha, { guest: true }, ({ world }) => {
  const key = `captcha${world.id('captcha')}`
  // Padded to four digits, so that 42 becomes 0042. It stays a text, since a number would lose the
  // zeros.
  const code = String(Math.floor(world.random() * 10_000)).padStart(4, '0')
  captchas(world)[key] = code
  const letters = [...code].map((letter, at) => {
    // Each digit leans by up to 20° to either side; they stand at x = 18, 42, 66 and 90 on a
    // picture 120 wide.
    const turn = Math.round(world.random() * 40 - 20)
    return `<text x="${18 + at * 24}" y="29" font-size="26" transform="rotate(${turn} ${22 + at * 24} 20)">${escaped(letter)}</text>`
  })
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="120" height="40" font-family="monospace" font-weight="700" fill="#33406b"><rect width="120" height="40" fill="#eef1f8"/><path d="M0 28Q40 4 120 20" stroke="#9fb0dc" fill="none"/>${letters.join('')}</svg>`
  // `code` goes out empty: the digits are to be read from the picture alone.
  return { key, code: '', captcha: `data:image/svg+xml;base64,${Buffer.from(picture).toString('base64')}` }
})

answer(registerVerify, { guest: true }, ({ world }, { phone, type, key, code }) => {
  if (!isPhone(phone)) throw refuse(400, '请输入正确的手机号码')
  if (key) {
    const right = captchas(world)[String(key)]
    // Removed before the comparison, so a picture is good for one try, right or wrong. After a
    // mistake a new one has to be fetched.
    delete captchas(world)[String(key)]
    if (!right || right !== String(code)) throw refuse(400, '图形验证码错误')
  }
  // `type` says what the code is for. The checks in this file ask for `login`, `change_pwd` or
  // `accountCancel`.
  sendCode(world, String(phone), String(type))
  return said('验证码已发送')
})

// The account

answer(getUserInfo, ({ user }) => publicRecord(user))

answer(getLogout, ({ world, token }) => {
  // Ends this one login only; the user's other tokens stay valid, unlike on leaving.
  delete tokens(world)[token]
})

answer(registerForget, { guest: true }, ({ world }, { phone, sms_code, pwd, confirm_pwd }) => {
  const password = String(pwd ?? '')
  if (password !== String(confirm_pwd)) throw refuse(400, '两次输入的密码不一致')
  if (password.length < 6) throw refuse(400, '密码至少需要6位')
  if (password === '123456') throw refuse(400, '您输入的密码过于简单')
  // The new password has been judged by now, so a request with an unsuitable one is turned down
  // before its code is looked at.
  checkCode(world, phone, 'change_pwd', sms_code)
  const user = userOfPhone(world, phone)
  if (!user) throw refuse(400, '该手机号尚未注册')
  // Only the locked form is stored, which `opens` compares at the next login.
  user.own.password = locked(password)
  return said('密码已修改')
})

answer(delAccount, ({ world, user }, { phone, sms_code }) => {
  if (String(phone) !== user.account) throw refuse(400, '账号绑定手机不一致')
  // The two counts are added, so a single order in either state is enough to keep the account.
  if (counted('noPostage', world, user) + counted('noDeliver', world, user)) throw refuse(400, '账户内有未完成的订单')
  checkCode(world, phone, 'accountCancel', sms_code)
  // Counted under the phone number, which outlives the account and is what `userFor` looks up. The
  // second departure raises 1 to 2 and closes the number for good.
  departures(world)[user.phone] = (departures(world)[user.phone] ?? 0) + 1
  logOutEverywhere(world, user.uid)
  delete users(world)[user.uid]
})

// The profile

const FIELDS: Record<string, (user: User, value: string) => void> = {
  nickname(user, value) {
    // `length` counts UTF-16 units: a Chinese character is one, most emoji are two or more.
    if (value.length < 3 || value.length > 8) throw refuse(400, '昵称支持3-8个字符')
    user.nickname = value
  },
  wechat_id(user, value) {
    if (!/^[\w-]{1,20}$/.test(value)) throw refuse(400, '请输入正确的微信号')
    user.wechat_id = value
  },
  avatar(user, value) {
    // Takes only a path under `/uploads/` or `/img/`. Full addresses, spaces, quotes and angle
    // brackets are refused.
    if (!/^\/(uploads|img)\/[^\s"'<>]+$/.test(value)) throw refuse(400, '请重新上传头像')
    user.avatar = value
  },
}

/** Also answers `editheadimg`, which sends the same request. */
answer(editNickname, ({ user }, { type, typeValue }) => {
  // An own key is required, because a type such as `constructor` would otherwise find what every
  // object inherits.
  const set = Object.hasOwn(FIELDS, String(type)) ? FIELDS[String(type)] : undefined
  if (!set) throw refuse(400, '不支持修改该项资料')
  set(user, String(typeValue ?? '').trim())
})

answer(userEdit, ({ user }, { nickname, avatar }) => {
  // Only undefined counts as left out. An empty name is still passed on, and refused for its
  // length.
  if (nickname !== undefined) FIELDS.nickname!(user, String(nickname))
  if (avatar !== undefined) FIELDS.avatar!(user, String(avatar))
})

/** For accounts that came from outside without a phone. */
answer(bindingPhone, ({ world, user }, { phone, sms_code }) => {
  if (user.phone) throw refuse(400, '该账号已绑定手机号')
  checkCode(world, phone, 'login', sms_code)
  if (userOfPhone(world, phone)) throw refuse(400, '该手机号已绑定其他账号')
  // Both are set together: the phone is the number itself, and `account` is what leaving the app
  // compares with.
  Object.assign(user, { phone: String(phone), account: String(phone) })
})

answer(bindCid, ({ user }, { cid }) => {
  user.own.client_id = String(cid)
})

answer(spread, ({ world, user }, uid) => {
  // The first inviter stays, as `??=` doesn't replace one. Unknown users and the user's own id are
  // ignored.
  if (users(world)[Number(uid)] && Number(uid) !== user.uid) user.own.spread ??= Number(uid)
})

answer(menuPowerSwitch, () => ({ is_show_recommend_btn: 1 as const, manage_h5_version: '1' }))
answer(getAgreementApi, { guest: true }, ({ world }) => ({ sys_user_agree: articles(world)[159]?.content ?? '' }))

// Real names

/** Certifications under way: who asked, and for which name. */
const certifications = slice('certifications', (): Record<string, { uid: number; name: string }> => ({}))

/** Only the family name is ever shown again, and the number isn't kept at all. */
function checkedName({ real_name, id_card }: { real_name?: unknown; id_card?: unknown }): string {
  const name = String(real_name ?? '').trim()
  if (!name) throw refuse(400, '请输入您的姓名')
  if (!/^\d{17}[\dXx]$/.test(String(id_card))) throw refuse(400, '请输入正确的身份证号码')
  // Spread into whole characters, so that a rare one made of two units isn't cut: 王小明 becomes 王**.
  return `${[...name][0]}${'*'.repeat([...name].length - 1)}`
}

const verify = (user: User, name: string) => Object.assign(user, { real_name: name, real_name_status: 1 })

// First of two steps: the masked name waits under a new id, and the user counts as verified only
// when `realNameCheck` comes with that id.
answer(realNameCommitInfo, ({ world, user }, record) => {
  const name = checkedName(record)
  const certify_id = `certify${world.id('certification')}`
  certifications(world)[certify_id] = { uid: user.uid, name }
  return { certify_id }
})

answer(realNameCheck, ({ world, user }, { certify_id }) => {
  const known = certifications(world)[String(certify_id)]
  // Covers an unknown id as well as someone else's, since a missing record has no `uid` that could
  // match.
  if (known?.uid !== user.uid) throw refuse(400, '认证已失效，请重新认证')
  // Each id works once; a repeated check is refused as expired.
  delete certifications(world)[String(certify_id)]
  verify(user, known.name)
  return said('认证成功')
})

// The way with a photo needs no second step and leaves no certification behind.
answer(verifiedCheckStatic, ({ user }, record) => {
  const name = checkedName(record)
  if (!record.photo) throw refuse(400, '没有人脸图片，请返回重新获取人脸图')
  verify(user, name)
})
