import { secondsTo } from './clock.ts'
import { control } from './control.ts'
import { yuan } from './money.ts'
import { about, findOrder, newPage, type Order, receivePayment } from './orders.ts'
import { CHANNELS, type Channel } from './payChannels.ts'
import { site } from './site.ts'
import { slice, type World } from './world.ts'

/**
 * The outside payment: a page of its own that takes the buyer's answer. Its address carries a secret, so nobody can pay
 * or forge by guessing numbers, and its one answer is all that makes an order paid.
 */

const escaped = (text: string) => text.replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`)

/**
 * How the providers behave:
 *
 *     POST /control/provider { channel?, late?, frames? }
 *
 * `channel` names the field by which replies lead to the payment (see payChannels.ts), whatever the buyer chose; a payment
 * reaches the server `late` seconds after the buyer made it; with `frames` false the page refuses to be framed.
 */
const provider = slice('provider', (): { channel: Channel | ''; late: number; frames: boolean } => ({
  channel: '',
  late: 0,
  frames: true,
}))

control('provider', ({ world }, { channel = '', late = 0, frames = true }) => {
  if (channel !== '' && !Object.hasOwn(CHANNELS, String(channel))) {
    throw new Error(`Channels: ${Object.keys(CHANNELS).join(', ')}`)
  }
  Object.assign(provider(world), { channel, late: Number(late), frames: Boolean(frames) })
})

/** Channels that answer with a form to send, as some banks do; all others have an address to open. */
const BY_FORM = /html|form|bank/i

/** What the app needs to lead a buyer to the payment of an order. */
export function launch(world: World, order: Order, paytype: string, origin: string) {
  order.channel = paytype
  if (order.page.answer) order.page = newPage()
  const address = `${origin}/pay/${order.group_order_id}`
  const { secret } = order.page
  const channel = provider(world).channel || (BY_FORM.test(paytype) ? 'payhtml' : 'payurl')
  const form = `<form id="pay_form" name="pay_form" method="post" action="${escaped(address)}"><input type="hidden" name="k" value="${secret}"></form>`
  return {
    order_id: order.group_order_id,
    pay_price: yuan(order.pay),
    paytype,
    ...CHANNELS[channel]({ order, form, address: `${address}?k=${secret}` }),
  }
}

site.use('/pay/*', async (context, next) => {
  await next()
  if (!provider(context.var.world).frames) context.header('x-frame-options', 'DENY')
})

site.get('/pay/:id', (context) => {
  const order = opened(context.var.world, context.req.param('id'), context.req.query('k'))
  return context.html(
    order ? page(context.var.world, order) : notice('付款链接已失效', '请回到 Lumivex 重新发起支付。'),
    order ? 200 : 404,
  )
})

site.post('/pay/:id', async (context) => {
  const world = context.var.world
  const { k, answer } = await context.req.parseBody()
  const order = opened(world, context.req.param('id'), k)
  if (!order) return context.html(notice('付款链接已失效', '请回到 Lumivex 重新发起支付。'), 403)
  if (answer === 'paid' || answer === 'cancelled') take(world, order, answer)
  return context.redirect(`/pay/${order.group_order_id}?k=${order.page.secret}`, 303)
})

function opened(world: World, id: string, secret: unknown): Order | undefined {
  const order = findOrder(world, id)
  return order && typeof secret === 'string' && secret === order.page.secret ? order : undefined
}

function take(world: World, order: Order, answer: 'paid' | 'cancelled'): void {
  if (order.page.answer || order.state !== 'unpaid') return
  order.page.answer = answer
  if (answer === 'cancelled') return
  const { late } = provider(world)
  if (late) order.arrives ??= world.now() + late * 1000
  else receivePayment(world, order)
}

function page(world: World, order: Order): string {
  const { shop, title, num, thanks = '请回到 Lumivex 查看订单。' } = about(world, order)
  if (order.arrives && order.state !== 'unpaid') return notice('付款将退回', '订单已支付或已关闭，这笔付款会原路退回。')
  if (order.state === 'paid') return notice('支付成功', thanks, 'good')
  if (order.state !== 'unpaid') return notice('订单已关闭', '本次没有扣款。请回到 Lumivex 重新下单。')
  if (order.page.answer === 'paid') return notice('支付处理中', '付款结果稍后会显示在 Lumivex 的订单里。')
  if (order.page.answer) return notice('已取消支付', '订单仍为您保留，请在剩余时间内完成支付。')
  const minutes = Math.ceil(secondsTo(world, order.payUntil) / 60)
  return frame(
    '收银台',
    `<p class="shop">${escaped(shop)}</p>
    <p class="amount"><small>¥</small>${yuan(order.pay)}</p>
    <dl><dt>商品</dt><dd>${escaped(title)}</dd><dt>数量</dt><dd>${num} 份</dd><dt>订单号</dt><dd>${order.order_sn}</dd></dl>
    <p class="hint">请在 ${minutes} 分钟内完成支付</p>
    <form method="post" action="/pay/${order.group_order_id}">
      <input type="hidden" name="k" value="${order.page.secret}">
      <button name="answer" value="paid">已支付</button>
      <button name="answer" value="cancelled" class="plain">取消支付</button>
    </form>`,
  )
}

/** A tab that the app opened closes itself; inside the app's own frame the app takes the page away. */
const notice = (title: string, text: string, look = '') =>
  frame(
    title,
    `<div class="mark ${look}"></div><h1>${title}</h1><p class="hint">${text}</p>
    <button id="back" hidden onclick="window.close(); setTimeout(() => { location.href = '/' }, 300)">返回 Lumivex</button>
    <script>document.getElementById('back').hidden = window.parent !== window</script>`,
  )

const frame = (title: string, content: string) => `<!doctype html>
<html lang="zh-CN"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>${title}</title>
<style>
*{box-sizing:border-box;margin:0}
body{min-height:100vh;display:grid;place-items:center;padding:24px;background:#eef1f5;color:#1c1f26;font:16px/1.5 system-ui,"PingFang SC","Noto Sans CJK SC",sans-serif}
main{width:100%;max-width:400px;padding:32px 24px 24px;border-radius:20px;background:#fff;box-shadow:0 12px 40px rgb(28 31 38/.08);text-align:center}
h1{font-size:22px}.shop{color:#667085}.amount{margin:4px 0 24px;font-size:46px;font-weight:700;letter-spacing:-1px;font-variant-numeric:tabular-nums}.amount small{margin-right:4px;font-size:24px}
dl{display:grid;grid-template-columns:64px 1fr;gap:10px;padding:16px 0;border-top:1px solid #e8ebf0;text-align:left;font-size:14px}dt{color:#667085}dd{margin:0;overflow-wrap:anywhere;text-align:right}
.hint{margin:8px 0 20px;color:#667085;font-size:14px}
button{display:block;width:100%;min-height:50px;margin-top:12px;border:0;border-radius:25px;background:#1668e3;color:#fff;font-family:inherit;font-size:17px;font-weight:600;cursor:pointer}
button[hidden]{display:none}button.plain{background:#eef1f5;color:#475467}button:active{opacity:.8}
.mark{width:64px;height:64px;margin:0 auto 16px;border-radius:50%;background:#98a2b3;position:relative}.mark:after{content:"";position:absolute;left:29px;top:16px;width:6px;height:32px;border-radius:3px;background:#fff}
.mark.good{background:#12a150}.mark.good:after{left:25px;top:14px;width:14px;height:28px;border:solid #fff;border-width:0 5px 5px 0;border-radius:0;background:none;transform:rotate(45deg)}
</style></head><body><main>${content}</main></body></html>`
