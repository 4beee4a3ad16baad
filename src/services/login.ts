import { type LoginReply, pushBindCid } from '@/api/account'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { switchTab } from '@/platform/pages'
import { commit, keptUid } from '@/store/app'
import { belongings } from './belongings'
import { bilibiliAVDActivaty } from './deviceBridge'

export const LOGIN_PAGE = 'pages/users/login/index'
export const HOME = 'pages/home/home'

/** Every way of logging in ends here. */
export function keepLogin({ token, exp, user }: LoginReply): void {
  const before = keptUid() // whoever has logged in meanwhile in another window
  const uid = Number(user.uid)
  if (before !== null && before !== uid) belongings.putAside(before)
  commit.LOGIN({ token, time: Number(exp) })
  commit.SETUID(uid)
  belongings.takeUp(uid)
  commit.UPDATE_USERINFO(user)
  void pushBindCid(cache.get(KEYS.CLIENT_ID) ?? '')?.catch(() => {})
}

/** A login with the phone's own number always leads to the home tab. */
export async function enterByOwnNumber(reply: LoginReply): Promise<void> {
  keepLogin(reply)
  cache.clear(KEYS.BACK_URL)
  await switchTab(HOME)
  void bilibiliAVDActivaty('APP_FIRST_ACTIVE', reply.user.uid)
}
