/*
 * Lets one editor tick winning keys and keeps the choice in local storage through resultDraft. The
 * pages of keys come from the server, while `chosen` is the source for marks, count and the tab of
 * chosen keys. Each tick replaces the array, because a shallow ref only notices a new one, and
 * writes it to the working copy.
 */
import { computed, ref, shallowRef } from 'vue'
import { type CardKey, type ChecklistQuery, getOpenCardKaMiApi } from '@/api/breaks'
import { usePagedList } from '@/composables/usePagedList'
import { toast } from '@/platform/dialogs'
import { sameId } from '@/utils/values'
import type { KeyFilter, KeySource } from './keyLists'
import { chosenKey, chosenKeys, enteredKeys, keepChosen, resumeDraft, saveDraft } from './resultDraft'
import type { Entry } from './useEntry'

const NOTHING = '需选择卡密'

/** The winning keys that one editor chooses alone; the choice lies on this device. */
export function useOwnKeys(entry: Entry, filter: KeyFilter, isResumed: boolean): KeySource & { save: () => void } {
  const { product_id, isLuckyBox } = entry
  // This must run before the choice is read below, as it copies the draft over the working copy.
  if (isResumed) resumeDraft(product_id)
  const kept = chosenKeys()
  // For a changed report the published winners are the starting choice, but only while the working
  // copy is empty; a choice already under way wins.
  const published = entry.is_first === 2 ? enteredKeys().filter(({ secret_name }) => secret_name) : []
  const chosen = shallowRef(kept.length ? kept : published.map((key) => chosenKey(key as CardKey, isLuckyBox)))

  const list = usePagedList<CardKey>({
    limit: 20,
    load: async (page, limit) => {
      const query: ChecklistQuery = { ...filter.query(), product_id, page, limit }
      return (await getOpenCardKaMiApi(query, isLuckyBox ? 1 : 0)).data
    },
  })
  /** What was chosen when its tab opened: a key that is taken out there stays in sight. */
  const shown = ref<CardKey[]>()
  // Ids are compared as text, so 7 and '7' count as the same key.
  const ids = computed(() => new Set(chosen.value.map(({ secret_id }) => String(secret_id))))
  const isChosen = ({ secret_id }: CardKey) => ids.value.has(String(secret_id))

  return {
    list,
    rows: computed(() => shown.value ?? list.rows.value),
    count: computed(() => chosen.value.length),
    holder: (key) => (isChosen(key) ? 'me' : undefined),
    restart() {
      // A copy of the choice serves as the rows of the chosen tab, so no request is needed there.
      // Leaving the tab clears it and loads the list again.
      shown.value = filter.onlyChosen() ? [...chosen.value] : undefined
      if (!shown.value) void list.restart()
    },
    async toggle(key) {
      chosen.value = isChosen(key)
        ? chosen.value.filter(({ secret_id }) => !sameId(secret_id, key.secret_id))
        : [...chosen.value, chosenKey(key, isLuckyBox)]
      keepChosen(chosen.value)
    },
    async isReady() {
      if (!chosen.value.length) void toast(NOTHING)
      else keepChosen(chosen.value)
      return chosen.value.length > 0
    },
    save() {
      if (!chosen.value.length) return void toast(NOTHING)
      // The order counts: `saveDraft` copies what lies in storage, not what is in memory.
      keepChosen(chosen.value)
      saveDraft(product_id)
      void toast('保存成功！')
    },
  }
}
