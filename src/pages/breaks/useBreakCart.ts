import type { CartCreateRequest, CartEntry } from '@/api/cart'
import type { Envelope, Id } from '@/api/endpoint'
import { isExpired } from '@/api/request'
import { type ProductDetail, postCartAddNoVerify } from '@/api/store'
import { useOnce } from '@/composables/useOnce'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { openPage, type PageName, topPage, usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { askRealName, toLogin } from '@/services/session'
import { REFUSED } from './refusals'
import type { BreakDetail } from './useBreakDetail'

/** What the buyer wants: any share, shares of some teams, or numbered boxes. */
export type Choice =
  { way: 'share' } | { way: 'teams'; teams: { team_id: Id; count: number }[] } | { way: 'boxes'; boxes: number[] }

/** The invite activity that pays for a free share. */
type FreeShare = { activityId: Id } | undefined

export function cartRequest(
  product_id: string,
  { sku, product_type }: Pick<ProductDetail, 'sku' | 'product_type'>,
  choice: Choice,
  free?: FreeShare,
): CartCreateRequest {
  return {
    cart_num: choice.way === 'boxes' ? choice.boxes.length : 1,
    is_new: 1,
    product_attr_unique: sku?.['']?.unique ?? '',
    product_id,
    product_type: Number(product_type),
    ...(choice.way === 'teams' && { team_info: choice.teams.map(({ team_id, count }) => ({ team_id, num: count })) }),
    ...(choice.way === 'boxes' && { select_number: choice.boxes }),
    ...(free && { act_id: free.activityId, is_free: 1 as const }),
  }
}

interface Host {
  orderPage: PageName
  /** Where an unpaid order of this kind waits. */
  recordsPage: PageName
  closeSheet: () => void
  /** The chosen boxes are gone. */
  dropChoice?: () => void
  follow: () => unknown
}

/** From a choice to the order page: one cart entry for one tap, and a way on for every refusal. */
export function useBreakCart(detail: BreakDetail, host: Host) {
  const { productId, item, product, from, reward, query, later } = detail
  const page = usePage()

  const ask = async (title: string, confirmText: string, cancelText: string, go: () => unknown) => {
    if (await modal({ title, confirmText, cancelText })) await go()
  }

  async function openOrder(choice: Choice, { cart_id, product_key }: CartEntry) {
    const opened = {
      product_id: productId.value,
      cart_id,
      product_key,
      sell_price: product.value?.sell_price,
      ...(choice.way === 'teams' && { is_select_team: 1 }),
      ...(choice.way === 'boxes' && { is_random_box: 1, param: JSON.stringify(choice.boxes) }),
      activity_id: query.activity_id,
      reward_count: reward.value,
    }
    host.closeSheet()
    from.value = ''
    await openPage(host.orderPage, opened)
  }

  async function refused(choice: Choice, { status, message }: Envelope<unknown>) {
    const text = message || '请求失败'
    if (isExpired(status)) return toLogin()
    if (message === '未录入地址') {
      host.closeSheet()
      later(1500, () => openPage('pages/users/user_address_list/index'))
    }
    switch (status) {
      case REFUSED.realName:
        return askRealName(text)
      case REFUSED.mustFollow: {
        const whom = choice.way === 'share' ? '商家' : '卡商'
        return ask(`购买该商品需先关注该${whom}`, '关注', '取消', host.follow)
      }
      case REFUSED.maintenance:
        return modal({ title: message || '系统维护中，暂时无法购买', confirmText: '知道了', showCancel: false })
      case REFUSED.unpaidOrder:
        return ask('您存在待支付的订单，请先前往支付或取消', '前往', '关闭', () => openPage(host.recordsPage))
      case REFUSED.soldOut:
        if (choice.way === 'share') host.closeSheet()
        host.dropChoice?.()
        later(1200, detail.refresh)
    }
    void toast(text)
  }

  const { busy, run: buy } = useOnce(async (choice: Choice) => {
    if (choice.way === 'share' && Number(item.value.surplus_num) === 0) {
      void detail.loadProduct()
      return void toast('已售罄')
    }
    try {
      const reply = await whileLoading(async () => {
        if (!product.value) await detail.loadProduct()
        if (!product.value) throw '请求失败，请稍后重试'
        const free = reward.value > 0 ? { activityId: query.activity_id ?? '' } : undefined
        return postCartAddNoVerify(cartRequest(productId.value, product.value, choice, free))
      })
      if (topPage.value !== page) return // the buyer has gone back meanwhile
      await (reply.status === 200 ? openOrder(choice, reply.data) : refused(choice, reply))
    } catch (error) {
      tellFailure(error, '请求失败')
    }
  })

  return {
    busy,
    buy(choice: Choice) {
      detail.askCounters()
      return buy(choice)
    },
  }
}
