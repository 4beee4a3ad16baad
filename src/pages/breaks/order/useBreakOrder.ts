import { computed, reactive, ref, shallowRef } from 'vue'
import { getAddressList } from '@/api/account'
import { getconfig } from '@/api/app'
import type { CardBreak } from '@/api/breaks'
import type { OrderCheck, OrderCheckGroup } from '@/api/checkout'
import { changeCartNum, checkOrder } from '@/api/checkout'
import type { Amount, Id } from '@/api/endpoint'
import type { Address } from '@/api/shared'
import type { Change } from '@/components/checkout/counts'
import { type PaymentNotes, paymentNotes } from '@/components/checkout/paymentNotes'
import { usesFirstBuy, withCoupon } from '@/components/checkout/prices'
import { toast, whileLoading } from '@/platform/dialogs'
import { onAnswer, onShow, useLeave } from '@/platform/pages'
import { chosenAddress } from '@/services/addresses'
import { tellFailure } from '@/services/notices'
import { previewOf } from '@/services/preview'
import { add, ceil, percent, times } from '@/utils/money'
import { cut } from '@/utils/text'
import { pause } from '@/utils/time'
import { failureText, isOn, parseJson, sameId } from '@/utils/values'
import { boxCap, isLimited } from '../buyLimits'
import type { BreakKind } from '../kinds'
import { checkedTotals, chosenTotals, couponCount, savingOf, wasFirstBuy } from './amounts'

/** A count that the buyer edits: of the purchase, or of one team. */
export interface Line {
  team_id?: Id
  team_name?: string
  secret_price?: Amount
  maxCount: number
  count: number
}

/** What is bought: a count of any shares, shares of teams, numbered boxes, or as many shares as a coupon pays for. */
export type Way = 'share' | 'teams' | 'boxes' | 'coupon'

/**
 * A purchase of shares up to the press of the pay button: the break, the counts, the address, the coupon, and the total as
 * the server reckons it. Every change of a count goes to the cart at once.
 */
export function useBreakOrder(query: Record<string, string>, kind: Pick<BreakKind, 'type' | 'load'>) {
  const isLuckyBox = kind.type === 1
  const number = (key: string) => Number(query[key]) || 0
  const productId = number('product_id')
  const cartId = query.cart_id ?? ''
  const byTeam = !isLuckyBox && number('is_select_team') === 1
  const boxes = isLuckyBox || number('is_random_box') === 1 ? (parseJson<number[]>(query.param) ?? []) : undefined
  const activityId = number('activity_id')
  const rewardCount = number('reward_count')
  const isFree = activityId > 0 && rewardCount > 0 // an invite reward pays, whatever the way

  const item = shallowRef<Partial<CardBreak>>(previewOf<CardBreak>('product', productId) ?? {})
  const single = reactive<Line>({ maxCount: 1, count: 1 })
  const teams = ref<Line[]>([])
  const address = shallowRef<Address>()
  const check = shallowRef<OrderCheck>()
  const entries = shallowRef<OrderCheckGroup[]>([])
  /** Undefined until the server has named a price; nothing can be ordered before that. */
  const total = ref<number>()
  const notes = shallowRef<PaymentNotes>({ explanation: '', showsRates: false })
  const frozen = ref(false) // there is an order of it, paid or not: nothing can be changed
  const isReady = ref(false) // the break and, where there is one, the address are known

  const way = computed<Way>(() => {
    if (byTeam) return 'teams'
    if (boxes) return 'boxes'
    return isOn(item.value.have_original_coupon) ? 'coupon' : 'share'
  })
  const lines = computed(() => (byTeam ? teams.value : [single]))
  const shares = computed(() => boxes?.length ?? lines.value.reduce((sum, { count }) => sum + count, 0))
  /** An order that waits for its payment has passed the limit already, and may itself have used it up. */
  const hasReachedLimit = computed(() => !frozen.value && isLimited(item.value, isFree ? rewardCount : 0))
  const saving = computed(() => savingOf(item.value, byTeam))
  const firstBuy = computed(
    () =>
      usesFirstBuy(item.value, entries.value[0]) ||
      (frozen.value && !isFree && wasFirstBuy(item.value, check.value, saving.value)),
  )

  const goBack = useLeave()

  async function leave(error?: unknown) {
    if (error) tellFailure(error)
    await pause(800)
    if (!frozen.value) void goBack()
  }

  // --- Loading ---

  const load = () => renew().then((isOpen) => (isOpen ? undefined : leave()), leave)

  /** False when the break is over. */
  async function renew(): Promise<boolean> {
    const { data } = await kind.load(productId, byTeam ? cartId : 0)
    item.value = data
    const { is_end, fit_surplus_num = 0, team_info = [] } = data
    if (isLuckyBox) {
      await loadAddress()
      return true
    }
    if (isOn(is_end)) return false
    teams.value = team_info.map((team) => ({
      ...team,
      maxCount: Number(team.surplus_num),
      count: Number(team.num) || 1,
    }))
    single.maxCount = Number(fit_surplus_num)
    if (isFree && way.value === 'share' && !isReady.value && mayFit) {
      mayFit = false
      single.count = Math.max(1, Math.min(single.maxCount, rewardCount))
      await changeCart()
    } else await loadAddress()
    return true
  }

  /**
   * Others may have bought some of what the cart holds. Then the counts come down to what is left, and the cart follows;
   * true tells that something of the choice remains. Otherwise the buyer hears why before the page goes.
   */
  async function fitStock(): Promise<boolean> {
    const before = shares.value
    if (boxes || !(await renew().catch(() => false))) return false
    return shares.value > 0 && shares.value < before
  }

  /** Once for a change, or a cart that refuses would go round for ever. */
  let mayFit = true
  function fitCounts(): boolean {
    const left = lines.value.filter(({ maxCount }) => maxCount > 0)
    const isOver = lines.value.some(({ count, maxCount }) => count > maxCount)
    if (!mayFit || !isOver || !left.length || !['share', 'teams'].includes(way.value) || frozen.value) return false
    mayFit = false
    if (byTeam) teams.value = left
    for (const line of left) line.count = Math.min(line.count, line.maxCount)
    void toast('部分已被抢购，已更新您的选择')
    return true
  }

  async function loadAddress() {
    if (!address.value) {
      const reply = await getAddressList().catch(tellFailure)
      address.value ??= reply?.data.list?.[0] // the buyer may have chosen one meanwhile
    }
    isReady.value = true
    await checkPrices()
  }

  /** An address can be added in the list without being tapped there. */
  onShow(() => {
    if (isReady.value && !address.value) void loadAddress()
  })

  onAnswer(chosenAddress, (chosen) => {
    address.value = chosen
    void checkPrices()
  })

  // --- Prices ---

  let lastCheck = 0
  /** Shares in the cart. After a reload or a refused change they are not what this page has shown. */
  let inCart = 1
  let ownCoupon: { id?: Id } | undefined // the buyer has chosen it, or none
  let payable: { id?: Id } | undefined = {} // where the coupon decides the count: the last one whose shares could be had

  /** Only the newest check counts; a failed one leaves no price to pay. */
  async function checkPrices() {
    if (!isReady.value) return
    const mine = ++lastCheck
    try {
      const { data } = await checkOrder({ address_id: address.value?.address_id, cart_id: [cartId], pay_type: '' })
      if (mine !== lastCheck) return
      inCart = Number(data.order[0]?.order.total_num) || inCart
      if (!byTeam) single.count = inCart
      if (fitCounts()) return void (await changeCart())
      if (way.value === 'coupon' && (await followCoupon(data))) return
      check.value = data
      if (losesOwnCoupon(entries.value[0], data.order[0])) void toast('请重新选择优惠券')
      const totals = checkedTotals(data, item.value, byTeam, isFree)
      entries.value = totals.entries
      total.value = totals.total
      if (way.value === 'coupon' && ownCoupon) useCoupon(withCoupon(totals.entries[0]!, ownCoupon.id))
      else ownCoupon = undefined
      payable = { id: entries.value[0]?.order.use_store_coupon }
    } catch (error) {
      if (mine !== lastCheck) return
      total.value = undefined
      if (isLuckyBox) void leave(error)
      else tellFailure(error)
    }
  }

  /** Each check puts in the coupon that the server finds best, or none for a first purchase. */
  function losesOwnCoupon(before?: OrderCheckGroup, now?: OrderCheckGroup): boolean {
    if (way.value === 'coupon') return false
    if (isOn(item.value.is_first_buy)) return Number(before?.order.coupon_price) > 0
    return Boolean(ownCoupon) && !sameId(before?.order.use_store_coupon, now?.order.use_store_coupon)
  }

  /**
   * Where the coupon decides how many shares are bought, the cart must hold that many before the server can name the price;
   * true tells that it is asked again.
   */
  async function followCoupon({ order: [entry] }: OrderCheck): Promise<boolean> {
    if (!entry) return false
    const used = ownCoupon ? withCoupon(entry, ownCoupon.id) : entry
    const wanted = isOn(item.value.is_first_buy) ? 1 : couponCount(used, item.value.price ?? 0)
    if (wanted === inCart) return false
    ownCoupon ??= { id: used.order.use_store_coupon }
    single.count = wanted
    await changeCart()
    return true
  }

  // --- Changes by the buyer ---

  const teamChoice = () => teams.value.map(({ team_id = 0, count }) => ({ team_id, num: count }))

  async function changeCart() {
    if (boxes) return
    const cart = byTeam ? { cart_num: 1, team_info: teamChoice() } : { cart_num: single.count }
    total.value = undefined
    try {
      await whileLoading(() => changeCartNum(cartId, { ...cart, ...(isFree && { act_id: activityId }) }))
    } catch (error) {
      const text = failureText(error)
      const byCoupon = way.value === 'coupon'
      void toast(byCoupon && text.includes('库存不足') ? '商品库存不足，请选择其他商品购买' : text)
      if (byCoupon) {
        if (!payable) return // without a price; the next press of the pay button tries again
        ownCoupon = payable
        payable = undefined
        return checkPrices()
      }
      await pause(800)
      return load()
    }
    if (!byTeam) inCart = cart.cart_num
    await loadAddress()
    mayFit = true
  }

  function edit(line: Line, change: Change) {
    if (frozen.value || !isReady.value) return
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
    mayFit = true
    total.value = undefined
    lastCheck++ // a check under way is about the former count
    void changeCart()
  }

  function takeCoupon(changed: OrderCheckGroup) {
    ownCoupon = { id: changed.order.use_store_coupon }
    if (way.value === 'coupon') void checkPrices()
    else useCoupon(changed)
  }

  function useCoupon(changed: OrderCheckGroup) {
    entries.value = entries.value.map((entry) => (sameId(entry.mer_id, changed.mer_id) ? changed : entry))
    if (check.value) total.value = chosenTotals(entries.value, check.value, item.value, byTeam, isFree).total
  }

  const pointsRate = ref<Amount>()
  /** What the purchase costs in points; undefined while nobody knows. */
  const points = computed(() => {
    if (!byTeam) return query.sell_price ? ceil(times(number('sell_price'), shares.value)) : undefined
    if (pointsRate.value === undefined) return undefined
    const goods = teams.value.reduce((sum, { secret_price, count }) => add(sum, times(secret_price ?? 0, count)), 0)
    return ceil(times(goods, pointsRate.value))
  })

  getconfig()
    .then(async ({ data }) => {
      pointsRate.value = data.point_buy_rate ?? 0
      notes.value = await paymentNotes(data)
    })
    .catch(() => {})
  void load()

  return {
    isLuckyBox,
    productId,
    cartId,
    productKey: query.product_key ?? '',
    activityId,
    way,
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
    isReady,
    /** The coupon is worth more than what it pays for. */
    losesCoupon: computed(() => {
      const order = entries.value[0]?.order
      const isUsed = way.value === 'coupon' && Number(order?.use_store_coupon) > 0
      return isUsed && Number(order?.coupon_old_price) > Number(order?.total_price)
    }),
    isLimited: hasReachedLimit,
    firstBuy,
    saving,
    points,
    rates: computed(() => {
      const rows = notes.value.showsRates ? (item.value.secret_name_rate ?? []) : []
      return rows.map(({ secret_name, rate }) => `${cut(secret_name, 32)}：${percent(rate)}`)
    }),
    explanation: computed(() => notes.value.explanation),
    teamChoice,
    fitStock,
    edit,
    takeCoupon,
    goBack,
    checkPrices,
  }
}

export type BreakOrder = ReturnType<typeof useBreakOrder>
