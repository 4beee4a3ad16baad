import { toast, whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { useOnce } from './useOnce'

interface Options<A extends unknown[]> {
  /** What is missing, in words for the user; then nothing is sent. */
  problem?: (...args: A) => string | undefined
  /** Covers the screen until it is done: with these words, or the usual ones. */
  mask?: string | true
  /** What to say of a failure that has no words of its own. */
  fallback?: string
}

/** For buttons that send something: takes one tap at a time, and tells what is missing or has failed. */
export function useSend<A extends unknown[]>(
  send: (...args: A) => Promise<unknown>,
  { problem, mask, fallback }: Options<A> = {},
) {
  return useOnce(async (...args: A) => {
    const found = problem?.(...args)
    if (found) return void toast(found)
    try {
      await (mask ? whileLoading(() => send(...args), mask === true ? undefined : mask) : send(...args))
    } catch (error) {
      tellFailure(error, fallback)
    }
  })
}
