/*
 * Takes goods from a user's holdings to the market and off it again. tradable decides what can be
 * offered, both for the search and, once more, when something is published. A new listing starts
 * in review with published at 0; the control call then moves all that wait to published or
 * refused, and the publisher can later take a published one down.
 */
import { LISTING_STATUS } from '../../src/api/codes.ts'
import { downPublishProduct, publishProduct, searchProductList } from '../../src/api/trading.ts'
import { control } from '../core/control.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { entriesOf } from '../core/holdings.ts'
import { paged } from '../core/lists.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { listings, own, published, stateOf, TYPES } from './listings.ts'

/** From somebody's goods to a listing: in the warehouse or sent home, but offered only once at a time. */
function tradable(world: World, user: User) {
  // Review and published both block an entry. Once its listing is refused or down, the entry can
  // be offered again.
  const open = Object.values(listings(world)).filter((listing) =>
    ([LISTING_STATUS.review, LISTING_STATUS.published] as number[]).includes(stateOf(world, listing)),
  )
  return [...entriesOf(world, user.uid), ...entriesOf(world, user.uid, 'shipped')].filter(
    ({ id }) => !open.some(({ holding }) => holding === id),
  )
}

answer(searchProductList, ({ world, user }, { store_name, ...query }) => {
  const word = String(store_name ?? '')
    .trim()
    .toLowerCase()
  const rows = tradable(world, user).filter(({ product }) => product.store_name.toLowerCase().includes(word))
  return paged(rows, query, 20).map(({ id, product: { image, store_name, mer_logo, mer_show_name } }) => ({
    group_order_id: id,
    image,
    store_name,
    mer_logo,
    mer_show_name,
  }))
})

const [SHORTEST, LONGEST, LONGEST_DESC] = [5, 50, 200]

answer(publishProduct, ({ world, user }, { group_order_id, product_title, product_desc, product_type }) => {
  const [title, desc] = [String(product_title ?? ''), String(product_desc ?? '')]
  if (!user.wechat_id) throw refuse(400, '微信号未录入')
  // Both ends are allowed: 5 and 50 characters pass, 4 and 51 do not. A missing title becomes an
  // empty string and is refused here.
  if (title.length < SHORTEST || title.length > LONGEST) throw refuse(400, '商品名称为5到50个字')
  if (desc.length > LONGEST_DESC) throw refuse(400, '卖家留言最多200个字')
  if (!Object.hasOwn(TYPES, product_type)) throw refuse(400, '请选择商品分类')
  // Looked up among the tradable goods again, since the entry may have been listed or have left
  // the user after the search.
  const entry = tradable(world, user).find(({ id }) => id === Number(group_order_id))
  if (!entry) throw refuse(400, '该商品已发布或已不在您名下')
  const { image, mer_show_name: source } = entry.product
  const id = world.id('listing')
  listings(world)[id] = {
    ...{
      id,
      uid: user.uid,
      holding: entry.id,
      product_id: Number(entry.product_id),
      image,
      source,
      title,
      desc,
      type: product_type,
    },
    state: LISTING_STATUS.review,
    created: world.now(),
    published: 0,
  }
  return said('提交成功，请等待审核')
})

answer(downPublishProduct, ({ world, user }, { product_business_id }) => {
  // published throws unless the listing is on the market, so one in review can't be taken down
  // here. Both helpers hand back the stored object, so setting its state changes the world itself.
  own(published(world, product_business_id), user).state = LISTING_STATUS.down
})

/** POST /control/listing { refused? }: all that waits for the operator's review passes, or is refused. */
control('listing', ({ world }, { refused }) => {
  // Goes by the stored state, not stateOf: a listing whose goods have left meanwhile is passed
  // too, but still shows as down.
  const waiting = Object.values(listings(world)).filter(({ state }) => state === LISTING_STATUS.review)
  for (const listing of waiting) {
    Object.assign(listing, {
      state: refused ? LISTING_STATUS.refused : LISTING_STATUS.published,
      published: world.now(),
    })
  }
  return waiting.map(({ id }) => id)
})
