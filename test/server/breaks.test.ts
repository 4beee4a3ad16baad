// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import type { Break } from '../../server/breaks/records.ts'
import { breaks } from '../../server/breaks/state.ts'
import { resetWorld, type World, worldOf } from '../../server/world.ts'
import { type Visitor, visitor } from './visitor.ts'

const WORLD = 'breaks-test'
const MINUTE = 60
let world: World
let ann: Visitor
let bob: Visitor

beforeEach(() => {
  resetWorld(WORLD)
  world = worldOf(WORLD)
  ann = visitor(WORLD, '13800000000')
  bob = visitor(WORLD, '13900000000')
})

const find = (test: (product: Break) => boolean) =>
  breaks(world).find((product) => product.status === 1 && test(product))!
const plainShare = () =>
  find(({ way, asks, limit, firstPrice }) => way === 'share' && !asks && !limit && firstPrice === undefined)
const numberedBoxes = () =>
  find(({ way, limit, keys }) => way === 'boxes' && !limit && keys.filter(({ sale }) => !sale).length > 5)

async function addressOf(buyer: Visitor) {
  const { data } = await buyer.get('user/address/lst')
  if (data.list.length) return data.list[0].address_id
  const place = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  return (await buyer.post('user/address/create', { real_name: '阿树', phone: '13900000000', ...place })).data
    .address_id
}

const putInCart = (buyer: Visitor, { product_id }: Break, choice: object = {}) =>
  buyer.post('user/cart/create', { product_id: String(product_id), product_type: 9, cart_num: 1, is_new: 1, ...choice })

async function order(buyer: Visitor, cart: { data: { cart_id: number } }, more: object = {}) {
  const request = { cart_id: [cart.data.cart_id], address_id: await addressOf(buyer), pay_type: 'KjAliWap', coupon: {} }
  return buyer.post('order/create', { ...request, ...more })
}

const buy = async (buyer: Visitor, product: Break, choice?: object, more?: object) =>
  order(buyer, await putInCart(buyer, product, choice), more)

const counters = async ({ product_id }: Break) => (await ann.get(`store/product/openCardNumInfo/${product_id}`)).data
const isPaid = async (buyer: Visitor, id: number) =>
  (await buyer.get(`order/status/${id}`)).data.orderList[0].paid === 1

test('a choice of teams is paid outside, and its keys are drawn from these teams', async () => {
  const product = find(({ way, mer_id }) => way === 'teams' && mer_id === 65)
  const before = await counters(product)
  const teams = (await ann.get(`store/product/getTeamList?product_id=${product.product_id}&team_type=`)).data.slice(
    0,
    2,
  )
  const team_info = teams.map(({ team_id }: { team_id: number }, index: number) => ({ team_id, num: index + 1 }))

  const cart = await putInCart(ann, product, { team_info })
  const check = (await ann.post('order/check', { cart_id: [cart.data.cart_id], pay_type: '' })).data
  const created = await order(ann, cart, { coupon: {} })
  const { order_id, payurl, pay_price } = created.data.result
  expect(Number(pay_price)).toBeCloseTo(Number(check.total_price) - Number(check.full_reduction_amount), 5)
  expect(await counters(product)).toMatchObject({ surplus_num: before.surplus_num - 3, wait_pay_count: 3 })

  const address = new URL(payurl)
  const k = address.searchParams.get('k')!
  expect(await (await ann.page(address.pathname + address.search)).text()).toContain(pay_price)
  expect((await ann.page(address.pathname, { k: 'forged', answer: 'paid' })).status).toBe(403)
  expect(await isPaid(ann, order_id)).toBe(false)
  await ann.page(address.pathname, { k, answer: 'paid' })
  expect(await isPaid(ann, order_id)).toBe(true)

  const won = (await ann.get(`store/product/rubbingOpenCardInfo?order_id=${order_id}&page=1&limit=10`)).data
  expect(won.carmi_num).toBe(3)
  const names = won.carmi_list.map(({ team_name }: { team_name: string }) => team_name).sort()
  const chosen = [teams[0].team_name, teams[1].team_name, teams[1].team_name].sort()
  expect(names).toEqual(chosen)
  expect((await bob.get(`store/product/rubbingOpenCardInfo?order_id=${order_id}&page=1&limit=10`)).status).not.toBe(200)

  const guest = visitor(WORLD)
  const [latest] = (await guest.get(`store/product/getOpenCardBuyHistory/${product.product_id}`)).data
  expect(latest).toMatchObject({ user: { nickname: ann.user.nickname }, buy_num: 3 })
  expect(await counters(product)).toMatchObject({ surplus_num: before.surplus_num - 3, wait_pay_count: 0 })
})

test('the last share goes to one of two buyers, and comes back when it is not paid', async () => {
  const product = plainShare()
  await ann.control('fill', { product_id: product.product_id, left: 1 })
  const carts = [await putInCart(ann, product), await putInCart(bob, product)] as const
  const [first, second] = await Promise.all([order(ann, carts[0]), order(bob, carts[1])])
  expect([first.status, second.status].sort()).toEqual([200, 230803])

  const [winner, loser] = first.status === 200 ? [ann, bob] : [bob, ann]
  const { order_id } = (first.status === 200 ? first : second).data.result
  expect((await winner.post(`order/cancel/${order_id}`)).status).toBe(200)
  expect((await buy(loser, product)).status).toBe(200)
})

test('boxes are held for a cart and for an order, as long as their time runs', async () => {
  const product = numberedBoxes()
  const state = async () => (await bob.get(`store/product/openCardDetail/${product.product_id}?cart_id=0`)).data
  const { original_box_buy_list: sold } = await state()
  const free = product.keys.map((_, index) => index + 1).filter((box) => !sold.includes(box))
  const select_number = free.slice(0, 2)

  const cart = await putInCart(ann, product, { cart_num: 2, select_number })
  expect((await state()).original_box_wait_pay_list).toEqual(select_number)
  expect((await putInCart(bob, product, { select_number: [free[1]] })).status).toBe(230803)
  world.ahead += 6 * MINUTE
  expect((await state()).original_box_wait_pay_list).toEqual([])

  const { order_id, payurl } = (await order(ann, cart)).data.result
  expect((await putInCart(bob, product, { select_number: [free[1]] })).status).toBe(230803)
  world.ahead += 11 * MINUTE
  expect((await ann.get(`order/status/${order_id}`)).data.count_down_pay).toBe(0)
  const { pathname, searchParams } = new URL(payurl)
  await ann.page(pathname, { k: searchParams.get('k')!, answer: 'paid' })
  expect(await isPaid(ann, order_id)).toBe(false)
  expect((await putInCart(bob, product, { select_number: [free[1]] })).status).toBe(200)
})

test('the same cart gives the same order, however often it is sent', async () => {
  const product = plainShare()
  const money = Number(bob.user.now_money)
  const cart = await putInCart(bob, product)
  const replies = await Promise.all([1, 2, 3, 4, 5].map(() => order(bob, cart, { pay_type: 'balance' })))
  expect(new Set(replies.map(({ data }) => data.result.order_id)).size).toBe(1)
  expect(replies.every(({ data }) => data.status === 'success')).toBe(true)
  expect(Number(bob.user.now_money)).toBeCloseTo(money - product.price / 100, 5)
})

test('nobody pays another amount than the one they saw', async () => {
  const product = plainShare()
  const cart = await putInCart(bob, product)
  expect((await order(bob, cart, { real_name_price: 0.01 })).status).toBe(400)
  expect((await order(bob, cart, { real_name_price: product.price / 100 })).status).toBe(200)
})

test('a coupon pays once, and only for its owner', async () => {
  const product = find(
    ({ way, price, firstPrice, asks, limit }) => way === 'share' && price >= 3000 && !firstPrice && !asks && !limit,
  )
  const check = async (buyer: Visitor) => {
    const cart = await putInCart(buyer, product)
    const {
      order: [entry],
    } = (await buyer.post('order/check', { cart_id: [cart.data.cart_id], pay_type: '' })).data
    return { cart, general: entry.coupon.find(({ checked }: { checked: boolean }) => checked)?.coupon_user_id, entry }
  }
  const { cart, general, entry } = await check(ann)
  const coupon = { [product.mer_id]: { product: [], general } }
  expect((await order(bob, await putInCart(bob, product), { coupon })).status).toBe(400)

  const paid = await order(ann, cart, { coupon, pay_type: 'balance' })
  expect(paid.data.result.pay_price).toBe(entry.order.pay_price)
  expect(Number(entry.order.coupon_price)).toBeGreaterThan(0)
  expect((await order(ann, await putInCart(ann, product), { coupon })).status).toBe(400)
})

test.each([
  ['follow', 460],
  ['realName', 450],
  ['isPaused', 700],
])('%s stands before a purchase', async (obstacle, status) => {
  const product = find(({ asks, isPaused }) => (obstacle === 'isPaused' ? isPaused === true : asks === obstacle))
  const choice = product.way === 'teams' ? { team_info: [{ team_id: product.teams[0]!.team_id, num: 1 }] } : {}
  expect((await putInCart(bob, product, choice)).status).toBe(status)
})

test('an unpaid order comes first', async () => {
  expect((await buy(bob, plainShare())).data.result.payurl).toContain('/pay/')
  expect((await putInCart(bob, plainShare())).status).toBe(230823)
})

test('a limit counts what was bought, a timed one lets one share through in its hours', async () => {
  const timed = find(({ limit }) => Boolean(limit?.hours))
  ann.user.now_money = '9999.00'
  expect((await putInCart(ann, timed, { cart_num: 2 })).message).toContain('限购')
  expect((await buy(ann, timed, {}, { pay_type: 'balance' })).data.status).toBe('success')
  expect((await putInCart(ann, timed)).message).toBe('24小时内限购1份')
  world.ahead += 25 * 60 * MINUTE
  timed.ends += 48 * 3_600_000
  expect((await putInCart(ann, timed)).status).toBe(200)
})

test('points pay the plain price of the official shop', async () => {
  const product = find(({ mer_id, way }) => mer_id === 65 && way === 'teams')
  const [team] = product.teams
  const team_info = [{ team_id: team!.team_id, num: 1 }]
  await putInCart(ann, product, { team_info })
  const points = ann.user.total_point
  const request = { product_id: product.product_id, num: 1, team_info, address_id: await addressOf(ann) }
  const [first, again] = [await ann.post('store/product/buy', request), await ann.post('store/product/buy', request)]
  expect(first.status).toBe(200)
  expect(again.data.order_id).toBe(first.data.order_id)
  expect(ann.user.total_point).toBe(points - team!.price)
})

test('a group that does not fill is paid back', async () => {
  const product = plainShare()
  const money = bob.user.now_money
  await buy(bob, product, {}, { pay_type: 'balance' })
  expect(bob.user.now_money).not.toBe(money)
  product.ends = world.now()
  const { list } = (await bob.get('store/product/openCardRecord?page=1&limit=20&status=0')).data
  expect(list[0]).toMatchObject({ product_id: product.product_id, status: 5 })
  expect(bob.user.now_money).toBe(money)
})
