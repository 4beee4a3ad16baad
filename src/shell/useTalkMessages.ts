/*
 * Answers the requests of a partner's page that is shown over the app. A message passes the check
 * of its origin and name, then its action picks a handler from `actions`, which gets the message's
 * data or an empty object. Handlers buy a box, open goods, play a sound, send the user's boxes
 * back or take the talk off the screen. The sound belongs to the scope that called this and ends
 * with it.
 */
import { onScopeDispose } from 'vue'
import { postCartAdd } from '@/api/checkout'
import type { Id } from '@/api/endpoint'
import { getProductDetail } from '@/api/mall'
import { getStoreList } from '@/api/warehouse'
import { openMicrophone } from '@/platform/camera'
import { modal, whileLoading } from '@/platform/dialogs'
import { playAudio } from '@/platform/media'
import { openPage } from '@/platform/pages'
import { onWebMessage } from '@/platform/webview'
import { leaveTalk, tellTalk } from '@/services/floatingBall'
import { openMallGoods } from '@/services/openers'
import { isGiven } from '@/utils/values'

interface Fields {
  id?: Id
  kabao_id?: Id
  number?: number
  url?: string
  webrtc?: string
  msg?: string
}
const [USUAL_BOX, USUAL_GOODS] = [1822, 4049]
const ORIGIN = 'pelino'

/** What the partner's page asks the app for. Its reports and visits are heard with those of all web pages. */
export function useTalkMessages(partner: string) {
  let stopSound = () => {}
  let wasAsked = false

  async function buyBox({ id = USUAL_BOX, number = 1, kabao_id }: Fields) {
    const { data: box } = await getProductDetail(id)
    const entry = { is_new: 1, product_id: id, cart_num: number, product_type: 0 } as const
    const { data: cart } = await postCartAdd({ ...entry, product_attr_unique: box.sku?.['']?.unique ?? '' })
    const query = { is_manghe: 1, cartId: cart.cart_id, origin: ORIGIN, card_bag_product_id: kabao_id }
    // The talk hides only once the order page is open; if that fails, the user still has the talk
    // in front of him.
    if (await openPage('pages/users/order_confirm/order_pay', query)) leaveTalk('hidden')
  }

  async function askMicrophone({ msg }: Fields) {
    // Set only after a refusal, so the hint shows once, while a granted microphone can be asked
    // for again.
    if (msg !== 'audio permission' || wasAsked) return
    const track = await openMicrophone().catch(() => undefined)
    // The track serves only to bring up the permission, so it is released at once.
    track?.stop()
    if (track) return
    wasAsked = true
    void modal({ title: '提示', content: '需要授权录音请重新打开app，或者去设置', showCancel: false })
  }

  const actions: Record<string, (data: Fields) => unknown> = {
    hideWebView: () => leaveTalk('hidden'),
    closeWebView: () => leaveTalk('closed'),
    payManghe: (data) => whileLoading(() => buyBox(data), ''),
    userStoreManghe: async () => {
      const { data } = await getStoreList()
      tellTalk(
        'userMangheList',
        data.filter(({ product }) => isGiven(product?.is_manghe)),
      )
    },
    // The app has no pages for these boxes.
    mangheDetail: () => leaveTalk('hidden'),
    kabaoDetailNew: () => leaveTalk('hidden'),
    goodsDetail({ id = USUAL_GOODS }) {
      leaveTalk('hidden')
      return openMallGoods(id, ORIGIN)
    },
    playVideo({ webrtc, url }) {
      // One sound at a time: the old one stops first, and a message without an address merely ends
      // it.
      stopSound()
      const address = webrtc || url
      stopSound = address ? playAudio(address) : () => {}
    },
    error: askMicrophone,
  }

  onWebMessage(async ({ data: message, origin }) => {
    const { name, arg } =
      (message as { data?: { name?: string; arg?: { action?: string; data?: Fields } } })?.data ?? {}
    if (origin !== partner || name !== 'postMessage') return
    // Looks at own keys only, so a name such as "toString" finds no handler.
    const action = Object.hasOwn(actions, arg?.action ?? '') ? actions[arg!.action!] : undefined
    await Promise.resolve(action?.(arg?.data ?? {})).catch(console.warn)
  })
  // The arrow reads `stopSound` at the end; passing the variable itself would keep the first,
  // empty function.
  onScopeDispose(() => stopSound())
}
