// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import type { Break } from '../../server/breaks/records.ts'
import { breaks } from '../../server/breaks/state.ts'
import { balance } from '../../server/core/money.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World, worldOf } from '../../server/core/world.ts'
import { editAddress, getAddressList } from '../../src/api/account.ts'
import { getDrawGoodsProductApi } from '../../src/api/app.ts'
import { reportMyCardList } from '../../src/api/breaks.ts'
import { orderCreateNoVerify, postCartAddNoVerify } from '../../src/api/checkout.ts'
import {
  getMySecretApi,
  getOpenCardKaMiInfo,
  getQlyToken,
  inputOpenCardLotteryApi,
  type KeyResult,
  openCardBuyRecordApi,
  openCardDataApi,
  openCardPreviewApi,
  openCardUserBankListApi,
  updateMySecretApi,
  updateUserSecretApi,
  yuPreviewApi,
} from '../../src/api/console.ts'
import { express, getOrderList, refundedOrders } from '../../src/api/orders.ts'
import { openCardOrderInfo, openCardRecordListApi } from '../../src/api/records.ts'
import { messageList } from '../../src/api/service.ts'
import { getStoreList, type PickupRequest, pickupMerchantGoods } from '../../src/api/warehouse.ts'
import { browser } from './browser.ts'

const WORLD = 'results'
let world: World
let product: Break
let buyer: Person
let editor: Person
let colleague: Person

/**
 * Each person gets a browser of their own, so several can be logged in to the same world side by
 * side.
 */
async function person(phone: string) {
  const somebody = browser(WORLD)
  await somebody.logIn(phone)
  return somebody
}
type Person = Awaited<ReturnType<typeof person>>

/**
 * Sixteen bytes that the storage takes for a picture; the default content of every upload here.
 */
const PNG = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 0, 0, 0, 0, 0, 0, 0])

/**
 * Uploads the way the pages do, with a token fetched for this person unless the caller passes one.
 * The reply has no key when the storage refuses the file.
 */
async function store(who: Person, key: string, bytes = PNG, token?: string): Promise<{ key?: string }> {
  const body = new FormData()
  body.append('key', key)
  body.append('token', token ?? (await who.call(getQlyToken)).data.token)
  body.append('file', new File([bytes], 'card.png'))
  return (await who.request('/uploads/', { method: 'POST', body })).json()
}
/**
 * Counts on across the tests, so no two photos ask for the same name.
 */
let photos = 0
/**
 * The path is built from the key in the reply, since the storage may choose another name than the
 * one asked for. A refused upload would give /uploads/undefined.
 */
const photo = async (who = editor) => `/uploads/${(await store(who, `${++photos}.png`)).key}`

/** The keys that the buyer has drawn, and one of somebody else. */
const mine = () => product.keys.filter(({ sale }) => sale > 0)
/**
 * A negative sale is a share of somebody else. Both lists are functions because product is
 * replaced before each test and its keys are sold during the setup.
 */
const others = () => product.keys.filter(({ sale }) => sale < 0)

const result = (secret_id: number, ...image: string[]): KeyResult => ({
  secret_id,
  store_name: '',
  image,
  is_good_card: 1,
})
/**
 * An opt_type of 1 publishes for the first time, 2 changes what is published. With is_more_operate
 * at 1 the list stays empty and the server takes the keys that the editors have selected and
 * saved.
 */
const publish = (who: Person, award_product_info: KeyResult[], opt_type: 1 | 2 = 1, is_more_operate: 0 | 1 = 0) => {
  const { product_id } = product
  return who.call(inputOpenCardLotteryApi.cardKey, { is_more_operate, opt_type, award_product_info, product_id })
}
/**
 * The warehouse may hold cards from elsewhere, so only those whose product_id is the secret_id of
 * a key of this break count. is_base is 0 for won cards and 1 for the rest.
 */
const cards = async (is_base: 0 | 1) =>
  (await buyer.call(getStoreList, {} as never)).data.filter(
    (card) => card.is_base === is_base && product.keys.some(({ secret_id }) => secret_id === card.product_id),
  )
const wonCards = () => cards(0)
/**
 * Reads a single record, the one at the top of the buyer's list, which has to be the purchase made
 * in the setup.
 */
const status = async () =>
  (await buyer.call(openCardRecordListApi.cardKey, { page: 1, limit: 1, status: 0 })).data.list[0]!.status

/** A break of the staffed shop sells out, two shares of it to the buyer, and its live ends. */
beforeEach(async () => {
  resetWorld(WORLD)
  world = worldOf(WORLD)
  buyer = await person(PHONES.buyer)
  editor = await person(PHONES.editor)
  colleague = await person(PHONES.secondEditor)
  // The break must have no limit, as the buyer takes two shares, and no asks, as the order below
  // answers none.
  product = breaks(world).find((one) => one.status === 1 && one.way === 'share' && !one.limit && !one.asks)!
  // Both editors work for this merchant. Without it their calls would be refused like those of a
  // stranger.
  product.mer_id = 101
  const { product_id } = product
  const place = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  // The address has to exist before the order, which refers to it by the id read back from the
  // list.
  await buyer.call(editAddress, { real_name: '阿树', phone: PHONES.buyer, ...place })
  const [address] = (await buyer.call(getAddressList)).data.list
  const cart = { product_id: String(product_id), product_type: 9, product_attr_unique: '', cart_num: 2, is_new: 1 }
  const { data } = await buyer.call(postCartAddNoVerify, cart as never)
  const order = { cart_id: [data.cart_id], address_id: address!.address_id, coupon: {}, pay_type: 'balance' }
  // Paid from the balance, so the order needs no separate payment step and the two shares are the
  // buyer's at once.
  await buyer.call(orderCreateNoVerify, order as never)
  // Sells what is left to others. It has to come after the buyer's order, which would find no
  // shares otherwise.
  await buyer.post('/control/fill', { product_id })
  // Set by hand, since no test plays the live itself. From here the purchase shows status 2 until
  // a result is published, then 3.
  product.status = 2
})

test('a published result turns purchases into cards, and a change takes back what was wrong', async () => {
  const [first, second] = mine()
  const front = await photo()
  expect(await status()).toBe(2)
  expect((await publish(editor, [result(first!.secret_id, front)])).status).toBe(200)
  expect(await status()).toBe(3)
  expect(await wonCards()).toMatchObject([{ product_id: first!.secret_id, product: { image: front } }])
  expect((await buyer.call(getDrawGoodsProductApi)).data).toMatchObject([{ product_num: 1 }])
  // The first publication can't be repeated, not even for another key; from now on changes go
  // through opt_type 2.
  expect((await publish(editor, [result(second!.secret_id, front)])).status).toBe(400)

  const { data } = await editor.call(getOpenCardKaMiInfo, { product_id: product.product_id })
  expect(data).toMatchObject([{ secret_id: first!.secret_id, image: [front], is_good_card: 1 }])
  // The first key is the winner at the start, so each of the three rounds moves the win to the
  // other key. The loser must turn up among the base cards again, and the winner must be the only
  // won card, or a change would leave the buyer with too many or too few.
  for (const key of [second, first, second]) {
    expect((await publish(editor, [result(key!.secret_id, front)], 2)).status).toBe(200)
    expect((await wonCards()).map(({ product_id }) => product_id)).toEqual([key!.secret_id])
    const other = key === first ? second : first
    expect((await cards(1)).map(({ product_id }) => product_id)).toEqual([other!.secret_id])
  }
  // The three rounds have used up the changes allowed; 三次 in the message means three times.
  expect((await publish(editor, [result(first!.secret_id, front)], 2)).message).toContain('三次')
})

/** Orders the parcel of a won card, which costs ￥10 of postage. */
async function pickUp(secret_id: number) {
  // Two ids are in play: id is the entry in the warehouse, product_id the secret_id of the key.
  // The card must still be in the warehouse, so a key can be picked up only after it has won.
  const { id } = (await wonCards()).find(({ product_id }) => product_id === secret_id)!
  const entry = { product_id: secret_id, store_id: id, cart_num: 1, product_attr_unique: '', is_new: 1 }
  const { cart_id } = (await buyer.call(postCartAddNoVerify, entry as never)).data
  const { address_id } = (await buyer.call(getAddressList)).data.list[0]!
  // The price is in yuan, so the 10 here shows up as 1000 in the balance, which is kept in cents.
  const pickup: PickupRequest = {
    ...{ address_id, cart_id: [cart_id], mark: [] },
    ...{ pay_type: 'storeItem', true_pay_type: 'balance', real_name_price: 10 },
  }
  return (await buyer.call(pickupMerchantGoods, pickup)).data.result.order_id!
}

test('who loses a card to a changed report hears of it, and its postage comes back; the right card is followed home', async () => {
  const [first, second] = mine()
  const ann = userOfPhone(world, PHONES.buyer)!
  await publish(editor, [result(first!.secret_id, await photo())])
  // Noted after the publication and before the pickup, so that only the postage moves it.
  const money = balance(ann, 'money')
  await pickUp(first!.secret_id)
  expect(balance(ann, 'money')).toBe(money - 1000)

  // The first key loses its win while its parcel is still waiting, so the pickup is cancelled and
  // the 1000 cents return.
  await publish(editor, [result(second!.secret_id, await photo())], 2)
  expect(balance(ann, 'money')).toBe(money)
  const told = (await buyer.call(messageList, { type: 'system', page: 1, limit: 3 })).data.list
  // The titles say that a card was won, that the report was corrected and that the order was
  // cancelled.
  expect(told.map(({ title }) => title)).toEqual(['恭喜获得Hit卡', '拆卡报告已更正', '订单已取消'])
  const [pickup] = (await buyer.call(getOrderList, { status: -2, page: 1, limit: 1 })).data.list
  expect(pickup).toMatchObject({ status: -2, orderProduct: [{ is_revoke: 1 }] })
  // The cancelled pickup has to appear among the refunds too, under the same order_id.
  const [back] = (await buyer.call(refundedOrders, { page: 1, limit: 1 })).data.list
  expect(back).toMatchObject({ order_id: pickup!.order_id, _status: { _title: '已退款' } })

  // The second key is now the winner. Its parcel is ordered first, and the id of that order is
  // what gets shipped.
  await buyer.post('/control/ship', { order_id: await pickUp(second!.secret_id) })
  const [record] = (await buyer.call(openCardRecordListApi.cardKey, { page: 1, limit: 1, status: 0 })).data.list
  // The purchase leads to the parcel: its logistics_order_id is what the express call takes.
  const order = (await buyer.call(openCardOrderInfo.cardKey, { pay_type: 1, order_id: record!.order_id })).data
  expect((await buyer.call(express, order.logistics_order_id)).data).toMatchObject({ express: [{}] })

  await publish(editor, [result(others()[0]!.secret_id, await photo())], 2) // what was sent stays where it is
  // Read again after the change and compared with the reply from before it: the purchase must keep
  // the same parcel and still count as a prize.
  const after = (await buyer.call(openCardOrderInfo.cardKey, { pay_type: 1, order_id: record!.order_id })).data
  expect(after).toMatchObject({ logistics_order_id: order.logistics_order_id, open_card_config: { is_prize: 1 } })
  expect(await status()).toBe(3)
})

test('a key that was published without a photo shows that there is none, and its editor can still add it', async () => {
  const [key] = mine()
  const { product_id } = product
  // Selects the key without saving a photo for it. Publishing the selection accepts that, whereas
  // a key sent in the list itself needs an image.
  await editor.call(updateUserSecretApi, {
    secret_id: key!.secret_id,
    store_name: '',
    opt_type: 1,
    type: 1,
    product_id,
  })
  await publish(editor, [], 1, 1)
  expect((await wonCards())[0]!.product.image).toContain('/img/blank/')
  expect((await editor.call(getOpenCardKaMiInfo, { product_id })).data).toMatchObject([{ image: [] }])
})

test('the broadcaster says which cards were the best, however rare they are', async () => {
  const [rare, common] = mine()
  Object.assign(rare!, { run: '1/5' })
  Object.assign(common!, { run: '1/99' })
  // Turns the obvious order round: the card of 5 is marked as not good, the card of 99 as good. A
  // report that went by rarity would swap the two flags.
  const plain = { ...result(rare!.secret_id, await photo()), is_good_card: 0 as const }
  await publish(editor, [plain, result(common!.secret_id, await photo())])
  const { data } = await buyer.call(reportMyCardList.cardKey, product.product_id)
  // The names end with the run, and the last four characters are enough to tell them apart; 1/5
  // has just three, so a space comes with it.
  expect(data.map(({ secret_name, is_good_card }) => [secret_name.slice(-4), is_good_card])).toEqual([
    [' 1/5', 0],
    ['1/99', 1],
  ])
})

test('nothing is published that nobody entered, or whose photo never arrived', async () => {
  const [key] = mine()
  const lost = '/uploads/undefined'
  // Both rows have a proper photo of their own, which leaves the repeated key as the only reason
  // to refuse them.
  const twice = [result(key!.secret_id, await photo()), result(key!.secret_id, await photo())]
  // In turn: no rows, a key without an image, an image that was not stored, an id that is no key
  // of this break, and one key twice.
  for (const rows of [
    [],
    [result(key!.secret_id)],
    [result(key!.secret_id, lost)],
    [result(1, await photo())],
    twice,
  ]) {
    expect((await publish(editor, rows)).status).toBe(400)
  }
  // Publishing the selection fails as well while nobody has selected anything.
  expect((await publish(editor, [], 1, 1)).status).toBe(400)
  // None of the refused attempts may have moved the break on.
  expect(product.status).toBe(2)
  const { product_id } = product
  const preview = { opt_type: 1 as const, product_id, award_product_info: [result(key!.secret_id, lost)] }
  expect((await editor.call(openCardPreviewApi, preview)).status).toBe(400)
})

test('the object storage wants a token and a picture, and never writes over a file', async () => {
  // Both refused uploads ask for a.png, and the third still gets exactly that name, so a refusal
  // doesn't use a name up. The colleague then gets another key, as the name is taken.
  expect((await store(editor, 'a.png', PNG, 'forged')).key).toBeUndefined()
  expect((await store(editor, 'a.png', new Uint8Array(20))).key).toBeUndefined()
  expect((await store(editor, 'a.png')).key).toBe('a.png')
  expect((await store(colleague, 'a.png')).key).not.toBe('a.png')
})

test('two editors share out the keys, and neither changes what the other holds', async () => {
  const { product_id } = product
  const [key, other] = others().map(({ secret_id }) => secret_id)
  // An opt_type of 1 selects a key and 2 lets it go; the reply tells how things stand afterwards,
  // not whether the wish was granted.
  const choose = async (who: Person, secret_id: number, opt_type: 1 | 2) =>
    (await who.call(updateUserSecretApi, { secret_id, store_name: '', opt_type, type: 1, product_id })).data
  const save = (who: Person, secret_id: number, image: string[]) =>
    who.call(updateMySecretApi, { secret_id, is_good_card: 0, image, type: 1 })

  // is_select says that somebody holds the key, is_me whether it is the caller, and select_num
  // counts the caller's own. The colleague's attempt on a held key therefore gives 0, 1 and 0 and
  // leaves the holder as he is.
  expect(await choose(editor, key!, 1)).toEqual({ is_me: 1, is_select: 1, select_num: 1 })
  expect(await choose(colleague, key!, 1)).toEqual({ is_me: 0, is_select: 1, select_num: 0 })
  await choose(colleague, other!, 1)
  expect((await save(editor, key!, [await photo()])).status).toBe(200)
  // Saving is for the holder alone, so the colleague can't empty the photos of the editor's key.
  expect((await save(colleague, key!, [])).status).toBe(400)

  // The preview covers both editors: two keys selected, one of them with a photo so far.
  const preview = (await editor.call(yuPreviewApi, { product_id })).data
  expect(preview).toMatchObject({ secret_count: 2, image_count: 1 })
  expect(preview.list).toHaveLength(2)

  // The colleague has seen whose it is and takes it over; the first editor's old list still shows it as his.
  await choose(colleague, key!, 2)
  await choose(colleague, key!, 1)
  // The outdated request must not free the key: the reply says that it is still selected, but by
  // somebody else.
  expect(await choose(editor, key!, 2)).toEqual({ is_me: 0, is_select: 1, select_num: 0 })
  expect((await editor.call(getMySecretApi, { product_id, type: 1 })).data).toEqual([])

  await save(colleague, key!, [await photo(colleague)])
  // The editor holds no key any more, yet publishing takes in the selections of all editors, so
  // both keys of the colleague become hits.
  expect((await publish(editor, [], 1, 1)).status).toBe(200)
  const won = product.keys.filter(({ isHit }) => isHit).map(({ secret_id }) => secret_id)
  expect(won.sort()).toEqual([key, other].sort())
})

test('only the people of the merchant see and change its breaks', async () => {
  const { product_id } = product
  const page = { product_id, page: 1, limit: 20 }
  // Builds the same six calls for whoever is passed in, so that a user without rights and a
  // visitor without a login are tested on equal terms.
  const calls = (who: Person) => [
    publish(who, [result(mine()[0]!.secret_id, '')]),
    who.call(yuPreviewApi, { product_id }),
    who.call(getMySecretApi, { product_id, type: 1 }),
    who.call(getOpenCardKaMiInfo, { product_id }),
    who.call(openCardBuyRecordApi.cardKey, page),
    who.call(openCardUserBankListApi, page),
  ]
  for (const { status } of await Promise.all(calls(buyer))) expect(status).toBe(400)
  // A fresh browser has not logged in, which gives a status of its own, distinct from the 400 for
  // a user who lacks the right.
  for (const { status } of await Promise.all(calls(browser(WORLD)))) expect(status).toBe(410000)
  // The list of breaks is not refused to the buyer but comes back empty.
  expect((await buyer.call(openCardDataApi.cardKey, { page: 1, limit: 20 })).data.list).toEqual([])
  // The counterpart to the refusals: staff do get the record, found by the buyer's phone. Two
  // shares bought in one order make one row.
  expect((await editor.call(openCardBuyRecordApi.cardKey, { ...page, keyword: PHONES.buyer })).data.list).toHaveLength(
    1,
  )
})
