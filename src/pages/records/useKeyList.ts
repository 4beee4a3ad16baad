/*
 * Lists a buyer's keys of one product, with a search word and a filter, and lets keys be given
 * away. Depending on the query it shows either the plain list or the one for giving. A gift takes
 * two steps: give turns the chosen keys into a gift on the server, and share then sends it to a
 * friend.
 */
import { ref } from 'vue'
import type { CardKey } from '@/api/breaks'
import { KEY_GIFT } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import { openCardSecretMyListApi, openCardSecretSendLst, sendSecretGift } from '@/api/records'
import { usePagedList } from '@/composables/usePagedList'
import { useSend } from '@/composables/useSend'
import { PACK_CONFIG } from '@/config/app'
import { toast } from '@/platform/dialogs'
import { onShow, usePage } from '@/platform/pages'
import { breakPages } from '@/services/breakPages'
import { canShareCards, shareCard } from '@/services/share'

/**
 * The position of a name is the status sent to the server, so the order matters.
 */
export const FILTERS = ['默认排序', '只显示限编'] as const

export function useKeyList() {
  const { route, query } = usePage()
  const { product_id = '0', pay_type = '', order_id = '', product_name = '' } = query
  // Taken from the route, because type in this page's query says whether keys are to be given.
  const type = route === breakPages(1).keys ? 1 : 0
  const gives = query.type === '1'
  const giftType = type ? KEY_GIFT.luckyBoxes : KEY_GIFT.cardKeys

  const typed = ref('')
  const filter = ref<string>(FILTERS[0])
  // Apart from typed, so that half-typed text doesn't slip into the request for the next page.
  let keyword = ''
  const list = usePagedList<CardKey>({
    limit: 20,
    load: async (page, limit) => {
      const status = FILTERS.indexOf(filter.value as (typeof FILTERS)[number])
      const wanted = { keyword, status, limit, page, product_id }
      if (!gives) return (await openCardSecretMyListApi(wanted, type)).data
      return (await openCardSecretSendLst({ ...wanted, is_xianbian: status, pay_type, order_id }, type)).data
    },
  })
  if (gives) onShow(list.renew)
  else void list.reload()

  /** In the order of the taps. */
  const chosen = ref<Id[]>([])
  function choose({ secret_id }: CardKey) {
    const others = chosen.value.filter((id) => id !== secret_id)
    // A shorter list means that the key was already chosen: with 5 and 7 chosen, tapping 5 leaves
    // 7, and tapping 9 gives 5, 7, 9.
    chosen.value = others.length < chosen.value.length ? others : [...others, secret_id]
  }

  /** A gift that was made and waits to be sent to a friend. */
  const gift = ref<{ id: string; num: number }>()
  const { run: give } = useSend(
    async () => {
      const secret_id = [...chosen.value]
      const num = secret_id.length
      if (!num) return
      // Checked before the request, so that no gift is made that couldn't be shared from here.
      if (!canShareCards()) return void toast('请先安装微信，再赠送给好友')
      // The id of the new gift comes in the message field of the reply.
      const { message: id } = await sendSecretGift(product_id, { num, opt_type: giftType, secret_id })
      gift.value = { id, num }
    },
    { mask: true },
  )

  async function share() {
    // May only be called while a gift is waiting.
    const { id, num } = gift.value!
    gift.value = undefined
    const card = {
      title: `好友赠送【${product_name}】卡密${num}张，点击领取`,
      picture: `${PACK_CONFIG.ImagePrefix}public/fan_new_logo.png`,
      path: `pages/user/index?card_key_gift_id=${encodeURIComponent(id)}`,
    }
    // If sharing doesn't succeed, the keys stay chosen.
    if (id && (await shareCard(card, '赠送'))) chosen.value = [] // they are on their way
  }

  return {
    list,
    typed,
    filter,
    chosen,
    isLuckyBox: type === 1,
    gives,
    giftType,
    choose,
    gift,
    give,
    share,
    /** By its button or by leaving the field, which may both tell the same. */
    search(word: string) {
      // The second of two equal calls ends here and doesn't restart the list.
      if (word === keyword) return
      keyword = word
      void list.restart()
    },
    changeFilter(name: string) {
      if (name === filter.value) return
      filter.value = name
      void list.restart()
    },
  }
}
