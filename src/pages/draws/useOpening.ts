import { onScopeDispose, watch } from 'vue'
import { type DrawResult, FanOpen, FanTry, NewOpenFleetAward } from '@/api/draws'
import type { Id } from '@/api/endpoint'
import { handled } from '@/api/request'
import { lateOrder, type OpenOrder, openOrders } from '@/components/checkout/openOrders'
import type { Reveal } from '@/components/reveal/useReveal'
import { modal, toast } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { openWarehouse } from '@/services/openers'
import { isLogin, uid } from '@/store/app'
import { pause } from '@/utils/time'
import { sameId } from '@/utils/values'
import { unseenDraws } from './unseenDraws'
import type { PrizeDrawPage } from './usePrizeDraw'

const TRIES = 4
const REPLY_TIME = 3500
const FAILURES = 10

/** Owned draws that are opened one after the other. */
interface Batch {
  isOn: () => boolean
  /** Those whose reply is late. */
  late: Set<Promise<boolean>>
  /** The server's reason not to open them. */
  refusal?: string
}

/** Turns draws into prizes: those that were paid all at once, owned ones one by one, and trials that nobody keeps. */
export function useOpening({ id, product, owned, loadOwned, reload }: PrizeDrawPage, reveal: Reveal) {
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })

  // --- Paid draws ---

  let wanted = 0
  /** One request at a time; whoever calls meanwhile is served by the next. */
  async function openPaid() {
    if (!isLogin.value || wanted++) return
    while (wanted && !isGone) {
      const served = wanted
      await askForPrizes()
      wanted -= served
    }
    wanted = 0
  }

  async function askForPrizes() {
    const asked = id.value
    const buyer = uid.value
    let hasFailed = false
    for (let tries = 0; tries < TRIES && !isGone && asked === id.value; tries++) {
      const reply = await NewOpenFleetAward(asked).catch(() => undefined)
      if (!reply) {
        hasFailed = true
        await pause(2000)
        continue
      }
      const fresh = reply.data?.product_list ?? []
      if (buyer && buyer !== uid.value) return unseenDraws.leave(asked, fresh, buyer)
      if (!fresh.length && asked === shown) return
      const won = [...unseenDraws.won(asked), ...fresh]
      if (won.length) return show(asked, won)
      const mark = unseenDraws.of(asked)
      if (mark !== 'paid' && !(mark && hasFailed)) return
      unseenDraws.clear(asked)
      return void tellLost()
    }
  }

  /** Whose prizes come out. They are noted until all are there: who leaves before sees them the next time. */
  let shown: Id | undefined
  function show(product: Id, won: DrawResult[]) {
    unseenDraws.mark(product, 'paid', won)
    settle(product)
    if (isGone) return
    shown = product
    void reveal.show(won)
    void reload()
  }
  watch(
    () => reveal.isComplete,
    (isComplete) => {
      if (!isComplete || shown === undefined) return
      unseenDraws.clear(shown)
      shown = undefined
    },
  )

  /** Draws that have come out answer what nobody had told: whether their order was booked. */
  function settle(product: Id) {
    const isOf = (order?: OpenOrder) => sameId(order?.recordsQuery?.product_id, product)
    const lost = openOrders.unanswered()
    if (isOf(lost)) openOrders.drop(lost?.purchase)
    if (isOf(lateOrder.find(''))) lateOrder.drop('')
  }

  /** The server tells prizes once: here its words got lost. */
  async function tellLost() {
    const content = '开奖结果未能显示。已付款的抽赏均已开启，奖品已放入仓库'
    if (await modal({ content, confirmText: '前往仓库', cancelText: '关闭' })) void openWarehouse(product.value?.mer_id)
  }

  // --- Owned draws ---

  let isOpening = false
  async function openOwned(count: number) {
    if (isOpening) return
    isOpening = true
    try {
      if (!(await reveal.begin(count))) return
      const { run } = reveal
      const batch: Batch = { isOn: () => reveal.isOpen && reveal.run === run && !isGone, late: new Set() }
      for (let opened = 0; opened < count && batch.isOn() && batch.refusal === undefined; opened++)
        await openNext(batch)
      while (batch.late.size && batch.isOn()) await pause(100)
      if (!batch.isOn()) return
      if (batch.refusal !== undefined) void toast(batch.refusal, { duration: 3000 })
      else if (reveal.prizes.length < count) void toast('部分结果未能显示，请前往仓库查看')
      reveal.finish()
    } finally {
      isOpening = false
      void reload()
    }
  }

  /**
   * A reply that got lost has used up a draw as well: it is asked again only while the draw is still there. For one that is
   * late the next draw doesn't wait, and never is it asked again: it would take a draw that nobody wanted to open. What the
   * server refuses it goes on to refuse, and the draws stay.
   */
  async function openNext(batch: Batch) {
    const before = owned.value
    for (let failures = 0; failures < FAILURES && batch.isOn(); failures++) {
      const asked = FanOpen.answer(id.value).then(
        (answer) => {
          if (answer?.status !== 200) {
            if (answer) batch.refusal = handled(answer) ? '' : answer.message || '开奖失败，请稍后重试'
            return false
          }
          if (batch.isOn()) reveal.add(answer.data)
          return true
        },
        () => false,
      )
      const isOpened = await Promise.race([asked, pause(REPLY_TIME)])
      if (isOpened === undefined) {
        batch.late.add(asked)
        return void asked.then(() => batch.late.delete(asked))
      }
      if (batch.refusal !== undefined) return
      if (isOpened) {
        await loadOwned()
        return pause(650)
      }
      await pause(500)
      if (!(await loadOwned()) || owned.value !== before) return
    }
  }

  // --- Trials ---

  async function tryOne() {
    if (reveal.isOpen) return
    const asked = FanTry(id.value).catch(tellFailure)
    const goesOn = await reveal.begin(1, true)
    const reply = await asked
    if (reply && goesOn) reveal.add(reply.data, true)
    else if (goesOn) reveal.close()
  }

  return { openPaid, openOwned, tryOne }
}
