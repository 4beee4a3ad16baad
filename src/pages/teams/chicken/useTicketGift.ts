/*
 * Turns one unsent chicken ticket of an order into a gift and offers to share it as a card. The
 * gift is made on the server first, since the card's path carries its id; only then is the user
 * asked.
 */
import type { ChickenOrder } from '@/api/chicken'
import { AWARD, KEY_GIFT } from '@/api/codes'
import { sendSecretGift } from '@/api/records'
import { useSend } from '@/composables/useSend'
import { PACK_CONFIG } from '@/config/app'
import { modal, toast } from '@/platform/dialogs'
import { canShareCards, shareCard } from '@/services/share'
import { isGiven } from '@/utils/values'

/** Gives one chicken ticket to a friend: the first that isn't given away yet. */
export function useTicketGift() {
  const { run: make } = useSend(
    async ({ ka_mi, chicken_fleet_schedule_info: { product_id = '', fleet_name } }: ChickenOrder) => {
      const ticket = ka_mi.find(
        ({ award_product_id, is_send }) => Number(award_product_id) === AWARD.ticket && !isGiven(is_send),
      )
      if (!ticket) return
      // Checked before the request, so that no gift is made that can't be shared from here.
      if (!canShareCards()) return void toast('请先安装微信，再赠送给好友')
      const gift = { num: 1, opt_type: KEY_GIFT.tickets, secret_id: [ticket.id] } as const
      // `as const` makes the id list readonly; the spread hands over a mutable copy.
      const { message: id } = await sendSecretGift(product_id, { ...gift, secret_id: [...gift.secret_id] })
      // Not awaited, so the sending ends, and its mask with it, while the question is still open.
      if (id) void ask(id, fleet_name)
    },
    { mask: true },
  )

  async function ask(id: string, name: string) {
    const content = '好友点击链接后即完成领取。平台提供赠送功能，仅用于好友之间相互赠送，不得作为其他用途'
    // Cancelling skips only the sharing; the gift has already been made.
    if (!(await modal({ title: '赠送提示', content, confirmText: '赠送', cancelText: '取消' }))) return
    const card = {
      title: `好友赠送【${name}】吃鸡票1张，点击领取`,
      picture: `${PACK_CONFIG.ImagePrefix}public/fan_new_logo.png`,
      path: `pages/user/index?card_key_gift_id=${encodeURIComponent(id)}`,
    }
    await shareCard(card, '赠送')
  }
  return make
}
