import { REFUSED } from '@/api/codes'
import type { Envelope } from '@/api/endpoint'
import { isExpired } from '@/api/request'
import { modal, toast } from '@/platform/dialogs'
import { openPage, type PageName, topPage } from '@/platform/pages'
import { askRealName, toLogin } from '@/services/session'

export interface WaysOn {
  /** Where an unpaid order waits. */
  records: PageName
  follow?: () => unknown
  /** Whom to follow, as the buyer knows him. */
  merchant?: string
}

/**
 * Leads a refused buyer to what the server misses. False where there is nothing but the message, or where the page knows
 * better what to do, as when others were quicker.
 */
export async function leadOn({ status, message }: Envelope, ways: WaysOn): Promise<boolean> {
  const ask = async (title: string, confirmText: string, cancelText: string, go: () => unknown) => {
    if (await modal({ title, confirmText, cancelText })) await go()
  }
  const code = Number(status)
  if (isExpired(code)) toLogin()
  else if (message === '未录入地址') {
    const page = topPage.value
    await toast(message)
    if (topPage.value === page) void openPage('pages/users/user_address_list/index')
  } else if (code === REFUSED.realName) await askRealName(message || '请求失败')
  else if (code === REFUSED.mustFollow && ways.follow)
    await ask(`购买该商品需先关注该${ways.merchant ?? '商家'}`, '关注', '取消', ways.follow)
  else if (code === REFUSED.maintenance)
    await modal({ title: message || '系统维护中，暂时无法购买', confirmText: '知道了', showCancel: false })
  else if (code === REFUSED.unpaidOrder)
    await ask('您存在待支付的订单，请先前往支付或取消', '前往', '关闭', () => openPage(ways.records))
  else return false
  return true
}
