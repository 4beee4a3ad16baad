import { computed, reactive } from 'vue'
import type { Amount, Id } from '@/api/endpoint'
import { sendGift } from '@/api/warehouse'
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
  face: string
  isGift: boolean
  most: number
  count: number
  stock: number
  goods: GoodsInfo
  spec: string
}

const OUT_OF_STOCK = '商品库存不足，请联系客服'

/** How many, and of which kind: the checks behind the quantity popup. A gift is limited by `most` alone. */
export function useQuantity(props: QuantityProps, giftFailed: (error: unknown) => void) {
  /** The host's goods stay as they are: what is chosen is marked here. */
  const attr = (props.goods.attr ?? []).map(({ attr_name, attr_value }) => ({
    attr_name,
    attr_value: attr_value.map((value) => ({ ...value })),
  }))
  const state = reactive({ count: 1, typed: '1', attr, spec: '', stock: props.stock, unique: '', giftId: 0 as Id })
  const isGift = props.face === 'quantity' && props.isGift
  const checksStock = props.face === 'kind' || (props.face === 'quantity' && !props.isGift)
  const scarce = () => checksStock && state.stock < props.most
  let asking: Promise<unknown> | undefined

  function setCount(count: number) {
    state.count = count
    state.typed = String(count)
    if (isGift) void askGift(count)
  }

  /** A gift's id belongs to its quantity: a new quantity drops the old id, and only the newest reply counts. */
  async function askGift(num: number) {
    state.giftId = 0
    const { product_id = '', store_id = '' } = props.goods
    const asked = sendGift(product_id, { store_id, num })
    asking = asked
    try {
      const { message } = await asked
      if (asking === asked) state.giftId = message
    } catch (error) {
      if (asking === asked) giftFailed(error)
    } finally {
      if (asking === asked) asking = undefined
    }
  }

  /** The tap that leaves the field often confirms too: nobody has read a refusal yet, nor what the count of a gift became. */
  const UNSEEN = 500
  let corrected = 0
  function takeTyped() {
    const typed = Number(state.typed)
    correct()
    if (isGift && state.count !== typed) corrected = Date.now()
  }

  function correct() {
    if (state.typed === String(state.count)) return
    const count = Number(state.typed) || 0
    const refuse = (text: string) => {
      state.typed = String(state.count)
      corrected = Date.now()
      void toast(text)
    }
    if (count < 1) return refuse('请输入大于0的数量')
    if (state.typed.includes('.')) return refuse('请输入整数')
    if (scarce() && count >= state.stock) {
      void toast(OUT_OF_STOCK)
      return setCount(Math.max(1, state.stock))
    }
    if (count > props.most) void toast(`提货不能超过最多数量${props.most}`)
    setCount(Math.min(count, props.most))
  }

  /** Takes the kind of goods by its key; one that isn't sold has no stock. */
  function takeSpec(key: string) {
    const spec = props.goods.sku?.[key]
    Object.assign(state, { spec: spec ? key : '', stock: spec?.stock ?? 0, unique: spec?.unique ?? '' })
  }
  const markedSpec = () =>
    state.attr
      .flatMap(({ attr_value }) => attr_value.filter(({ check }) => check))
      .map(({ attr }) => attr)
      .join(',')

  // What is marked is what gets bought, whatever kind is named.
  if (props.face === 'kind') takeSpec(markedSpec() || props.spec)
  if (props.count > 1) {
    state.typed = String(props.count)
    takeTyped()
  } else setCount(1)

  return {
    state,
    canMinus: computed(() => state.count > 1),
    /** Also at the stock's end: the tap tells why it does nothing. */
    canPlus: computed(() => state.count < props.most),
    takeTyped,
    minus: () => state.count > 1 && setCount(state.count - 1),
    plus() {
      if (scarce() && state.count >= state.stock) return void toast(OUT_OF_STOCK)
      if (state.count < props.most) setCount(state.count + 1)
    },
    choose(attribute: SpecValue[], value: SpecValue) {
      for (const other of attribute) other.check = other === value
      takeSpec(markedSpec())
      setCount(1)
    },
    /** Whether it may be confirmed; says why not. A gift waits for the id of its quantity. */
    async mayConfirm(): Promise<boolean> {
      takeTyped() // some phones leave the focus in the field
      if (Date.now() - corrected < UNSEEN) return false
      while (asking) {
        await asking.catch(() => {})
        if (!asking && !state.giftId) return false // its failure has been told
      }
      const refusal =
        checksStock && state.stock < 1 ? OUT_OF_STOCK : isGift && !state.giftId ? '赠送失败，请稍后重试' : undefined
      if (refusal) void toast(refusal)
      return !refusal
    },
  }
}
