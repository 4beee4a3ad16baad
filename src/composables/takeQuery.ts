import { pageUrl } from '@/platform/address'
import { topPage, usePage } from '@/platform/pages'

/** Takes a value out of the page's query and its address, so that neither a reload nor a way back brings it again. */
export function takeQuery(key: string): string | undefined {
  const page = usePage()
  const value = page.query[key]
  if (value === undefined) return undefined
  delete page.query[key]
  if (page === topPage.value) history.replaceState(history.state, '', pageUrl(page.route, page.query))
  return value
}
