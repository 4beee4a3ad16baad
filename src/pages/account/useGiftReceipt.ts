/*
 * Turns gift ids from the page's query into received gifts. Setup puts each id in the cache under
 * its kind; every showing while logged in sends the cached ids, one request per kind, and the
 * reply's status picks an Outcome. That outcome decides whether the id is forgotten, which modal
 * appears and whether its confirm button leads on to another page. GOODS holds the outcomes of
 * `giftid`, CARDS those of the other kinds.
 */
import { PRODUCT_TYPE } from '@/api/codes'
import type { Envelope, Id } from '@/api/endpoint'
import { receiveGiftCardKey, receiveGiftStoreProduct, recStoreGift } from '@/api/warehouse'
import { takeQuery } from '@/composables/takeQuery'
import { cache } from '@/platform/cache'
import { modal } from '@/platform/dialogs'
import { onShow, openPage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { GIFTS } from '@/services/belongings'
import { forAsker } from '@/services/session'
import { isLogin } from '@/store/app'
import { isGiven } from '@/utils/values'

type Kind = (typeof GIFTS)[number]
interface Outcome {
  title?: string
  confirmText?: string
  closeText?: string
  /** The gift isn't tried again. */
  over?: boolean
}

/**
 * The same names serve as query key, cache key and choice of request.
 */
const RECEIVE = {
  giftid: recStoreGift,
  card_book_gift_id: receiveGiftStoreProduct,
  card_key_gift_id: receiveGiftCardKey,
}
/**
 * `tell` recognises success by this very object, so a copy of it in a table would set no red dot
 * and call no `received`.
 */
const RECEIVED: Outcome = { title: '领取成功', confirmText: '前往查看', over: true }
const NEEDS_ADDRESS: Outcome = { title: '收到赠送', confirmText: '前往创建' }
const REFUSED: Outcome = { title: '领取失败', over: true }

/**
 * A status that isn't listed shows nothing and leaves the id in the cache. 400 has no title, so it
 * drops the id without a word.
 */
const GOODS: Record<number, Outcome> = {
  200: RECEIVED,
  400: { over: true },
  451: REFUSED,
  452: NEEDS_ADDRESS,
  453: REFUSED,
  454: { title: '赠送待领取', closeText: '知道了', over: true },
  455: { title: '已被领取', confirmText: '前往查看', over: true },
  456: { title: '赠送失效', confirmText: '前往查看', over: true },
}
const CARDS: Record<number, Outcome> = { 200: RECEIVED, 400: REFUSED, 452: NEEDS_ADDRESS }

interface GiftInfo {
  group_schedule_id?: Id
  pay_type?: number | string
  order_id?: Id
  product_type?: number | string
}

/**
 * Receives the gifts that the page was opened with, as soon as somebody is logged in. A gift's id survives restarts until
 * an outcome ends it; a gift that lacks an address is tried again at the next showing.
 */
export function useGiftReceipt(received: () => void) {
  for (const kind of GIFTS) {
    const id = takeQuery(kind)
    if (id) cache.set(kind, id)
  }

  // `receive` holds its kind here until the modal is answered, so a showing in the meantime
  // neither sends the id twice nor opens a second modal.
  const underWay = new Set<Kind>()
  async function receive(kind: Kind) {
    const id = cache.get<Id>(kind)
    if (!id || underWay.has(kind)) return
    underWay.add(kind)
    try {
      await tell(
        kind,
        (await forAsker<Envelope<unknown>>(RECEIVE[kind](id))) as Envelope<{ gift_info?: GiftInfo } | null>,
      )
    } catch {
      // No reply, or not for who is here now: the next showing tries again.
    } finally {
      underWay.delete(kind)
    }
  }

  async function tell(kind: Kind, { status, message, data }: Envelope<{ gift_info?: GiftInfo } | null>) {
    const outcome = (kind === 'giftid' ? GOODS : CARDS)[status]
    if (!outcome) return
    const { title, confirmText, closeText = '关闭', over } = outcome
    // Cleared before the modal opens, so an ended gift isn't sent again even if the modal is never
    // answered.
    if (over) cache.clear(kind)
    if (outcome === RECEIVED) {
      setStorage('giftReciverSuccess_redDot', true)
      received()
    }
    if (!title) return
    // Without a confirmText the close text becomes the only button: 454 shows just "知道了", while
    // 452 offers "前往创建" beside the default "关闭".
    const buttons = confirmText ? { confirmText, cancelText: closeText } : { confirmText: closeText, showCancel: false }
    const confirmed = await modal({ title, content: message, ...buttons })
    // A declined 452 is therefore final for a goods gift, while for cards the id stays and the
    // modal comes back at the next showing.
    if (confirmed && confirmText) void look(status, kind === 'card_key_gift_id' ? data?.gift_info : undefined)
    else if (kind === 'giftid') cache.clear(kind) // only who turns a goods gift away forgets it
  }

  // The checks run from the most specific target to the vaguest: the address form, a schedule's
  // order, then the opened card, which needs both pay_type and order_id. Lacking either, a 200
  // leads to the gift record with type 2, a 455 with type 1.
  function look(status: number, info?: GiftInfo) {
    if (status === 452) return openPage('pages/users/user_address/index')
    const { group_schedule_id, pay_type, order_id, product_type } = info ?? {}
    if (isGiven(group_schedule_id)) return openPage('pages/users/kunorderdetail/index', { id: group_schedule_id })
    if (!isGiven(pay_type) || !isGiven(order_id))
      return openPage('pages/users/user_gift_record/index', { type: status === 200 ? 2 : 1 })
    const type = Number(product_type) === PRODUCT_TYPE.luckyBox ? 1 : 0
    return openPage('pages/tear_down_card/my_open_card/details', { pay_type, order_id, type })
  }

  onShow(() => isLogin.value && GIFTS.forEach(receive))
}
