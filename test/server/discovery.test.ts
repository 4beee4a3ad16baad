// @vitest-environment node
import { expect, test } from 'vitest'
import { breaks } from '../../server/breaks/state.ts'
import { earn } from '../../server/core/money.ts'
import { userOfPhone } from '../../server/core/users.ts'
import { resetWorld } from '../../server/core/world.ts'
import { loginMobile } from '../../src/api/account.ts'
import { getNewHandGuideInfoPop, getRankCouponPopData, updateGetCouponPop } from '../../src/api/app.ts'
import { analyzesPassphrase, generateBoardWord } from '../../src/api/breaks.ts'
import { BREAK_STATUS } from '../../src/api/codes.ts'
import { getHomeData, requestSearchData } from '../../src/api/home.ts'
import { getLiveHomeLstData } from '../../src/api/live.ts'
import { messageHome } from '../../src/api/service.ts'
import { priceOf } from '../../src/utils/productCard.ts'
import { isOn } from '../../src/utils/values.ts'
import { browser } from './browser.ts'

/**
 * Looks at how people find things: search, home tab, price sorting, shared passphrases and
 * notices. All tests share one world that is made once and never reset, so what one leaves behind
 * is there for the next. The test that moves the clock therefore stands last. The shared `call`
 * belongs to a session that never logs in and sees what a guest sees.
 */
const world = resetWorld('discovery')
const { call } = browser('discovery')
const find = async (keyword: string) =>
  (await call(requestSearchData, { type: '5', keyword, is_more_data: 1, page: 1, limit: 100 })).data

test('a search knows what is in a box, in any order and whatever the capitals and dots', async () => {
  const [product] = breaks(world)
  const { player, kind } = product!.keys[0]!
  const team = product!.teams[0]!.name
  // The questions are the player's full name, the name without its dot, the kind put before it,
  // and a team with a double space and the start of the product's name in capitals.
  for (const question of [
    player,
    player.replace('·', ''),
    `${kind} ${player}`,
    `${team}  ${product!.name.slice(0, 4).toUpperCase()}`,
  ]) {
    expect((await find(question)).map(({ product_id }) => product_id)).toContain(product!.product_id)
  }
  expect((await find('daybreak')).length).toBeGreaterThan(0)
  expect(await find('没有这样的卡')).toEqual([])
  // A blank question finds nothing, rather than everything.
  expect(await find(' ')).toEqual([])
})

test('what a guest sees on the home tab can be played, and nothing waits to be read', async () => {
  const { list } = (await call(getLiveHomeLstData)).data
  // An entry must be live or have a film. The list of those with neither is compared, so a failure
  // shows the culprits.
  expect(list.filter(({ living, video_url }) => !living && !video_url)).toEqual([])
  expect(list.some(({ video_url }) => video_url)).toBe(true)
  const { system, active } = (await call(messageHome)).data
  expect([system?.unread_num, active?.unread_num]).toEqual([0, 0])
})

test.each(['asc', 'desc'] as const)(
  'lists sorted by price (%s) go by the price that their cards show',
  async (sortType) => {
    // Logs in with a session of its own, so that the shared one remains a guest.
    const person = browser('discovery')
    await person.logIn('13800000000')
    const { data } = await person.call(getHomeData, { queryType: 'price', sortType, page: 1, limit: 100 })
    // Compares the price as the card prints it, for boxes on sale. Cards with a first purchase
    // have to be among the data, or the check would miss the case where the shown price may
    // differ.
    const shown = data
      .filter((card) => card.open_card_status === BREAK_STATUS.onSale)
      .map((card) => Number(priceOf(card).text))
    expect(data.some((card) => isOn(card.is_first_buy))).toBe(true)
    // `sort` works in place, so a copy is sorted and `shown` keeps the order that the server gave.
    expect(shown).toEqual([...shown].sort((a, b) => (sortType === 'asc' ? a - b : b - a)))
  },
)

test("a chicken box's passphrase tells its price and what is left", async () => {
  // The passphrase comes back as the reply's message, and reading it must lead to the same box
  // with its current numbers.
  const { message } = await call(generateBoardWord, 3001)
  const found = (await call(analyzesPassphrase, { wordValue: message })).data
  expect(found).toMatchObject({ product_id: 3001, price: '49.00', surplus_num: 5, total_num: 12 })
})

test('a newcomer is greeted, and the best of a week hear of their coupon once', async () => {
  const [newcomer, best] = [browser('discovery'), browser('discovery')]
  const { data } = await newcomer.call(loginMobile, { phone: '13712345678', sms_code: '1234' } as never)
  // This login goes through the API call directly, so the token has to be put into the session by
  // hand.
  newcomer.token = data.token
  expect((await newcomer.call(getNewHandGuideInfoPop)).data).toHaveProperty('guide_image')

  const coupons = async () => (await best.call(getRankCouponPopData)).data
  await best.logIn('13800000000')
  // 900,000 hundredths are 9,000 players, enough to lead the week. There is no coupon until that
  // week is over.
  earn(world, userOfPhone(world, '13800000000')!, 'players', 900_000, '训练')
  expect(await coupons()).toEqual([])
  await best.post('/control/clock', { ahead: 7 * 86_400 })
  await best.logIn('13800000000')
  const [told] = await coupons()
  expect(told!.coupon_title).toContain('第 1 名')
  // Confirming the notice removes it, so it isn't shown a second time.
  await best.call(updateGetCouponPop, told!.coupon_user_id)
  expect(await coupons()).toEqual([])
})
