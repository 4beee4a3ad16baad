import { computed, nextTick, reactive, watch } from 'vue'
import { sendGift } from '@/api/cart'
import type { Amount, Id } from '@/api/endpoint'
import { toast } from '@/platform/dialogs'

export interface SpecValue {
  attr: string
  check?: boolean
}

export interface GoodsInfo {
  product_id?: Id
  store_id?: Id
  store_name?: string
  price?: Amount
  attr?: { attr_name: string; attr_value: SpecValue[] }[]
  sku?: Record<string, { stock: number; unique: string; image?: string }>
}

export interface QuantityProps {
  popupType: number
  popupShare: boolean
  max_num: number
  preinput: number
  stock: number
  productinfo: GoodsInfo
  productType: string
}

const OUT_OF_STOCK = '商品库存不足，请联系客服'
const fresh = () => ({
  sel_num: 1,
  input_num: '1',
  producttype: '',
  currStock: 0,
  unique: '',
  giftID: 0 as Id,
})

/** How many, and of which kind: the checks behind the quantity popup. A gift is limited by `max_num` alone. */
export function useQuantity(props: QuantityProps, giftFailed: (error: unknown) => void) {
  const state = reactive(fresh())
  const isGift = computed(() => props.popupType === 1 && props.popupShare)
  const checksStock = computed(() => props.popupType === 6 || (props.popupType === 1 && !props.popupShare))
  const scarce = () => checksStock.value && state.currStock < props.max_num
  let resetting: ReturnType<typeof setTimeout> | undefined
  let asking: Promise<unknown> | undefined

  function setCount(count: number) {
    state.sel_num = count
    state.input_num = String(count)
    if (isGift.value) void askGift(count)
  }

  /** A gift's id belongs to its quantity: a new quantity drops the old id, and only the newest reply counts. */
  async function askGift(num: number) {
    state.giftID = 0
    const { product_id = '', store_id = '' } = props.productinfo
    const asked = sendGift(product_id, { store_id, num })
    asking = asked
    try {
      const { message } = await asked
      if (asking === asked) state.giftID = message
    } catch (error) {
      if (asking === asked) giftFailed(error)
    } finally {
      if (asking === asked) asking = undefined
    }
  }

  function takeTyped() {
    if (state.input_num === String(state.sel_num)) return
    const count = Number(state.input_num) || 0
    const refuse = (text: string) => {
      state.input_num = String(state.sel_num)
      void toast(text)
    }
    if (count < 1) return refuse('请输入大于0的数量')
    if (state.input_num.includes('.')) return refuse('请输入整数')
    if (scarce() && count >= state.currStock) {
      void toast(OUT_OF_STOCK)
      return setCount(Math.max(1, state.currStock))
    }
    if (count > props.max_num) void toast(`提货不能超过最多数量${props.max_num}`)
    setCount(Math.min(count, props.max_num))
  }

  /** Takes the kind of goods by its key; one that isn't sold has no stock. */
  function takeSpec(key: string) {
    const spec = props.productinfo.sku?.[key]
    Object.assign(state, { producttype: spec ? key : '', currStock: spec?.stock ?? 0, unique: spec?.unique ?? '' })
  }
  watch(() => props.productType, takeSpec)
  const markedSpec = () =>
    (props.productinfo.attr ?? [])
      .flatMap(({ attr_value }) => attr_value.filter(({ check }) => check))
      .map(({ attr }) => attr)
      .join(',')

  return {
    state,
    canMinus: computed(() => state.sel_num > 1),
    canPlus: computed(() => state.sel_num < props.max_num && !(scarce() && state.sel_num >= state.currStock)),
    takeTyped,
    minus: () => state.sel_num > 1 && setCount(state.sel_num - 1),
    plus() {
      if (scarce() && state.sel_num >= state.currStock) return void toast(OUT_OF_STOCK)
      if (state.sel_num < props.max_num) setCount(state.sel_num + 1)
    },
    choose(attribute: SpecValue[], value: SpecValue) {
      for (const other of attribute) other.check = other === value
      takeSpec(markedSpec())
      setCount(1)
    },
    async prepare() {
      clearTimeout(resetting)
      await nextTick()
      Object.assign(state, fresh())
      // What is marked is what gets bought, also when it was marked before the popup closed.
      if (props.popupType === 6) takeSpec(markedSpec() || props.productType)
      if (props.popupType === 1 && !props.popupShare) state.currStock = props.stock
      if (props.preinput > 1) {
        state.input_num = String(props.preinput)
        takeTyped()
      } else setCount(1)
    },
    resetSoon() {
      clearTimeout(resetting)
      asking = undefined
      resetting = setTimeout(() => Object.assign(state, fresh()), 300)
    },
    /** Whether it may be confirmed; says why not. A gift waits for the id of its quantity. */
    async mayConfirm(): Promise<boolean> {
      takeTyped() // some phones leave the focus in the field
      while (asking) {
        await asking.catch(() => {})
        if (!asking && !state.giftID) return false // its failure has been told
      }
      const refusal =
        checksStock.value && state.currStock < 1
          ? OUT_OF_STOCK
          : isGift.value && !state.giftID
            ? '赠送失败，请稍后重试'
            : undefined
      if (refusal) void toast(refusal)
      return !refusal
    },
    checksStock,
  }
}
