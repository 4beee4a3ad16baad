/*
 * Answers what viewers ask beside a live or recording: the card secrets they have bought in a
 * break, the other breaks its shop has on sale, and a text that names a chicken box. That text and
 * its reader belong together: one writes the product id between two `#`, the other finds the box
 * by it.
 */
import { analyzesPassphrase, generateBoardWord } from '../../src/api/breaks.ts'
import { myOpenCardSecret, openCardOtherSell } from '../../src/api/live.ts'
import { drawCard } from '../breaks/home.ts'
import { STATUS } from '../breaks/records.ts'
import { breakOf, breaks, orders } from '../breaks/state.ts'
import { stockOf } from '../breaks/stock.ts'
import { cardKey, keysOf, on, priceText } from '../breaks/views.ts'
import { boxOf } from '../chicken/state.ts'
import { configuration } from '../core/config.ts'
import { answer, notMine, said } from '../core/endpoints.ts'
import { followers, merchantOf } from '../core/merchants.ts'
import { findOffer } from '../draws/sales.ts'

/** What the panels over a live or a recording show. */

type Break = ReturnType<typeof breakOf>
const roomProduct = (product: Break) => ({
  name: product.name,
  banner: [product.image],
  random_tag: product.tag,
  specifications: product.packing,
  price: priceText(product),
})

// Secrets come from the user's paid orders for this break alone; an order may hold several keys,
// so they are flattened into one list. The comparison uses the id of the break that was found, not
// the raw one from the request.
answer(myOpenCardSecret, ({ world, user }, { product_id, secret_name }) => {
  const product = breakOf(world, product_id)
  const { logo, name } = merchantOf(world, product)
  const paid = orders
    .all(world)
    .filter((order) => order.uid === user.uid && order.state === 'paid' && order.product_id === product.product_id)
  const keys = paid.flatMap((order) => keysOf(product, order)).map((key) => cardKey(product, key).secret_name)
  // `secret_count` covers all keys of the user, while `my_secrets` holds those that match the
  // search, whatever the case of the letters.
  return {
    mer_info: { logo, name },
    product: { ...roomProduct(product), secret_count: keys.length },
    my_secrets: keys.filter((key) => key.toLowerCase().includes(String(secret_name ?? '').toLowerCase())),
  }
})

// Guests may ask too, so `user` can be undefined when the shop's followers are looked up.
answer(openCardOtherSell, { guest: true }, ({ world, user }, id) => {
  const product = breakOf(world, id)
  const { mer_id, logo, name } = merchantOf(world, product)
  const others = breaks(world).filter(
    (other) => other.mer_id === mer_id && other !== product && other.status === STATUS.onSale,
  )
  return {
    mer_info: { mer_id, logo, name, attention_status: on(followers.has(world, user?.uid, mer_id)) },
    other_product_infos: others.map((other) => {
      // The panel wants the number sold, not the number left: with 30 in total and 12 left it gets
      // 18.
      const { total, left } = stockOf(world, other)
      const { product_id, product_type } = other
      return { ...roomProduct(other), product_id, product_type, secret_number: total, secret_buy_number: total - left }
    }),
  }
})

/** A text that leads whoever copies it to the box. */
answer(generateBoardWord, { guest: true }, ({ world }, id) => {
  const box = boxOf(world, id)
  if (!box) throw notMine('商品已下架')
  return said(`「${box.name}」#${box.product_id}# ${configuration(world).mall_system_tip.JTFXKLM}`)
})
answer(analyzesPassphrase, { guest: true }, ({ world }, { wordValue }) => {
  // Takes the digits of the first `#…#` pair, so `#57#` gives '57'. Text without such a pair hands
  // undefined to `findOffer`.
  const box = findOffer(world, /#(\d+)#/.exec(String(wordValue))?.[1])
  if (!box) throw notMine('口令已失效')
  return drawCard(world, box)
})
