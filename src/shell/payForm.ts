import { KEYS } from '../config/keys'
import { parseQuery } from '../platform/address'
import { cache } from '../platform/cache'
import { payForm } from './payFormOf'

/**
 * A page of its own: takes the server's payment form out of its address and sends it to the payment provider. Anybody can
 * write such an address, so it must carry the form that the app has been given last.
 */
const { htmls } = parseQuery(location.search.slice(1))
const isGiven = htmls !== undefined && htmls === cache.get(KEYS.PAY_FORM)
const form = isGiven && payForm(location.search.slice(7), document)
if (form) {
  document.getElementById('htmls')!.append(form)
  HTMLFormElement.prototype.submit.call(form) // banks name a field "submit", which hides the form's own method
} else alert('未解析到Htmls参数')
