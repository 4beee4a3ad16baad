/*
 * Turns a choice of shares, teams or boxes into a cart entry and opens the order page with what
 * that page reads from its query. A refusal is handled by way and status: it may close the sheet,
 * drop the chosen boxes and reload the break. The host supplies these effects on the page, while
 * `detail` supplies the product, the reward and the timers.
 */
import { REFUSED } from '@/api/codes'
import { type Choice, cartRequest, takeToCart } from '@/components/checkout/cart'
import { useOnce } from '@/composables/useOnce'
import { toast } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import type { BreakDetail } from './useBreakDetail'

interface Host {
  closeSheet: () => void
  /** The chosen boxes are gone. */
  dropChoice?: () => void
  follow: () => unknown
}

/** From a choice to the order page: one cart entry for one tap. */
export function useBreakCart(detail: BreakDetail, host: Host) {
  const { kind, productId, item, product, from, reward, query, later } = detail

  async function request(choice: Choice) {
    // The page loads the product a moment after the record, so a quick tap can come before it.
    if (!product.value) await detail.loadProduct()
    if (!product.value) throw '请求失败，请稍后重试'
    const free = reward.value > 0 ? { activityId: query.activity_id ?? '' } : undefined
    return cartRequest(productId.value, product.value, choice, free)
  }

  const { busy, run: buy } = useOnce(async (choice: Choice) => {
    // An undefined count becomes NaN and passes, which leaves the decision to the server.
    if (choice.way === 'share' && Number(item.value.surplus_num) === 0) {
      void detail.loadProduct()
      return void toast('已售罄')
    }
    const entry = await takeToCart(() => request(choice), {
      records: kind.pages.records,
      merchant: kind.type || choice.way === 'share' ? '商家' : '卡商',
      follow: host.follow,
      refused({ status, message }) {
        const isSoldOut = Number(status) === REFUSED.soldOut
        // Sold-out teams or boxes leave the sheet open, so that the buyer can choose others there.
        if (message === '未录入地址' || (isSoldOut && choice.way === 'share')) host.closeSheet()
        if (!isSoldOut) return
        host.dropChoice?.()
        later(1200, detail.refresh)
      },
    })
    if (!entry) return
    const opened = {
      product_id: productId.value,
      cart_id: entry.cart_id,
      product_key: entry.product_key,
      sell_price: product.value?.sell_price,
      ...(choice.way === 'teams' && { is_select_team: 1 }),
      ...(choice.way === 'boxes' && !kind.type && { is_random_box: 1 }),
      activity_id: query.activity_id,
      reward_count: reward.value,
      ...(choice.way === 'boxes' && { param: JSON.stringify(choice.boxes) }),
    }
    host.closeSheet()
    // Cleared after `opened` has been built, because `reward` is computed from it and
    // `reward_count` must still carry the invitation's value.
    from.value = ''
    await openPage(kind.pages.order, opened)
  })

  return {
    busy,
    buy(choice: Choice) {
      detail.askCounters()
      return buy(choice)
    },
  }
}
