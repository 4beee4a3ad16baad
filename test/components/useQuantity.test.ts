/*
 * Exercises the quantity popup's logic without drawing it: typing, stepping, choosing a kind and
 * confirming. A helper builds the composable from default props, and each test changes only what
 * it is about. Corrections are seen in the state and in the mocked notices. Gifts add a request
 * for each quantity, whose id has to be there before confirming is allowed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type QuantityProps, useQuantity } from '@/components/useQuantity'

/**
 * Hoisted, because vi.mock is moved above the imports and its factories need these two functions
 * by then.
 */
const { sendGift, toast } = vi.hoisted(() => ({ sendGift: vi.fn(), toast: vi.fn() }))
vi.mock('@/api/warehouse', () => ({ sendGift }))
vi.mock('@/platform/dialogs', () => ({ toast }))
// The typing tests compare all notices since the start, so one left over from an earlier row would
// fail them.
beforeEach(() => vi.clearAllMocks())

const NO_STOCK = '商品库存不足，请联系客服'

function popup(more: Partial<QuantityProps> = {}) {
  const props: QuantityProps = {
    face: 'quantity',
    isGift: false,
    most: 5,
    count: 1,
    stock: 3,
    goods: {},
    spec: '',
    ...more,
  }
  const quantity = useQuantity(props, vi.fn())
  // Sets the text and then has it taken, as two steps. A test that sets `typed` alone leaves it
  // pending.
  const type = (text: string) => {
    quantity.state.typed = text
    quantity.takeTyped()
  }
  return { quantity, type, state: quantity.state }
}

// Typing exactly the stock of 3 is kept but still brings the stock notice. With 10 in stock the
// other limit rules: 8 becomes 5. What is no number above zero falls back to 1.
test.each<[string, Partial<QuantityProps>, string, number, string | undefined]>([
  ['more than the stock', {}, '4', 3, NO_STOCK],
  ['the stock', {}, '3', 3, NO_STOCK],
  ['less', {}, '2', 2, undefined],
  ['nothing', {}, '', 1, '请输入大于0的数量'],
  ['zero', {}, '0', 1, '请输入大于0的数量'],
  ['words', {}, '两', 1, '请输入大于0的数量'],
  ['a part', {}, '2.5', 1, '请输入整数'],
  ['more than is allowed', { stock: 10 }, '8', 5, '提货不能超过最多数量5'],
])('typing %s', async (_, settings, typed, count, notice) => {
  const { type, state } = popup(settings)
  type(typed)
  expect(state.count).toBe(count)
  expect(state.typed).toBe(String(count))
  expect(toast.mock.calls.flat()).toEqual(notice ? [notice] : [])
})

test('what was typed counts when it is confirmed at once', async () => {
  const { quantity, state } = popup()
  // Nothing has taken this text yet; mayConfirm has to do so itself, or it would confirm the old
  // count of 1.
  state.typed = '2'
  expect(await quantity.mayConfirm()).toBe(true)
  expect(state.count).toBe(2)
})

test.each([
  ['', true],
  ['99', true],
  ['2.5', false],
  ['0', false],
])('a count that was wrong (%o) is seen corrected before it is taken, as a gift: %o', async (typed, isGift) => {
  vi.useFakeTimers()
  sendGift.mockResolvedValue({ message: 'g1' })
  const { quantity, type } = popup({ isGift })
  type(typed)
  // The first confirmation after a correction is refused, so that the user sees the changed
  // number; one made 600 ms later goes through.
  expect(await quantity.mayConfirm()).toBe(false)
  vi.advanceTimersByTime(600)
  expect(await quantity.mayConfirm()).toBe(true)
  vi.useRealTimers()
})

// The smallest of the wish, the allowed 5 and the stock decides: 7 of 10 opens as 5, 7 of 3 as 3.
// A wish of 0 is raised to 1.
test.each([
  [0, 10, 1],
  [7, 10, 5],
  [7, 3, 3],
])('it opens with %i of a stock of %i as %i', async (preinput, stock, count) => {
  const { state } = popup({ count: preinput, stock })
  expect(state.count).toBe(count)
})

test('"+" stops at the stock', () => {
  const { quantity, state } = popup()
  for (let tap = 0; tap < 4; tap++) quantity.plus()
  expect(state.count).toBe(3)
  expect(toast).toHaveBeenCalledWith(NO_STOCK)
})

test('a gift has the id of the quantity that is shown, however the replies come', async () => {
  const replies: Record<number, (reply: { message: string }) => void> = {}
  // Keeps each open reply under its quantity, so that the test can answer 3 before 1.
  sendGift.mockImplementation((_, { num }) => new Promise((done) => Object.assign(replies, { [num]: done })))
  const { quantity, state } = popup({ isGift: true, stock: 1, goods: { product_id: 8, store_id: 2 } })
  // Two steps lead from 1 to 3 although the stock is 1: the stock does not hold back a gift here.
  quantity.plus()
  quantity.plus()
  const allowed = quantity.mayConfirm()
  replies[3]!({ message: 'three' })
  // The older reply comes last and must not replace the id for 3. After minus the quantity is 2,
  // which has had no reply, so the id falls back to 0.
  replies[1]!({ message: 'one' })
  expect(await allowed).toBe(true)
  expect(state.giftId).toBe('three')
  quantity.minus()
  expect(state.giftId).toBe(0)
})

test('what is marked is what gets bought, and the goods of the host stay as they are', async () => {
  const colours = [
    { attr: '白', check: false },
    { attr: '黑', check: true },
  ]
  const attr = [{ attr_name: '颜色', attr_value: colours }]
  const sku = { 白: { stock: 2, unique: 'w' }, 黑: { stock: 2, unique: 'b' } }
  // The spec names 白 but the mark is on 黑, and the mark wins: the unique value is 'b'.
  const { quantity, state } = popup({ face: 'kind', spec: '白', goods: { attr, sku } })
  expect(state.unique).toBe('b')
  const [{ attr_value: values }] = state.attr as [(typeof attr)[0]]
  quantity.choose(values, values[0]!)
  expect([state.unique, values.map(({ check }) => check)]).toEqual(['w', [true, false]])
  // The host's own marks are unchanged after the choice, so the composable must mark copies and
  // not the objects it was given.
  expect(colours.map(({ check }) => check)).toEqual([false, true])
  expect(await quantity.mayConfirm()).toBe(true)
})

test('a kind that is sold out cannot be confirmed', async () => {
  const goods = { attr: [{ attr_name: '颜色', attr_value: [{ attr: '黑', check: true }] }], sku: {} }
  expect(await popup({ face: 'kind', spec: '白', goods }).quantity.mayConfirm()).toBe(false)
  expect(toast).toHaveBeenCalledWith(NO_STOCK)
})
