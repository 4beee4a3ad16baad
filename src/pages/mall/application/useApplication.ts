import { reactive, watch } from 'vue'
import type { Id } from '@/api/endpoint'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { uid } from '@/store/app'
import { parseJson, sameId } from '@/utils/values'

const HOUR = 3600
interface Choice {
  text: string
  value: Id
}
const empty = () => ({
  enterprise_name: '',
  user_name: '',
  phone: '',
  yanzhengma: '',
  images: [] as string[],
  category: undefined as Choice | undefined,
  type: undefined as Choice | undefined,
})
type Form = ReturnType<typeof empty>

/**
 * What somebody who wants to sell has entered. Some phones close the app while its user reads the code, and a login can
 * end: it stays for an hour, or until he `forget`s it.
 */
export function useApplication() {
  const kept = parseJson<{ uid: Id; form: Partial<Form> }>(cache.get(KEYS.APPLICATION))
  const form: Form = reactive({ ...empty(), ...(sameId(kept?.uid, uid.value) && kept?.form) })
  watch(form, () => cache.set(KEYS.APPLICATION, { uid: uid.value, form: { ...form, yanzhengma: '' } }, HOUR))
  return { form, forget: () => cache.clear(KEYS.APPLICATION) }
}
