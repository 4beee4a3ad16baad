/*
 * Holds `redact` to two duties: passwords, tokens and personal data vanish from objects, nested
 * replies and the query of a URL, while ordinary fields come through unchanged.
 */
import { expect, test } from 'vitest'
import { redact } from '@/services/deviceBridge'

/** What each call really sends; nothing of `secret` may be left in a log. */
test.each([
  ['a login by password', { account: '13800000000', password: 'secret' }],
  ['a login by SMS', { phone: 'secret', sms_code: 'secret', spread: 5 }],
  ['a new password', { pwd: 'secret', confirm_pwd: 'secret' }],
  ['the check of a name', { real_name: 'secret', id_card: 'secret', photo: 'secret', meta_info: '{}' }],
  ['logins of others', { unionid: 'secret', identity_token: 'secret', openid: 'secret', access_token: 'secret' }],
  ['an address', { real_name: 'secret', detail: 'secret', user_address: 'secret', addressInfo: { city: 'secret' } }],
  ['the headers', { 'X-Token': 'Bearer secret' }],
  ['a reply, deep inside', { data: [{ user: { phone: 'secret' }, trtc_user_sig: 'secret' }] }],
  ['an address', 'https://api.example/api/x?id=1&token=secret&phone=secret'],
])('%s', (_, value) => {
  // The whole result is serialised, so a leak at any depth fails. The number in the pattern is for
  // `account`, whose value is not the marker word.
  expect(JSON.stringify(redact(value))).not.toMatch(/secret|13800000000/)
})

test('the rest stays readable', () => {
  // `type` and `id` in a query have to survive, unlike `token` and `phone` above.
  const harmless = { page: 1, keyword: '科比', list: [{ store_name: 'Prizm' }], none: null, url: '/x?id=1&type=2' }
  expect(redact(harmless)).toEqual(harmless)
})
