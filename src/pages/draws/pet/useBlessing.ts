import { ref, shallowRef, watch } from 'vue'
import { type CartEntry, type OrderCheck, orderConfirm } from '@/api/checkout'
import { PRODUCT_TYPE } from '@/api/codes'
import { type BlessProduct, firstFreeOpen, getBlessProduct, getUserBlessPet, type Pet } from '@/api/draws'
import type { Amount, Id } from '@/api/endpoint'
import { getProductDetail } from '@/api/mall'
import { cartRequest, takeToCart } from '@/components/checkout/cart'
import { openOrders } from '@/components/checkout/openOrders'
import { useLater } from '@/composables/useLater'
import { useOnce } from '@/composables/useOnce'
import { toast, whileLoading } from '@/platform/dialogs'
import { emitEvent } from '@/platform/events'
import { tellFailure } from '@/services/notices'
import { toLogin } from '@/services/session'
import { isLogin, uid } from '@/store/app'
import { isOn, sameId } from '@/utils/values'

export const RECORDS = 'pages/prayingPet/praying_pet_purchase_record'
const OPENING = 1600 // ms
const PAY_TIME = 15 * 60_000

/** Another squad is here: they ask for it. */
export const tellBubbles = () => emitEvent('petSonPageData', { isRefresh: true })

/** A box in the cart, with all that its order names. It is kept with an open order, so that a reload finds it. */
export interface BoxPurchase extends Pick<CartEntry, 'cart_id' | 'product_key'> {
  uid: Id | null
  product_id: Id
  price: Amount
  checked: Pick<OrderCheck, 'order' | 'order_type' | 'order_price'>
}

/** An order that can still be paid, from before a reload; the next user of the phone has nothing to do with it. */
function orderedBefore(): BoxPurchase | undefined {
  const orders = openOrders.all().filter(({ time }) => time > Date.now() - PAY_TIME)
  const order = orders.find(({ records, order_id }) => records === RECORDS && order_id !== undefined)
  const purchase = order?.note as BoxPurchase | undefined
  return sameId(purchase?.uid, uid.value) ? purchase : undefined
}

/** A squad that came stays longer than the one before, even if it is the same. */
const isNew = (pet: Partial<Pet>, before?: Partial<Pet>) =>
  before !== undefined &&
  Number(pet.id) > 0 &&
  (pet.id !== before.id || Number(pet.surplus_time) > Number(before.surplus_time))

/** From the tap on the button to the squad that a box has brought. The first box is free, the next ones are bought. */
export function useBlessing() {
  const later = useLater()
  const product = shallowRef<BlessProduct>()
  const hasFailed = ref(false)
  /** The squad that was here before, once it is known, and the one that a box has just brought. */
  const before = shallowRef<Partial<Pet>>()
  const won = shallowRef<Partial<Pet>>({})
  const isOpening = ref(false)
  const showsPet = ref(false)
  const pays = ref(false)
  const purchase = shallowRef<BoxPurchase>()

  async function load() {
    hasFailed.value = false
    try {
      product.value = (await getBlessProduct()).data
    } catch (error) {
      hasFailed.value = !product.value
      tellFailure(error)
    }
  }
  const remember = async () => {
    const reply = await getUserBlessPet().catch(() => undefined)
    if (reply) before.value = reply.data ?? {}
  }

  function reveal(pet: Partial<Pet>) {
    won.value = pet
    isOpening.value = true
    later(OPENING, () => {
      isOpening.value = false
      showsPet.value = true
    })
    void load()
  }

  async function openFree() {
    try {
      reveal((await whileLoading(() => firstFreeOpen(), '请稍等')).data)
      tellBubbles()
    } catch (error) {
      tellFailure(error)
      // Its reply may have been lost: only a squad that wasn't here before has been won.
      const reply = await getUserBlessPet().catch(() => undefined)
      if (!reply || !isNew(reply.data ?? {}, before.value)) return load()
      reveal(reply.data)
      tellBubbles()
    }
  }

  async function choose({ product_id, product_price }: BlessProduct) {
    const ask = async () => {
      const { data } = await getProductDetail(product_id)
      return cartRequest(String(product_id), { ...data, product_type: PRODUCT_TYPE.blessingBox }, { way: 'share' })
    }
    const entry = await takeToCart(ask, { records: RECORDS })
    if (!entry) return
    const { cart_id, product_key = 'no' } = entry
    const { data } = await whileLoading(() => orderConfirm({ address_id: null, cart_id: [cart_id], pay_type: '' }))
    const { order, order_type, order_price } = data
    purchase.value = {
      uid: uid.value,
      cart_id,
      product_key,
      product_id,
      price: product_price,
      checked: { order, order_type, order_price },
    }
  }

  const { run: bless } = useOnce(async () => {
    if (isOpening.value) return
    if (!isLogin.value) {
      await toast('请先前往登录后，再继续购买')
      return toLogin()
    }
    if (!product.value) return load()
    if (isOn(product.value.is_first_free)) return openFree()
    try {
      if (!purchase.value) await choose(product.value)
      pays.value = purchase.value !== undefined
    } catch (error) {
      tellFailure(error)
    }
  })

  /** The next box needs a cart entry of its own. */
  function drop() {
    pays.value = false
    purchase.value = undefined
  }

  async function bought() {
    drop()
    try {
      reveal((await getUserBlessPet()).data)
    } catch (error) {
      tellFailure(error)
    }
  }

  const begin = () => {
    purchase.value = orderedBefore()
    void load()
    void remember()
  }
  watch(uid, begin, { immediate: true }) // whether a box is free depends on who has logged in
  return { product, hasFailed, load, before, won, isOpening, showsPet, pays, purchase, bless, drop, bought, remember }
}
