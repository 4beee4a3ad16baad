import { ref, shallowRef, watch } from 'vue'
import { type CartEntry, type OrderCheck, orderConfirm } from '@/api/checkout'
import { PRODUCT_TYPE } from '@/api/codes'
import { type BlessProduct, firstFreeOpen, getBlessProduct, getUserBlessPet, type Pet } from '@/api/draws'
import type { Amount, Id } from '@/api/endpoint'
import { getProductDetail } from '@/api/mall'
import { cartRequest, takeToCart } from '@/components/checkout/cart'
import { useWaitingOrder } from '@/components/draws/useWaitingOrder'
import { useDeed } from '@/composables/useDeed'
import { useLater } from '@/composables/useLater'
import { useOnce } from '@/composables/useOnce'
import { toast, whileLoading } from '@/platform/dialogs'
import { emitEvent } from '@/platform/events'
import { tellFailure } from '@/services/notices'
import { toLogin } from '@/services/session'
import { isLogin, uid } from '@/store/app'
import { isOn } from '@/utils/values'

export const RECORDS = 'pages/prayingPet/praying_pet_purchase_record'
const OPENING = 1600 // ms

/** Another squad is here: they ask for it. */
export const tellBubbles = () => emitEvent('petSonPageData', { isRefresh: true })

/** A box in the cart, with all that its order names. */
export interface BoxPurchase extends Pick<CartEntry, 'cart_id' | 'product_key'> {
  product_id: Id
  price: Amount
  points?: Amount
  checked: Pick<OrderCheck, 'order' | 'order_type' | 'order_price'>
}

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
  const waiting = useWaitingOrder(
    () => product.value?.product_id ?? 0,
    () => purchase.value !== undefined,
  )

  async function load() {
    hasFailed.value = false
    try {
      product.value = (await getBlessProduct()).data
    } catch (error) {
      if (product.value) return // what is there stays
      hasFailed.value = true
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
    tellBubbles()
  }

  const { run: openFree } = useDeed({
    about: () => 'free blessing',
    mask: '请稍等',
    send: () => firstFreeOpen.answer(),
    proof: { isDone: async () => !isOn((await getBlessProduct()).data.is_first_free) },
    success: '恭喜获得助威团',
    show: (pet) => (pet ? reveal(pet) : bought()),
    unknown: { text: '网络异常，请稍后查看是否已获得助威团' },
    renew: load,
  })

  async function choose({ product_id, product_price }: BlessProduct) {
    let points: Amount | undefined
    const ask = async () => {
      const { data } = await getProductDetail(product_id)
      points = data.sell_price
      const box = { ...data, product_type: PRODUCT_TYPE.blessingBox }
      return { ...cartRequest(String(product_id), box, { way: 'share' }), source: '' }
    }
    const entry = await takeToCart(ask, { records: RECORDS })
    if (!entry) return
    const { cart_id, product_key = 'no' } = entry
    const { data } = await whileLoading(() => orderConfirm({ address_id: null, cart_id: [cart_id], pay_type: '' }))
    const { order, order_type, order_price } = data
    purchase.value = {
      cart_id,
      product_key,
      product_id,
      price: product_price,
      points,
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
    if (!purchase.value && !waiting.mayBuy()) return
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
    purchase.value = undefined // the next user of the phone has nothing to do with it
    void load()
    void remember()
  }
  watch(uid, begin, { immediate: true }) // whether a box is free depends on who has logged in
  return {
    product,
    hasFailed,
    load,
    before,
    won,
    isOpening,
    showsPet,
    pays,
    purchase,
    waiting,
    bless,
    drop,
    bought,
    remember,
  }
}
