import { ref, shallowRef } from 'vue'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { newestOnly } from '@/utils/newest'
import { failureText } from '@/utils/values'

/**
 * The record that a page is about. When it can't be had, a `LoadFailed` takes its place with `problem`; once it is there,
 * it stays, and a failure to load it again is only told. `hasPreview`: the page shows something of it meanwhile.
 */
export function useRecord<T>(ask: () => Promise<T>, hasPreview = false) {
  const record = shallowRef<T>()
  const problem = ref('')
  const begin = newestOnly()

  /** A reply that comes later than that to a newer request is dropped. */
  async function load() {
    const isNewest = begin()
    problem.value = ''
    try {
      const reply = await (record.value === undefined && !hasPreview ? whileLoading(ask, undefined, false) : ask())
      if (isNewest()) record.value = reply
    } catch (error) {
      if (!isNewest()) return
      if (record.value === undefined) problem.value = failureText(error)
      else tellFailure(error)
    }
  }
  /** Takes it anew behind what the user does or reads: nobody hears of a failure, the old record stays. */
  async function renew() {
    if (record.value === undefined) return load()
    const isNewest = begin()
    const reply = await ask().catch(() => undefined)
    if (reply !== undefined && isNewest()) record.value = reply
  }
  return { record, problem, load, renew }
}
