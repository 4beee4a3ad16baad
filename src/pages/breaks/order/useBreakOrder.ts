import { computed, reactive, ref, shallowRef } from 'vue'
import { getArticleDetails } from '@/api/api'
import { changeCartNum, checkOrder } from '@/api/cart'
import type { Amount, Id } from '@/api/endpoint'
import { type CardBreak, getOpenCardDetail } from '@/api/openCard'
import type { OrderCheck, OrderCheckGroup } from '@/api/order'
import { getconfig } from '@/api/public'
import { type Address, getAddressList } from '@/api/user'
import { toast, whileLoading } from '@/platform/dialogs'
import { onAnswer, onShow, useLeave } from '@/platform/pages'
import { chosenAddress } from '@/services/addresses'
import { tellFailure } from '@/services/notices'
import { previewOf } from '@/services/preview'
import { ceil, money, sub, times } from '@/utils/money'
import { pause } from '@/utils/time'
import { failureText, isOn, parseJson, sameId } from '@/utils/values'
import { boxCap, isLimited } from '../buyLimits'
import { checkedTotals, chosenTotals, couponCount, firstBuySaving, usesFirstBuy } from './amounts'
import type { Change } from './counts'

/** A count that the buyer edits: of the purchase, or of one team. */
export interface Line {
  team_id?: Id
  team_name?: string
  secret_price?: Amount
  maxCount: number
  count: number
}

const EXPLANATION = 1580

/**
 * A purchase of shares up to the press of the pay button: the break, the counts, the address, the coupon, and the total as
 * the server reckons it. Every change of a count goes to the cart at once.
 */
export function useBreakOrder(query: Record<string, string>) {
  const number = (key: string) => Number(query[key]) || 0
  const productId = number('product_id')
  const cartId = query.cart_id ?? ''
  const byTeam = number('is_select_team') === 1
  const boxes = number('is_random_box') === 1 ? (parseJson<number[]>(query.param) ?? []) : undefined
  const activityId = number('activity_id')
  const rewardCount = number('reward_count')
  const isFree = activityId > 0 && rewardCount > 0

  const item = shallowRef<Partial<CardBreak>>(previewOf<CardBreak>('product', productId) ?? {})
  const single = reactive<Line>({ maxCount: 1, count: 1 })
  const teams = ref<Line[]>([])
  const address = shallowRef<Address>()
  const check = shallowRef<OrderCheck>()
  const entries = shallowRef<OrderCheckGroup[]>([])
  /** Undefined until the server has named a price; nothing can be ordered before that. */
  const total = ref<number>()
  const couponShares = ref(1)
  const explanation = ref('')
  const showsRates = ref(false)
  const frozen = ref(false) // there is an order of it, paid or not: nothing can be changed
  let isReady = false // the break and, where there is one, the address are known

  const byCoupon = computed(() => isOn(item.value.have_original_coupon))
  const lines = computed(() => (byTeam ? teams.value : [single]))
  const shares = computed(() => {
    if (boxes) return boxes.length
    if (byTeam) return teams.value.reduce((sum, { count }) => sum + count, 0)
    return byCoupon.value ? couponShares.value : single.count
  })
  /** An order that waits for its payment has passed the limit already, and may itself have used it up. */
  const hasReachedLimit = computed(() => !frozen.value && isLimited(item.value, isFree ? rewardCount : 0))
  const firstBuy = computed(() => usesFirstBuy(item.value, entries.value))

  const goBack = useLeave()

  async function leave(error?: unknown) {
    if (error) tellFailure(error)
    await pause(800)
    if (!frozen.value) void goBack()
  }

  // --- Loading ---

  async function load(afterFailure = false) {
    try {
      const { data } = await getOpenCardDetail(productId, byTeam ? cartId : 0)
      item.value = data
    } catch (error) {
      return leave(error)
    }
    const { is_end, fit_surplus_num = 0, team_info = [] } = item.value
    if (isOn(is_end)) return leave()
    teams.value = team_info.map((team) => ({
      ...team,
      maxCount: Number(team.surplus_num),
      count: Number(team.num) || 1,
    }))
    const left = Number(fit_surplus_num)
    single.maxCount = left
    const fitting = isFree ? Math.min(left, rewardCount) : Math.min(single.count, left)
    const mustChange = fitting >= 1 && fitting !== single.count
    if (mustChange) single.count = fitting
    // After a refused change the cart is left alone, or the two would go round for ever.
    if (!boxes && !byTeam && !afterFailure && (mustChange || isFree)) await changeCart()
    else await loadAddress()
  }

  async function loadAddress() {
    if (!address.value) {
      const reply = await getAddressList().catch(tellFailure)
      address.value ??= reply?.data.list?.[0] // the buyer may have chosen one meanwhile
    }
    isReady = true
    await checkPrices()
  }

  /** An address can be added in the list without being tapped there. */
  onShow(() => {
    if (isReady && !address.value) void loadAddress()
  })

  onAnswer(chosenAddress, (chosen) => {
    address.value = chosen
    void checkPrices()
  })

  // --- Prices ---

  let lastCheck = 0
  /** Shares in the cart. After a reload or a refused change they are not what this page has shown. */
  let inCart = 1
  let isOwnCoupon = false // the buyer has chosen it, or none

  /** Only the newest check counts; a failed one leaves no price to pay. */
  async function checkPrices() {
    if (!isReady) return
    const mine = ++lastCheck
    try {
      const { data } = await checkOrder({ address_id: address.value?.address_id, cart_id: [cartId], pay_type: '' })
      if (mine !== lastCheck) return
      check.value = data
      if (losesCoupon(entries.value[0], data.order[0])) void toast('请重新选择优惠券')
      isOwnCoupon = false
      inCart = Number(data.order[0]?.order.total_num) || inCart
      single.count = inCart
      const totals = checkedTotals(data, item.value, byTeam, isFree)
      entries.value = totals.entries
      if (byCoupon.value) await reckonByCoupon(data)
      else total.value = totals.total
    } catch (error) {
      if (mine !== lastCheck) return
      total.value = undefined
      tellFailure(error)
    }
  }

  /** Each check puts in the coupon that the server finds best, or none for a first purchase. */
  function losesCoupon(before?: OrderCheckGroup, now?: OrderCheckGroup): boolean {
    if (isOn(item.value.is_first_buy)) return Number(before?.order.coupon_price) > 0
    return isOwnCoupon && !sameId(before?.order.use_store_coupon, now?.order.use_store_coupon)
  }

  /** Where the coupon decides how many shares are bought, it also decides the price. */
  async function reckonByCoupon(reply: OrderCheck) {
    const price = item.value.price ?? 0
    const [first] = entries.value
    couponShares.value = first && !isOn(item.value.is_first_buy) ? couponCount(first, price) : 1
    const goods = times(price, couponShares.value)
    entries.value = entries.value.map((entry) => {
      const used = Number(entry.order.use_store_coupon) > 0
      const value = used ? (entry.order.coupon_old_price ?? 0) : 0
      return { ...entry, order: { ...entry.order, coupon_price: value, pay_price: money(sub(goods, value)) } }
    })
    check.value = { ...reply, total_price: goods }
    total.value = undefined
    if (couponShares.value !== inCart && !(await changeCart())) return
    total.value = chosenTotals(entries.value, check.value, item.value, byTeam, isFree).total
  }

  // --- Changes by the buyer ---

  /** Tells whether the cart has taken it. */
  async function changeCart(): Promise<boolean> {
    if (boxes) return true
    const cart = byTeam
      ? { cart_num: 1, team_info: teams.value.map(({ team_id = 0, count }) => ({ team_id, num: count })) }
      : { cart_num: byCoupon.value ? couponShares.value : single.count }
    try {
      await whileLoading(() => changeCartNum(cartId, { ...cart, ...(isFree && { act_id: activityId }) }))
    } catch (error) {
      const text = failureText(error)
      void toast(byCoupon.value && text.includes('库存不足') ? '商品库存不足，请选择其他商品购买' : text)
      if (byCoupon.value) return false // without a price there; the next press of the pay button tries again
      await pause(800)
      await load(true)
      return false
    }
    if (!byTeam) inCart = cart.cart_num
    if (!byCoupon.value) await loadAddress()
    return true
  }

  function edit(line: Line, change: Change) {
    if (frozen.value || !isReady) return
    const bounds = {
      max: line.maxCount,
      selected: shares.value,
      limit: isFree ? undefined : boxCap(item.value),
      reward: isFree ? rewardCount : undefined,
    }
    const { count, refusal } = change(line.count, bounds)
    if (refusal) void toast(refusal)
    if (count === line.count) return
    line.count = count
    total.value = undefined
    lastCheck++ // a check under way is about the former count
    void changeCart()
  }

  function takeCoupon(changed: OrderCheckGroup) {
    isOwnCoupon = true
    entries.value = entries.value.map((entry) => (sameId(entry.mer_id, changed.mer_id) ? changed : entry))
    if (!check.value) return
    if (byCoupon.value) void reckonByCoupon(check.value)
    else total.value = chosenTotals(entries.value, check.value, item.value, byTeam, isFree).total
  }

  getconfig()
    .then(async ({ data: { special_show_control } }) => {
      showsRates.value = isOn(special_show_control?.rate_is_show)
      if (!isOn(special_show_control?.pay_explain_is_show)) return
      const { data } = await getArticleDetails(EXPLANATION)
      explanation.value = data.content?.content ?? ''
    })
    .catch(() => {})
  void load()

  return {
    productId,
    cartId,
    productKey: query.product_key ?? '',
    activityId,
    byTeam,
    boxes,
    isFree,
    item,
    lines,
    teams,
    shares,
    address,
    check,
    entries,
    total,
    frozen,
    byCoupon,
    isLimited: hasReachedLimit,
    firstBuy,
    saving: computed(() => firstBuySaving(item.value, byTeam)),
    /** What the purchase costs in points, outside a choice of teams. */
    pointsPrice: computed(() => ceil(times(number('sell_price'), shares.value))),
    rates: computed(() => (showsRates.value ? (item.value.secret_name_rate ?? []) : [])),
    explanation,
    edit,
    takeCoupon,
    goBack,
    checkPrices,
  }
}

export type BreakOrder = ReturnType<typeof useBreakOrder>
