/*
 * Runs the page on which bought keys are turned over. The keys and their turning come from
 * useRevealKeys; this adds sound, vibration, the dialogs for an order without keys, and the way on
 * to other pages. A tap turns the key in the centre, while turnAll turns the loaded ones, waits
 * for the team cards and then shows them, or the grid if there are none.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import type { CardKey } from '@/api/breaks'
import { rubbingOpenCardTeamInfo } from '@/api/records'
import { ORDER_STATUS } from '@/components/checkout/asking'
import { useLater } from '@/composables/useLater'
import { useOnce } from '@/composables/useOnce'
import { modal, whileLoading } from '@/platform/dialogs'
import { vibrate } from '@/platform/media'
import { back, openPage, pageStack, redirectPage, topPage, usePage } from '@/platform/pages'
import { playSound, prepareSound } from '@/platform/sound'
import { breakPages } from '@/services/breakPages'
import { openService, SERVICE_MER_ID } from '@/services/links'
import { tellFailure } from '@/services/notices'
import { fetchFilm } from './film'
import { isSpecial, isTeamCard, keyLines, shakes, TURN } from './revealKey'
import { useRevealKeys } from './useRevealKeys'

export const fetchTeamCards = () => import('./TeamCards.vue')

const ENJOYED = 1000 // the cards turn in full sight before anything covers them

/** The last step of a purchase: its keys are turned over, one by one or all at once, and lead on to its team cards. */
export function useFlipReveal() {
  const page = usePage()
  const { num = '', product_id = '', pay_type = '', order_id = '', form } = page.query
  const isLuckyBox = page.query.type === '1'
  const type = isLuckyBox ? 1 : 0
  const order = { product_id, num, pay_type, order_id }
  const reveal = useRevealKeys(order, type)
  const { total, current, keys } = reveal
  const later = useLater()
  later(800, () => prepareSound('flip', 'shine', 'deal')) // once the cards have been dealt

  // The total is undefined until the first page has arrived, so a count of 0 means that the order
  // really came back without keys.
  watch(total, async (count) => {
    if (count) return
    const word = await ORDER_STATUS.ask(order_id).catch(() => undefined)
    // The buyer may have left while the status was asked for, and no dialog should open over
    // another page.
    if (!pageStack().includes(page)) return
    // Time left and no payment means that the order can still be paid. Anything else, a failed
    // status request included, gets the dialog about the missed purchase.
    if (word?.left && !word.isPaid) {
      const content = '您的订单还未支付，请在倒计时结束前完成支付'
      const pays = await modal({ title: '订单待支付', content, cancelText: '关闭', confirmText: '去支付' })
      return void (pays ? redirectPage(pages.records) : back())
    }
    const content = '支付超时，卡密已被其他用户抢购。如您已支付但未获得卡密，请联系客服处理'
    const asks = await modal({ title: '购买失败', content, cancelText: '关闭', confirmText: '联系客服' })
    await back()
    if (asks) void openService({ mer_id: SERVICE_MER_ID })
  })

  watch(current, (key) => {
    // Asked again when the 200 ms are over: by then another card may be in the centre, another
    // page on top, or this card turning.
    const isFelt = () => key === current.value && topPage.value === page && !key?.isTurning && !key?.isOpen
    if (key && shakes(key)) later(200, () => isFelt() && vibrate(2))
  })

  // The team cards and their film are there when they are wanted.
  const hasTeamCards = computed(() => [...keys.values()].some(isTeamCard))
  const fetchAll = () => {
    fetchFilm()
    fetchTeamCards().catch(() => {})
  }
  // No key is there during setup, so this starts as false and fires once, when the first team card
  // arrives.
  watch(hasTeamCards, fetchAll, { once: true })

  function turn() {
    const key = current.value
    // The centre has no key when its page failed or is still on its way; the tap then asks again,
    // and pages already asked for are skipped.
    if (!key) return void reveal.load()
    if (key.isTurning || key.isOpen) return
    reveal.turn(key)
    playSound('flip')
    if (isSpecial(key)) later(TURN.seen, () => playSound('shine'))
    later(TURN.landed, () => vibrate())
  }

  const teamCards = shallowRef<CardKey[]>([])
  const showsTeams = ref(false)
  const { run: turnAll, busy } = useOnce(async () => {
    reveal.turnAll()
    playSound('deal')
    later(TURN.landed, () => vibrate())
    // Asked for before the pause, so that the answer can arrive while the cards turn.
    const reply = rubbingOpenCardTeamInfo(order, type)
    // Without this handler, a failure during the pause would count as an unhandled rejection. The
    // await below still throws the same error.
    reply.catch(() => {}) // told below
    await new Promise<void>((done) => later(ENJOYED, done))
    try {
      const { data } = await whileLoading(() => reply)
      if (topPage.value !== page) return
      teamCards.value = data.carmi_list ?? []
      if (teamCards.value.length) showsTeams.value = true
      else openGrid()
    } catch (error) {
      tellFailure(error)
    }
  })

  const openGrid = () => void openPage('pages/tear_down_card/open_card_grid_list', { ...order, type, form })
  // The callbacks above may use this although it is declared after them, because they run only
  // after setup.
  const pages = breakPages(type)

  return {
    ...reveal,
    isLuckyBox,
    lines: computed(() => (current.value?.isOpen ? keyLines(current.value, isLuckyBox) : [])),
    teamCards,
    showsTeams,
    turn,
    turnAll,
    openGrid,
    /** Not for the second of two quick taps, which was meant for "turn all". */
    showMyKeys: () => !busy.value && redirectPage(pages.keys, { product_id }),
    buyAgain: () => (form === '1' ? back() : redirectPage(pages.detail, { product_id })),
    /** The other way to reveal: rubbing the cards open. */
    rub: () => redirectPage('pages/tear_down_card/my_open_card/box_open_card', { ...order, type, form }),
  }
}
