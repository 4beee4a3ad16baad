import { createExtractApi, withdrawListtApi } from '@/api/service'
import { hasNoReply } from '@/platform/http'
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
  /** Until then a request without any reply may still be filed. */
  open: number
}
const KEY = 'cash_out_filing'
const MINUTE = 60_000
export const FILED_BEFORE = '上次提现已提交，请在提现记录中查看'

async function newestRecord(): Promise<string> {
  const [row] = (await withdrawListtApi({ page: 1, limit: 20 })).data.list ?? []
  return row ? `${row.create_time} ${row.extract_price}` : ''
}

/** The amount of an earlier try that has reached the server after all; told once. While nobody can know, it fails. */
export async function filedBefore(): Promise<string | undefined> {
  const last = getStorage<Filing>(KEY)
  if (last?.uid !== uid.value) return undefined
  const isFiled = (await newestRecord()) !== last.newest
  if (!isFiled && Date.now() < last.open) throw '上次提现还在确认中，请一分钟后再试'
  removeStorage(KEY)
  return isFiled ? last.price : undefined
}

type Request = Parameters<typeof createExtractApi>[0]
export async function file(request: Omit<Request, 'extract_apply_type' | 'extract_type'>): Promise<void> {
  const price = String(request.extract_price)
  const filing: Filing = { uid: uid.value, price, newest: await newestRecord(), open: Date.now() + MINUTE }
  setStorage(KEY, filing)
  try {
    await createExtractApi({ extract_apply_type: 2, extract_type: 1, ...request })
  } catch (error) {
    setStorage(KEY, { ...filing, open: hasNoReply(error) ? Date.now() + MINUTE : 0 })
    throw error
  }
  removeStorage(KEY)
}
