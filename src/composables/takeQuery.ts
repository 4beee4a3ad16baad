import { keepAddress, usePage } from '@/platform/pages'

/** Takes a value out of the page's query and its address, so that neither a reload nor a way back brings it again. */
export function takeQuery(key: string): string | undefined {
  const page = usePage()
  const value = page.query[key]
  if (value === undefined) return undefined
  delete page.query[key]
  keepAddress(page)
  return value
}
