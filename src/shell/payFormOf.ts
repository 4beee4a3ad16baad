import { parseUrl } from '../platform/address'

/**
 * The text comes from the page's address, which anybody can write, so nothing of it is run or shown: it is read inertly,
 * and only the address, the method and the named fields of its form go into a new one.
 */
export function payForm(encoded: string, page: Document): HTMLFormElement | undefined {
  const text = new DOMParser().parseFromString(decoded(encoded), 'text/html')
  const given = text.querySelector<HTMLFormElement>('form[name="pay_form"], form#pay_form')
  const address = given?.getAttribute('action') ?? ''
  const url = parseUrl(address, page.baseURI)
  if (!given || !address || !url) return undefined
  const isOwn = url.origin === new URL(page.baseURI).origin
  if (url.protocol !== 'https:' && !isOwn) return undefined

  const form = page.createElement('form')
  form.action = url.href
  form.method = given.getAttribute('method')?.toLowerCase() === 'get' ? 'get' : 'post'
  for (const [name, value] of new FormData(given)) {
    const copy = page.createElement('input')
    copy.type = 'hidden'
    copy.name = name
    copy.value = String(value)
    form.append(copy)
  }
  return form
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return ''
  }
}
