import { onScopeDispose } from 'vue'
import { pause } from '@/utils/time'

const FIRST_PAUSE = 400
const isLost = (error: unknown) => (error as { errMsg?: string } | undefined)?.errMsg === 'request:fail'

/** Asks again when the network has failed, after growing pauses and not for ever, while its page is there. */
export function useRetries(times = 3) {
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })
  return async <T>(ask: () => Promise<T>): Promise<T> => {
    for (let failed = 0; ; failed++) {
      try {
        return await ask()
      } catch (error) {
        if (isGone || failed === times || !isLost(error)) throw error
        await pause(FIRST_PAUSE * 2 ** failed)
      }
    }
  }
}
