import { type Answer, handled } from '@/api/request'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { networkType } from '@/platform/network'
import { pageStack, topPage, usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { personalNotes } from '@/services/personalNotes'
import { uid } from '@/store/app'
import { pause } from '@/utils/time'
import { useOnce } from './useOnce'

interface Deed<T, A extends unknown[], Mark> {
  /** Names what is done, such as "buyStoreItem 17": it runs once at a time in the whole app. */
  about: (...args: A) => string
  /** What is missing, in words for the user; then nothing is sent. */
  problem?: (...args: A) => string | undefined
  /** `endpoint.answer(…)`, which tells a refusal from no word at all. Pictures are uploaded before it. */
  send: (...args: A) => Promise<Answer<T>>
  /** Says on the mask what is going on. */
  mask?: string
  /**
   * What is known before, such as the purse or the newest record, and whether the server shows by now that it was done:
   * undefined where that can't be told any more. Prices have `purseProof`.
   */
  proof?: {
    mark?: (...args: A) => Mark | Promise<Mark>
    isDone: (mark: Mark, ...args: A) => Promise<boolean | undefined>
    /**
     * For ms a request without an answer may still be on its way: "not done yet" is no "no". Only where a second one would
     * take something again; all else may be sent again at once.
     */
    lag?: number
  }
  /** What ends with it, wherever the user is by then: `forget` of a draft. */
  ends?: () => unknown
  /** What to say when it was done; the answer is missing when its reply was lost. */
  success: string | ((answer: Answer<T>, ...args: A) => string)
  /** Shows the success in place of these words, by a page or a dialog; `data` is missing when the reply was lost. */
  show?: (data: T | undefined, ...args: A) => unknown
  /** Goes on after the words. Whoever has left the page only hears them. */
  done?: (...args: A) => unknown
  /** Where it will be seen when nobody knows whether it was done. */
  unknown: { text: string; button?: string; look?: () => unknown }
  /** Deals with a refusal that has a way on; otherwise its words are said. */
  refused?: (answer: NonNullable<Answer>, ...args: A) => boolean | Promise<boolean>
  /** Asks anew for the figures on the screen: after a refusal, and after all that may have been done. */
  renew?: () => unknown
}

const lost = personalNotes<{ mark?: unknown }>('unanswered')
const underWay = new Set<string>()
const LOOKS = [0, 1500] // ms before each look for a proof: the server may still be at it

/**
 * For whatever takes something from a person: money, points, cards, a claim or a change that can be made only so often.
 * One tap is one deed, in the whole app and not only on this page. When its reply is lost, the server is asked for a proof;
 * what nobody knows is called unknown, and the next try begins with the same question, also after a reload.
 *
 *     const { busy, run } = useDeed({
 *       about: () => `buyStoreItem ${id}`,
 *       send: () => buyStoreItem.answer({ product_id: id, num: count.value }),
 *       proof: purseProof(loadPoints, () => cost.value),
 *       success: '兑换成功',
 *       show: () => openPage(SUCCESS),
 *       unknown: { text: '网络异常，请到仓库查看兑换结果', button: '前往仓库', look: openWarehouse },
 *       renew: load,
 *     })
 *
 * Purchases that are paid through a channel have `useCheckout`; what costs nothing has `useSend`.
 */
export function useDeed<T, A extends unknown[], Mark = undefined>(deed: Deed<T, A, Mark>) {
  const { proof, unknown } = deed
  const page = usePage()

  const isDone = (mark: unknown, args: A) => proof!.isDone(mark as Mark, ...args)

  async function renew() {
    try {
      await deed.renew?.()
    } catch {} // the old figures stay
  }

  /** An earlier try without an answer may have been done after all. */
  async function mayTry(about: string, args: A): Promise<boolean> {
    const before = lost.find(about)
    if (!before) return true
    const wasDone = proof && (await whileLoading(() => isDone(before.mark, args)))
    if (wasDone === undefined)
      return modal({ title: '提示', content: `${unknown.text}。上次可能已提交，是否再次提交？` })
    const age = Date.now() - before.time // less than 0 when the phone's clock was ahead then
    if (!wasDone && age >= 0 && age < (proof?.lag ?? 0)) throw '上次提交还在确认中，请稍后再试'
    lost.drop(about)
    if (!wasDone) return true
    void toast('上次的提交已成功，请勿重复操作')
    void renew()
    return false
  }

  async function attempt(about: string, args: A): Promise<{ answer: Answer<T>; isProven?: boolean }> {
    const mark = await proof?.mark?.(...args)
    const asker = uid.value
    const forget = lost.keep(about, { mark }, asker) // the app may be closed before the reply comes
    const answer = await deed.send(...args).catch((error) => {
      forget()
      throw error
    })
    if (!answer) lost.keep(about, { mark }, asker) // the wait for it may have been long: `lag` counts from now
    const isProven = !answer && (await isFound(mark, args))
    if (answer || isProven) forget()
    return { answer, isProven }
  }

  async function isFound(mark: unknown, args: A): Promise<boolean> {
    if (!proof) return false
    for (const rest of LOOKS) {
      await pause(rest)
      if (await isDone(mark, args).catch(() => false)) return true
    }
    return false
  }

  async function tell({ answer, isProven }: { answer: Answer<T>; isProven?: boolean }, args: A) {
    const isHere = topPage.value === page
    const isOpen = pageStack().includes(page)
    if (isOpen) void renew()
    if (isProven || answer?.status === 200) {
      const { success } = deed
      deed.ends?.()
      if (isHere && deed.show) return deed.show(answer?.data, ...args)
      void toast(typeof success === 'string' ? success : success(answer, ...args))
      if (isHere) await deed.done?.(...args)
    } else if (answer) {
      if (handled(answer) || (isHere && (await deed.refused?.(answer, ...args)))) return
      void toast(answer.message || '请求失败，请稍后重试')
    } else if (!isHere || !unknown.look) void toast(unknown.text, { duration: 3000 })
    else if (await modal({ content: unknown.text, confirmText: unknown.button, cancelText: '关闭' }))
      await unknown.look()
  }

  return useOnce(async (...args: A) => {
    const problem = deed.problem?.(...args)
    if (problem) return void toast(problem)
    if (networkType() === 'none') return void toast('网络异常，请检查网络')
    const user = uid.value
    const about = deed.about(...args)
    const name = `${user} ${about}`
    if (underWay.has(name)) return void toast('上一次提交正在确认，请稍候')
    underWay.add(name)
    try {
      if (!(await mayTry(about, args))) return
      const outcome = await whileLoading(() => attempt(about, args), deed.mask)
      if (uid.value === user) await tell(outcome, args)
    } catch (error) {
      tellFailure(error) // nothing was sent
    } finally {
      underWay.delete(name)
    }
  })
}
