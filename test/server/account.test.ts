// @vitest-environment node
import { expect, test } from 'vitest'
import {
  editAddress,
  getAddressList,
  getUserInfo,
  loginH5,
  loginMobile,
  registerForget,
  registerVerify,
  type SmsPurpose,
  wechatLogin,
} from '../../src/api/account.ts'
import { browser } from './browser.ts'

const phone = '13712345678'
const expired = { status: 410000 }

/**
 * Asks for a code and reads it back from the control route, where texts are filed by purpose and
 * phone, as in `login 13712345678`.
 */
async function sentCode(person: ReturnType<typeof browser>, purpose: SmsPurpose) {
  await person.call(registerVerify, { phone, type: purpose, key: '', code: '' })
  const reply = await person.request('/control/state?place=sms')
  const { data } = (await reply.json()) as { data: Record<string, { code: string }> }
  return data[`${purpose} ${phone}`]!.code
}

test('a first login by SMS registers; its code opens one door once', async () => {
  const person = browser('sms')
  const sms_code = await sentCode(person, 'login')
  // A code sent for a login must not change a password. The refused attempt must not use it up
  // either, since the login below still needs it.
  expect(
    await person.call(registerForget, { phone, sms_code, pwd: 'secret99', confirm_pwd: 'secret99' }),
  ).toMatchObject({
    status: 400,
  })
  const login = await person.call(loginMobile, { phone, sms_code, spread: '' })
  expect(login).toMatchObject({ status: 200, data: { user: { phone } } })
  // The code was spent by the login just before.
  expect(await person.call(loginMobile, { phone, sms_code, spread: '' })).toMatchObject({ status: 400 })

  // `call` sends whatever `token` holds, so the login has no effect on later calls until it is
  // stored here.
  person.token = login.data.token
  expect((await person.call(getUserInfo)).data.uid).toBe(login.data.user.uid)
  expect(JSON.stringify(login)).not.toContain('"own"')
})

test('a login ends with its lifetime', async () => {
  const person = browser('expiry')
  await person.logIn(phone)
  // Serves only to learn the lifetime; the token under test is the one that `logIn` stored. `exp`
  // is used as a span of seconds, not as a date, so the two checks lie a minute before and a
  // minute after the end.
  const { data } = await person.call(loginMobile, { phone, sms_code: '1234', spread: '' })
  await person.post('/control/clock', { ahead: data.exp - 60 })
  expect(await person.call(getUserInfo)).toMatchObject({ status: 200 })
  await person.post('/control/clock', { ahead: data.exp + 60 })
  expect(await person.call(getUserInfo)).toMatchObject(expired)
})

test('a world knows nothing of another', async () => {
  const [one, other] = [browser('one'), browser('other')]
  await one.logIn(phone)
  // Same token, other world cookie: the token itself is good, as the first call proves, and only
  // the world makes the difference.
  other.token = one.token
  expect(await one.call(getUserInfo)).toMatchObject({ status: 200 })
  expect(await other.call(getUserInfo)).toMatchObject(expired)
})

test('a new password takes the place of the old one', async () => {
  const person = browser('password')
  const account = '13800000000'
  expect(await person.call(loginH5, { account, password: 'lumivex123', spread: '' })).toMatchObject({ status: 200 })
  await person.call(registerForget, { phone: account, sms_code: '1234', pwd: 'secret99', confirm_pwd: 'secret99' })
  // Both halves matter: the old password has to stop working, not just the new one start.
  expect(await person.call(loginH5, { account, password: 'lumivex123', spread: '' })).toMatchObject({ status: 400 })
  expect(await person.call(loginH5, { account, password: 'secret99', spread: '' })).toMatchObject({ status: 200 })
})

test('WeChat asks for a phone once; its identity alone lets nobody in', async () => {
  const person = browser('wechat')
  const first = await person.call(wechatLogin, { code: 'from-wechat' })
  // The identity is known but has no phone yet, so the reply carries a `unionid` to send back
  // together with a phone and a code.
  expect(first.status).toBe(470)
  const { unionid } = first.data as unknown as { unionid: string }
  expect(await person.call(wechatLogin, { unionid, phone, sms_code: '1234' })).toMatchObject({ status: 200 })
  // Now that the phone is bound, WeChat's code is enough.
  expect(await person.call(wechatLogin, { code: 'from-wechat' })).toMatchObject({ data: { user: { phone } } })
  // The `unionid` is bound by now, yet a wrong SMS code is still refused.
  expect(await person.call(wechatLogin, { unionid, phone, sms_code: '0000' })).toMatchObject({ status: 400 })
})

test('an address that is too long is refused, not cut', async () => {
  const person = browser('addresses')
  await person.logIn(phone)
  const address = { province: '浙江省', city: '杭州市', district: '西湖区', detail: '文三路 1 号', city_id: 1 }
  // `more` is spread last, so each attempt changes only the fields it names.
  const save = async (more: object) =>
    (await person.call(editAddress, { ...address, real_name: '树', phone, ...more })).status
  // One character over the limit of 30; the detail below is one over 200.
  expect(await save({ real_name: '树'.repeat(31) })).toBe(400)
  expect(await save({ detail: '路'.repeat(201) })).toBe(400)
  // Exactly at both limits. The name is 32 characters long with its spaces, so the spaces around
  // it must not count.
  expect(await save({ real_name: ` ${'树'.repeat(30)} `, detail: '路'.repeat(200) })).toBe(200)
  // Only the last attempt may have left an address behind.
  expect((await person.call(getAddressList)).data.list).toHaveLength(1)
})
