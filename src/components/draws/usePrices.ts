import { computed, ref, shallowRef } from 'vue'
import { getconfig } from '@/api/app'
import { changeCartNum, getcartRandom, type OrderCheckGroup, orderConfirm } from '@/api/checkout'
import type { Envelope, Id } from '@/api/endpoint'
import { handled } from '@/api/request'
import { type PaymentNotes, paymentNotes } from '@/components/checkout/paymentNotes'
import { useOnce } from '@/composables/useOnce'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { newestOnly } from '@/utils/newest'
import { isGiven, sameId } from '@/utils/values'
import type { Purchase } from './kinds'
import { amountToPay, checkedEntry, drawsTotal, savingOf } from './prices'

/** As many are bought by those to whom the operator offers this product as new users. */
const NEW_USERS_COUNT = 3

/**
 * What a purchase costs, as the server reckons it: anew after each change of the count or the coupon. `gone`: it can't be
 * had any more as it stands in the cart, since others have bought meanwhile.
 */
export function usePrices({ kind, cart_id, product, sale, num }: Purchase, gone: () => void) {
  const count = ref(num)
  const entry = shallowRef<OrderCheckGroup>()
  const orderType = ref<Id>(0)
  const discount = ref<number>()
  const hasFailed = ref(false)
  const notes = shallowRef<PaymentNotes>({ explanation: '', showsRates: false })
  const total = computed(() => entry.value && drawsTotal(entry.value, sale))
  /** Undefined until the server has named the price: nothing can be ordered before that. */
  const toPay = computed(() => {
    if (total.value === undefined || discount.value === undefined) return undefined
    return amountToPay(total.value, discount.value)
  })

  const begin = newestOnly()
  /** Only the newest answer counts. */
  async function reckon(ask: () => Promise<OrderCheckGroup | undefined>) {
    const isNewest = begin()
    discount.value = undefined
    hasFailed.value = false
    try {
      const asked = await ask()
      if (!isNewest()) return
      if (!asked) throw { msg: '价格获取失败，请重试' }
      const coupon = asked.coupon?.findLast(({ checked }) => checked)?.coupon
      const { data } = await getcartRandom({
        product_id: product.product_id,
        num: count.value,
        coupon_id: coupon?.coupon_id ?? 0,
        fleet_schedule_id: kind === 'pool' ? 0 : (sale.schedule_id ?? 0),
      })
      if (!isNewest()) return
      entry.value = asked
      discount.value = Number(data.randomAmout) || 0
    } catch (error) {
      if (!isNewest()) return
      hasFailed.value = true
      if (handled(error as Envelope)) return
      tellFailure(error)
      if ((error as Partial<Envelope>).status) gone() // the server's own word, not a lost one
    }
  }

  const check = () =>
    reckon(async () => {
      const answer = await orderConfirm.answer({ cart_id: [cart_id], address_id: 0, pay_type: '' })
      if (answer?.status !== 200) throw answer ?? { msg: '价格获取失败，请重试' }
      const { data } = answer
      orderType.value = data.order_type
      count.value = Number(data.order[0]?.list?.[0]?.cart_num) || count.value
      return checkedEntry(data)
    })

  const { run: changeCount } = useOnce(async (wanted: number) => {
    begin() // a price under way is that of the former count
    discount.value = undefined
    try {
      await whileLoading(() => changeCartNum(cart_id, { cart_num: wanted }))
    } catch (error) {
      tellFailure(error)
      return gone()
    }
    count.value = wanted
    await check()
  })

  void check()
  getconfig()
    .then(async ({ data }) => {
      const { new_user_manghe_id: id } = data
      if (isGiven(id) && sameId(id, product.product_id) && count.value !== NEW_USERS_COUNT)
        void changeCount(NEW_USERS_COUNT)
      notes.value = await paymentNotes(data)
    })
    .catch(() => {})

  return {
    count,
    entry,
    orderType,
    discount,
    total,
    toPay,
    hasFailed,
    notes,
    saving: computed(() => (entry.value ? savingOf(entry.value, sale) : 0)),
    check,
    changeCount,
    takeCoupon: (changed: OrderCheckGroup) => reckon(async () => changed),
  }
}

export type Prices = ReturnType<typeof usePrices>
