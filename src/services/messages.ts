import { messageHome } from '@/api/service'

/** Whether a message of any kind waits to be read. */
export async function hasUnread(): Promise<boolean> {
  const { data } = await messageHome()
  return [data.system, data.active, data.logistics].some((group) => Number(group?.unread_num) > 0)
}
