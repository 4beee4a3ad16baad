import { spread } from '@/api/service'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { isLogin } from '@/store/app'

/** Remembers who has invited the user. The next login tells the server; somebody who is logged in tells it now. */
export function spreadBind(inviter: number | string | undefined): void {
  if (!inviter) return
  cache.set(KEYS.SPREAD, inviter)
  silenceBindingSpread()
}

/** Binds the inviter of an earlier visit, without a word about it. */
export function silenceBindingSpread(): void {
  const inviter = cache.get<number | string>(KEYS.SPREAD)
  if (inviter && isLogin.value) void spread(inviter).catch(() => {})
}
