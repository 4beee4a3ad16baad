import { shallowRef } from 'vue'
import { getMySecretApi, type KeyResult, updateMySecretApi } from '@/api/console'
import type { Id } from '@/api/endpoint'
import { whileLoading } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { sameId } from '@/utils/values'
import { keepEntered, resultRows } from './resultDraft'
import type { Entry } from './useEntry'

/** Keys as the server has them: `image` may be missing where nobody has taken photos yet. */
export const readKeys = <T extends Pick<KeyResult, 'image'>>(keys?: T[]): T[] =>
  (keys ?? []).map((key) => ({ ...key, image: key.image ?? [] }))

type Change = Partial<Pick<KeyResult, 'image' | 'is_good_card'>>

/**
 * The winning keys with their photos. Alone, each change is kept on this device at once; with several editors each one
 * sees his own keys, and each change goes to the server.
 */
export function useResultRows({ product_id, isShared, type }: Entry) {
  const rows = shallowRef<KeyResult[]>(isShared ? [] : resultRows())
  const rowOf = (id: Id) => rows.value.find(({ secret_id }) => sameId(secret_id, id))

  /** Changes that have not reached the server: they stay in sight, and go along with the next one. */
  const unsent = new Map<Id, KeyResult>()
  async function sync() {
    const failures: unknown[] = []
    for (const row of unsent.values()) {
      const { secret_id, image, is_good_card } = row
      await updateMySecretApi({ secret_id, is_good_card, image, type }).then(
        () => unsent.get(secret_id) === row && unsent.delete(secret_id),
        (error) => failures.push(error),
      )
    }
    const { data } = await getMySecretApi({ product_id, type })
    rows.value = readKeys(data).map((row) => unsent.get(row.secret_id) ?? row)
    for (const id of unsent.keys()) if (!rowOf(id)) unsent.delete(id) // a colleague has released the key
    if (failures.length) throw failures[0]
  }
  /** One after the other: a list of photos takes the place of the former one. */
  let last = Promise.resolve()
  const inTurn = (task: () => Promise<void>) => {
    last = last.then(() => whileLoading(task)).catch(tellFailure)
    return last
  }
  if (isShared) onShow(() => inTurn(sync))

  /** A key that somebody released meanwhile is no longer there, and gets nothing. */
  function change(id: Id, changed: Change) {
    const row = rowOf(id)
    if (!row) return
    const next = { ...row, ...changed }
    rows.value = rows.value.map((one) => (one === row ? next : one))
    if (!isShared) return keepEntered(rows.value)
    unsent.set(id, next)
    void inTurn(sync)
  }

  return {
    rows,
    change,
    /** Whether the server has all that others are about to see; what is missing is sent again. */
    async isStored() {
      if (unsent.size) await inTurn(sync)
      return !unsent.size
    },
    addPhoto: (id: Id, photo: string) => change(id, { image: [...(rowOf(id)?.image ?? []), photo] }),
  }
}
