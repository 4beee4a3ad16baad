/*
 * Shows one of a product's card books at a time and lets its owner exchange repeated cards or
 * claim the prize. `load` fills the tabs once and then the chosen book, from which the cards and
 * the state are computed. Both deeds carry the chosen book's id, take their proof from a fresh
 * reply of the server, and renew the book through `load`.
 */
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
import { useDeed } from '@/composables/useDeed'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { add, times } from '@/utils/money'
import { isOn } from '@/utils/values'

/**
 * The number may come as text. A missing one becomes NaN, which is neither above 1 nor above 0, so
 * such a card counts as not owned.
 */
const owned = ({ product_num }: BookCard) => Number(product_num)

/** What the cards that somebody has more than once are worth. */
export function repeatsOf(cards: BookCard[]) {
  // Cards without a positive price are left out of the count too, so that count and points speak
  // of the same cards.
  const repeated = cards.filter((card) => owned(card) > 1 && Number(card.sell_price) > 0)
  // One of each card stays. Three copies at 5 points and two at 2 give a count of 2 + 1 = 3 and 2
  // × 5 + 1 × 2 = 12 points.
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
    // This comes first, because a claimed book may still have all its cards and would otherwise
    // look claimable.
    if (isOn(is_achieve)) return 'claimed'
    // Without the first test a book with no target would be claimable, as 0 >= 0 holds. With a
    // target of 9, 9 cards make it claimable and 8 leave it open.
    return Number(collect_compass) > 0 && Number(hava_collect_compass) >= Number(collect_compass) ? 'claimable' : 'open'
  })

  async function load(id = chosen.value) {
    hasFailed.value = false
    chosen.value = id
    try {
      await whileLoading(async () => {
        // Asked until there are tabs, then not again. The first tab takes the place of whatever id
        // was passed.
        if (!tabs.value.length) {
          tabs.value = (await getCardBookCategory(product_id)).data
          chosen.value = tabs.value[0]?.card_book_id
        }
        // Another book may be chosen during the request. The id is kept to compare afterwards, so
        // that a late reply doesn't put the old book under the new tab.
        const asked = chosen.value
        if (asked === undefined) return
        const { data } = await getStoreCardBookDetail(asked)
        if (asked === chosen.value) book.value = data
      }, '请稍等')
    } catch (error) {
      hasFailed.value = true
      // A book that is already shown stays, and the failure is then left to `hasFailed` alone.
      if (!book.value) tellFailure(error)
    }
  }

  function choose(id: Id) {
    if (id === chosen.value) return
    book.value = undefined // its buttons would act on the other book
    void load(id)
  }

  // Counts in a fresh reply, since the cards on the page may date from before the exchange.
  const repeats = async () => repeatsOf((await getStoreCardBookDetail(chosen.value!)).data.collectProductList).count
  const { run: sendRepeats } = useDeed({
    about: () => `repeated cards ${chosen.value}`,
    mask: '请稍等',
    send: () => repeatExchangePoints.answer(chosen.value!),
    proof: { isDone: async () => (await repeats()) === 0 },
    // A bare 'success' is no text for a reader, so it gives way to the default.
    success: (answer) => (answer?.message && answer.message !== 'success' ? answer.message : '兑换成功'),
    unknown: { text: '网络异常，请稍后查看兑换结果' },
    // Wrapped, so that no argument can be taken for the id that `load` accepts.
    renew: () => load(),
  })
  async function exchange() {
    const { count, points } = repeatsOf(cards.value)
    if (!count || !points)
      return void modal({ title: '温馨提示', content: '暂无重复可兑换卡片', showCancel: false, confirmText: '知道了' })
    const content = `合计重复${count}张球员，共可兑换${points}积分是否兑换？`
    if (await modal({ title: '重复兑换', content, cancelText: '否', confirmText: '是' })) await sendRepeats()
  }

  const { run: sendClaim } = useDeed({
    about: () => `card book ${chosen.value}`,
    mask: '请稍等',
    send: () => drawCardBookAchieve.answer(chosen.value!),
    proof: { isDone: async () => isOn((await getStoreCardBookDetail(chosen.value!)).data.is_achieve) },
    success: '领取成功，奖品已放入仓库',
    show(won) {
      if (won) prize.value = won
      else void toast('领取成功，奖品已放入仓库')
    },
    unknown: { text: '网络异常，请稍后查看领取结果' },
    renew: () => load(),
  })
  // Sends nothing while cards are lacking or once the prize is claimed.
  const claim = () => (state.value === 'claimable' ? sendClaim() : undefined)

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
