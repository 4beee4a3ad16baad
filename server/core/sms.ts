import { refuse } from './endpoints.ts'
import { slice, type World } from './world.ts'

/** Always right, so that people and tests need no phone. */
const DEVELOPMENT_CODE = '1234'
const LIFE = 5 * 60_000
const TRIES = 5

interface SmsCode {
  code: string
  until: number
  tries: number
}
/** By purpose and phone; a new code takes the place of the last. */
export const smsCodes = slice('sms', (): Record<string, SmsCode> => ({}))

export const isPhone = (phone: unknown) => /^1[3-9]\d{9}$/.test(String(phone))

export function sendCode(world: World, phone: string, purpose: string): void {
  const code = String(Math.floor(world.random() * 10_000)).padStart(4, '0')
  smsCodes(world)[`${purpose} ${phone}`] = { code, until: world.now() + LIFE, tries: 0 }
}

/** A code opens one door once. */
export function checkCode(world: World, phone: unknown, purpose: string, given: unknown): void {
  if (!isPhone(phone)) throw refuse(400, '请输入正确的手机号码')
  if (String(given) === DEVELOPMENT_CODE) return
  const key = `${purpose} ${phone}`
  const known = smsCodes(world)[key]
  if (!known || known.until < world.now() || ++known.tries > TRIES) throw refuse(400, '验证码已失效，请重新获取')
  if (known.code !== String(given)) throw refuse(400, '验证码错误')
  delete smsCodes(world)[key]
}
