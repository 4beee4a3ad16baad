// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { entriesOf, give, store } from '../../server/core/holdings.ts'
import { PHONES, type User, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { goods } from '../../server/warehouse/seed.ts'
import { editNickname } from '../../src/api/account.ts'
import {
  collectProductBusiness,
  copyOfferUserWeichatId,
  copySellUserWeichatId,
  downPublishProduct,
  getAllPublishProductList,
  getMyCollectList,
  getMyOfferProductList,
  getMyPublishProductList,
  getProductOfferUserList,
  getPublishProductDetail,
  offerProductBusiness,
  publishProduct,
  reachIntention,
  searchProductList,
} from '../../src/api/trading.ts'
import { browser } from './browser.ts'

const WORLD = 'trading'
let world: World
let ann: User
const seller = browser(WORLD)
const fan = browser(WORLD)
const other = browser(WORLD)
const TITLE = '雾城签字卡 求换'
const all = { page: 1, limit: 20 }

// seller is the browser of the person whom ann is on the server, so goods stored for ann directly
// are what seller can offer.
beforeEach(async () => {
  world = resetWorld(WORLD)
  ann = userOfPhone(world, PHONES.buyer)!
  await seller.logIn(PHONES.buyer)
  await fan.logIn(PHONES.secondBuyer) // has no WeChat id yet
  await other.logIn(PHONES.thirdBuyer)
  store(world, ann.uid, goods(world, 500, '雾城签字卡', '13.00'))
})

/**
 * Lists what the seller can still put up; a card that is already in a listing is missing here.
 */
const offered = async () => (await seller.call(searchProductList, { ...all, store_name: '雾城签字卡' })).data
/**
 * As the tests below use it, 0 is waiting for review, 2 is on sale, and -1 is refused or
 * withdrawn.
 */
const mine = async (product_status: 2 | 0 | -1) =>
  (await seller.call(getMyPublishProductList, { ...all, product_title: TITLE, product_status })).data

/**
 * change is spread last, so a test can spoil a single field of an otherwise valid form.
 */
async function publish(change = {}) {
  // The default keeps the destructuring from throwing when nothing is left to offer; the form then
  // carries 0.
  const [{ group_order_id } = { group_order_id: 0 }] = await offered()
  const form = { group_order_id, product_title: TITLE, product_desc: '', product_type: '签字卡', ...change }
  return seller.call(publishProduct, form)
}
/**
 * Goes through the review by the control route, where an empty body approves and refused: true
 * turns down. The reply is shaped so that it can be passed on as the parameters of other calls.
 */
async function onSale() {
  await publish()
  await seller.post('/control/listing', {})
  return { product_business_id: (await mine(2))[0]!.product_business_id }
}

test('two collectors agree, and only then each sees how to reach the other', async () => {
  const listing = await onSale()
  const id = listing.product_business_id
  const want = { ...listing, type: 'offer' } as const
  // An offer needs a WeChat id to hand over later, and fan starts without one.
  expect((await fan.call(offerProductBusiness, want)).message).toContain('微信号未录入')
  await fan.call(editNickname, { type: 'wechat_id', typeValue: 'ashu_cards' })
  expect((await fan.call(offerProductBusiness, want)).status).toBe(200)
  await fan.call(offerProductBusiness, want) // a second tap is the same want
  const rows = (await seller.call(getProductOfferUserList, { ...all, ...listing })).data
  // One name, although fan has offered twice.
  expect(rows.map(({ nickname }) => nickname)).toEqual(['阿树收卡'])
  const business_offer_id = rows[0]!.business_offer_id

  // Before the agreement neither side gets the other's id, and a stranger can't agree in the
  // seller's place.
  expect((await fan.call(copySellUserWeichatId, id)).status).toBe(400)
  expect((await seller.call(copyOfferUserWeichatId, business_offer_id)).status).toBe(400)
  expect((await other.call(reachIntention, { business_offer_id })).status).toBe(400)
  // A single agreement by the seller opens both directions, but not for the third person, who is
  // still refused below.
  await seller.call(reachIntention, { business_offer_id })
  expect((await fan.call(copySellUserWeichatId, id)).message).toBe('xiaoman_cards')
  expect((await seller.call(copyOfferUserWeichatId, business_offer_id)).message).toBe('ashu_cards')
  expect((await other.call(copyOfferUserWeichatId, business_offer_id)).status).toBe(400)
  expect((await other.call(copySellUserWeichatId, id)).status).toBe(400)

  expect((await fan.call(getPublishProductDetail, listing)).data).toMatchObject({ user_status: 2, is_publish_user: 0 })
  const reached = { ...all, product_title: '', is_reach_intention: 1 }
  expect((await fan.call(getMyOfferProductList, reached)).data).toHaveLength(1)
  // Once agreed, the offer can't be taken back, since the ids are already exchanged.
  expect((await fan.call(offerProductBusiness, { ...listing, type: 'cancel' })).status).toBe(400)
})

test('a listing waits for its review, and its goods are offered once', async () => {
  // This title has four characters and is refused, while TITLE with its eight goes through.
  // Neither refusal may use up the only card, or the valid attempt below would have nothing to
  // offer.
  expect((await publish({ product_title: '四个字吧' })).status).toBe(400)
  expect((await publish({ product_type: '没有' })).status).toBe(400)
  expect((await publish()).status).toBe(200)
  // While the review lasts, the card is bound to the listing and the market doesn't show it yet.
  expect(await offered()).toEqual([])
  expect(await mine(0)).toHaveLength(1)
  const market = { ...all, product_title: TITLE, sort: '' }
  expect((await fan.call(getAllPublishProductList, market)).data).toEqual([])
  await seller.post('/control/listing', { refused: true })
  expect((await mine(-1))[0]).toMatchObject({ product_status: 1 })
  // A refusal sets the card free again.
  expect(await offered()).toHaveLength(1)
})

test('what is withdrawn or no longer the publisher’s can’t be had', async () => {
  const first = await onSale()
  expect((await fan.call(downPublishProduct, first)).status).toBe(400)
  expect((await seller.call(downPublishProduct, first)).status).toBe(200)
  // Withdrawing the first listing has released the card, so the same one can be listed again.
  const second = await onSale()
  const { id, product } = entriesOf(world, ann.uid).find(({ product_id }) => product_id === 500)!
  store(world, ann.uid, product) // another copy isn't what was offered
  const friend = userOfPhone(world, PHONES.secondBuyer)!.uid
  // Both listings have to stay closed: first was withdrawn by hand, second loses its goods below.
  const refused = async () => {
    for (const listing of [first, second]) {
      expect((await other.call(offerProductBusiness, { ...listing, type: 'offer' })).message).toBe('商品已下架')
    }
  }
  // Gives away the very entry that was offered. ann still has 500 through the other copy, so a
  // check by product_id alone would wrongly leave the listing open.
  give(world, ann.uid, [{ id, num: 1 }], friend)
  await refused()
  world.ahead += 60
  // Getting the entry back a minute later doesn't revive the listing.
  give(world, friend, [{ id, num: 1 }], ann.uid)
  await refused()
  expect(await mine(-1)).toHaveLength(2)
})

test('favourites stand in the order in which they were kept, the latest first', async () => {
  const sorted = { page: 1, limit: 2, sort: 'product_business_id desc' }
  const [newest, next] = (await fan.call(getAllPublishProductList, sorted)).data
  // A row may be undefined for the compiler, as it comes out of a list; a missing one falls back
  // to newest.
  const keep = (row = newest, type: 'collect' | 'cancel' = 'collect') =>
    fan.call(collectProductBusiness, { product_business_id: row!.product_business_id, type })
  const kept = async () => (await fan.call(getMyCollectList, all)).data.map((row) => row.product_business_id)
  await keep(newest)
  await keep(next)
  // newest has the higher id but was kept first, so an order by id would give the reverse of what
  // is expected here.
  expect(await kept()).toEqual([next!.product_business_id, newest!.product_business_id])
  await keep(next, 'cancel')
  expect(await kept()).toEqual([newest!.product_business_id])
})
