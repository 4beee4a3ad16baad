import { computed, ref, shallowRef } from 'vue'
import {
  type BookCard,
  type CardBook,
  drawCardBookAchieve,
  getCardBookCategory,
  getStoreCardBookDetail,
  repeatExchangePoints,
} from '@/api/draws'
import type { Id } from '@/api/endpoint'
import { useSend } from '@/composables/useSend'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { add, times } from '@/utils/money'
import { isOn } from '@/utils/values'

const owned = ({ product_num }: BookCard) => Number(product_num)

/** What the cards that somebody has more than once are worth. */
export function repeatsOf(cards: BookCard[]) {
  const repeated = cards.filter((card) => owned(card) > 1 && Number(card.sell_price) > 0)
  return {
    count: repeated.reduce((sum, card) => sum + owned(card) - 1, 0),
    points: repeated.reduce((sum, card) => add(sum, times(owned(card) - 1, card.sell_price)), 0),
  }
}

/** A product's card books, of which one is open. */
export function useCardBook(product_id: string) {
  const tabs = shallowRef<{ card_book_id: Id; card_book_name: string }[]>([])
  const chosen = ref<Id>()
  const book = shallowRef<CardBook>()
  const hasFailed = ref(false)
  const prize = shallowRef<{ image: string; store_name: string }>()
  const cards = computed(() => book.value?.collectProductList ?? [])
  const state = computed(() => {
    const { is_achieve, collect_compass = 0, hava_collect_compass = 0 } = book.value ?? {}
    if (isOn(is_achieve)) return 'claimed'
    return Number(collect_compass) > 0 && Number(hava_collect_compass) >= Number(collect_compass) ? 'claimable' : 'open'
  })

  async function load(id = chosen.value) {
    hasFailed.value = false
    chosen.value = id
    try {
      await whileLoading(async () => {
        if (!tabs.value.length) {
          tabs.value = (await getCardBookCategory(product_id)).data
          chosen.value = tabs.value[0]?.card_book_id
        }
        const asked = chosen.value
        if (asked === undefined) return
        const { data } = await getStoreCardBookDetail(asked)
        if (asked === chosen.value) book.value = data
      }, '请稍等')
    } catch (error) {
      tellFailure(error)
      hasFailed.value = true
    }
  }

  function choose(id: Id) {
    if (id === chosen.value) return
    book.value = undefined // its buttons would act on the other book
    void load(id)
  }

  // Without an answer it may have happened all the same: only the book tells.
  const { run: exchange } = useSend(async () => {
    const { count, points } = repeatsOf(cards.value)
    if (!count || !points)
      return void modal({ title: '温馨提示', content: '暂无重复可兑换卡片', showCancel: false, confirmText: '知道了' })
    const content = `合计重复${count}张球员，共可兑换${points}积分是否兑换？`
    if (!(await modal({ title: '重复兑换', content, cancelText: '否', confirmText: '是' }))) return
    const { message } = await whileLoading(() => repeatExchangePoints(chosen.value!), '请稍等').finally(() => load())
    void toast(message && message !== 'success' ? message : '兑换成功')
  })

  const { run: claim } = useSend(async () => {
    if (state.value !== 'claimable') return
    const reply = whileLoading(() => drawCardBookAchieve(chosen.value!), '请稍等')
    prize.value = (await reply.finally(() => load())).data
  })

  return {
    tabs,
    chosen,
    book,
    cards,
    state,
    hasFailed,
    prize,
    gifts: computed(() => cards.value.filter((card) => owned(card) > 0)),
    load,
    choose,
    exchange,
    claim,
  }
}
