// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { breaks } from '../../server/breaks/state.ts'
import { moment } from '../../server/core/clock.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld } from '../../server/core/world.ts'
import { editAddress } from '../../src/api/account.ts'
import { reportMyCardList } from '../../src/api/breaks.ts'
import { orderCreateNoVerify, postCartAddNoVerify } from '../../src/api/checkout.ts'
import {
  openCardOrderInfo,
  openCardSecretMyListApi,
  openCardSecretSendLst,
  sendSecretGift,
} from '../../src/api/records.ts'
import { getWarehouseApi, giftSecretRecord, receiveGiftCardKey } from '../../src/api/warehouse.ts'
import { browser } from './browser.ts'

/**
 * Follows one key of a break from purchase to prize: Ann buys three, offers one of them twice, Bob
 * accepts the first offer, and after the draw the card has to be his alone. The api calls act for
 * the three buyers, while the test reaches into the world's records to pick the winning key and to
 * move the clock. The steps build on each other, so their order matters.
 */
const WORLD = 'keyGifts'
const PLACE = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }

test('a given key has one owner, who gets what it wins', async () => {
  vi.useFakeTimers({ toFake: ['Date'] }) // moments are compared by the second
  const world = resetWorld(WORLD)
  const [ann, bob, cem] = await Promise.all(
    [PHONES.buyer, PHONES.secondBuyer, PHONES.thirdBuyer].map(async (phone) => {
      const person = browser(WORLD)
      await person.logIn(phone)
      const { id } = (await person.call(editAddress, { real_name: '阿树', phone, ...PLACE })).data
      // The address is kept on the person, because the order below needs its id.
      return Object.assign(person, { address_id: id })
    }),
  )
  const product = breaks(world).find(
    ({ product_type, status, firstPrice }) => product_type === 11 && status === 1 && !firstPrice,
  )!
  const { product_id } = product
  // Boxes are numbered from 1 up to the number of keys. With 1 and 3 taken, the first three free
  // ones would be 2, 4 and 5.
  const taken = product.keys.map(({ box }) => box)
  const select_number = product.keys
    .map((_, index) => index + 1)
    .filter((box) => !taken.includes(box))
    .slice(0, 3)
  const choice = {
    product_id: String(product_id),
    product_type: 11,
    product_attr_unique: '',
    cart_num: 3,
    is_new: 1 as const,
    select_number,
  }
  const cart = (await ann!.call(postCartAddNoVerify, choice)).data.cart_id
  const rest = {
    coupon: {},
    mark: {},
    order_type: 0,
    take: [],
    receipt_data: {},
    product_key: 'no',
    is_fast_group: 0 as const,
  }
  const bought = await ann!.call(orderCreateNoVerify, {
    cart_id: [cart],
    address_id: ann!.address_id,
    pay_type: 'balance',
    ...rest,
  })
  const order = { pay_type: 1, order_id: bought.data.result.order_id! }

  const listing = { ...order, page: 1, limit: 20, product_id, is_xianbian: 0 }
  // The keys that Ann can still give away; asked again later to see that the given one is gone.
  const givable = async () =>
    (await ann!.call(openCardSecretSendLst.luckyBox, listing)).data.map(({ secret_id }) => secret_id)
  const [key] = await givable()
  // The card that will win: whoever has its key then.
  Object.assign(product.keys.find(({ secret_id }) => secret_id === key)!, { isHit: true, run: '1/10' })
  const gift = { num: 1, opt_type: 3 as const, secret_id: [key!] }
  // Both offers are made while Ann still owns the key, so both succeed; the elements are awaited
  // in order, which makes `first` the older one.
  const [first, second] = [
    await ann!.call(sendSecretGift, product_id, gift),
    await ann!.call(sendSecretGift, product_id, gift),
  ]
  // The giver can't accept her own offer, and her attempt must not use it up, since Bob takes it
  // next.
  expect((await ann!.call(receiveGiftCardKey, first.message)).status).toBe(400)
  const { data } = await bob!.call(receiveGiftCardKey, first.message)
  // Bob's acceptance has ended the second offer, so its code is worth nothing to Cem.
  expect((await cem!.call(receiveGiftCardKey, second.message)).status).toBe(400)
  expect(await givable()).not.toContain(key)
  const given = (await ann!.call(giftSecretRecord, { type: 1, opt_type: 3, page: 1, limit: 10 })).data.list
  expect(
    given.map(({ status }) => status),
    'the second offer of the key has lapsed',
  ).toEqual([2, 1])
  // The key is no longer Ann's, so she can't offer it anew.
  expect((await ann!.call(sendSecretGift, product_id, gift)).status).toBe(400)

  const mine = async (who: typeof ann) =>
    (await who!.call(openCardSecretMyListApi.luckyBox, { page: 1, limit: 20, product_id })).data.list.map(
      ({ win_status }) => win_status,
    )
  // Ann keeps a row for the key she gave, marked 3, beside her two others. Sorting is needed
  // because the place of that row isn't part of the check.
  expect([(await mine(ann)).sort(), await mine(bob)]).toEqual([[0, 0, 3], [0]])

  await ann!.post('/control/fill', { product_id })
  // Twenty minutes are added to this world's clock only; `Date` itself stands still.
  world.ahead += 20 * 60_000
  await ann!.post('/control/publish', { product_id })
  // As `Date` is frozen, this is still the moment of publishing and can be compared exactly below.
  const drawn = moment(world.now())
  // Bob has no order number of his own for the key; the one he got on accepting leads to the
  // details.
  const received = await bob!.call(
    openCardOrderInfo.luckyBox,
    data!.gift_info as { pay_type: number; order_id: number },
  )
  expect(received.data).toMatchObject({ is_gift: 1, fu_box_config: { is_prize: 1 }, ka_mi: [{ secret_id: key }] })
  // A won card lies in the warehouse under the id of its key.
  const cards = async (who: typeof ann) =>
    (await who!.call(getWarehouseApi)).data.filter((item) => item.product_id === key).length
  expect([await cards(ann), await cards(bob)]).toEqual([0, 1])
  const own = (await bob!.call(reportMyCardList.luckyBox, product_id)).data.filter((row) => row.is_my_card)
  const { nickname } = userOfPhone(world, PHONES.secondBuyer)!
  expect(own).toMatchObject([{ user: { nickname }, draw_card_time: drawn }])
})
