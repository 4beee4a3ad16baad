import { createExtractApi, withdrawListtApi } from '@/api/service'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { uid } from '@/store/app'

/**
 * A request for money goes out once. When its reply is lost or is an error, nobody knows whether it was filed: what was the
 * newest record before is remembered, and a newer one tells that it was.
 */
interface Filing {
  uid: number | null
  price: string
  newest: string
}
const KEY = 'cash_out_filing'

async function newestRecord(): Promise<string> {
  const [row] = (await withdrawListtApi({ page: 1, limit: 20 })).data.list ?? []
  return row ? `${row.create_time} ${row.extract_price}` : ''
}

/** Whether an earlier try, for this amount or any, has reached the server after all. */
export async function wasFiled(price?: string): Promise<boolean> {
  const last = getStorage<Filing>(KEY)
  if (last?.uid !== uid.value) return false
  const isFiled = (await newestRecord()) !== last.newest
  removeStorage(KEY)
  return isFiled && (price === undefined || last.price === price)
}

type Request = Parameters<typeof createExtractApi>[0]
export async function file(request: Omit<Request, 'extract_apply_type' | 'extract_type'>): Promise<void> {
  const price = String(request.extract_price)
  setStorage(KEY, { uid: uid.value, price, newest: await newestRecord() } satisfies Filing)
  await createExtractApi({ extract_apply_type: 2, extract_type: 1, ...request })
  removeStorage(KEY)
}
