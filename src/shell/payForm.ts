import { payForm } from './payFormOf'

/** A page of its own: takes the server's payment form out of its address and sends it to the payment provider. */
const form = location.search.startsWith('?htmls=') && payForm(location.search.slice(7), document)
if (form) {
  document.getElementById('htmls')!.append(form)
  HTMLFormElement.prototype.submit.call(form) // banks name a field "submit", which hides the form's own method
} else alert('未解析到Htmls参数')
