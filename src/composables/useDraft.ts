import { reactive, watch } from 'vue'
import { personalNotes } from '@/services/personalNotes'

const HOUR = 3_600_000
const drafts = personalNotes<{ form: object }>('drafts', HOUR)

/**
 * What somebody enters into a long form. Some phones close the app while its user reads a code or chooses a picture, and a
 * login can end: it stays for an hour, or until he `forget`s it, and begins anew when the form is emptied. `secret` fields are
 * never kept.
 */
export function useDraft<T extends object>(name: string, empty: T, secret: (keyof T)[] = []) {
  const form = reactive({ ...empty, ...drafts.find(name)?.form }) as T
  let isOver = false
  const nothing = JSON.stringify(empty)
  watch(form, () => {
    if (JSON.stringify(form) === nothing) {
      isOver = false
      return drafts.drop(name)
    }
    if (isOver) return
    const kept = Object.entries(form).filter(([field]) => !secret.includes(field as keyof T))
    drafts.keep(name, { form: Object.fromEntries(kept) })
  })
  return {
    form,
    forget() {
      isOver = true
      drafts.drop(name)
    },
  }
}
