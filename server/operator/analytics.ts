/*
 * Collects what the app posts under /pa/log/ in the world's `events`, with the rest of the path as
 * the action. A body that can't be read as JSON is refused and stores nothing.
 */
import { site } from '../core/site.ts'
import { slice } from '../core/world.ts'

/** What the app reported, oldest first, for tests to look at. */
export const events = slice('events', (): { action: string; record: unknown }[] => [])
const MOST = 2000

site.post('/pa/log/*', async (context) => {
  const list = events(context.var.world)
  const record: unknown = await context.req.json().catch(() => undefined)
  if (!record) return context.json({ status: 400, message: 'No record', data: null })
  list.push({ action: context.req.path.slice('/pa/log/'.length), record })
  // At 2001 entries this drops the oldest one. Below the limit the count is negative and `splice`
  // removes nothing.
  list.splice(0, list.length - MOST)
  return context.json({ status: 200, message: 'success', data: null })
})
