import { reactive, toRef, watch } from 'vue'
import type QuantityPopup from '@/components/QuantityPopup.vue'

type Props = InstanceType<typeof QuantityPopup>['$props']
type Question = { -readonly [K in keyof Props]: Props[K] }
type Choice = Parameters<NonNullable<Question['onConfirm']>>[0]

/**
 * The one popup of a page, as a step of a longer way:
 *
 *     const choice = await ask({ title: '加入提货', most: 3 })   // undefined: closed without an answer
 *     <QuantityPopup v-bind="question" />
 */
export function useAsk() {
  let answer = (_?: Choice) => {}
  const question = reactive<Question>({ open: false })

  function ask(asked: Omit<Question, 'open'>): Promise<Choice | undefined> {
    answer()
    for (const key of Object.keys(question) as (keyof Question)[]) delete (question as Record<string, unknown>)[key]
    Object.assign(question, asked, {
      open: true,
      'onUpdate:open': (open: boolean) => {
        question.open = open
      },
      onConfirm(choice: Choice) {
        answer(choice)
        question.open = false
      },
    })
    return new Promise((done) => {
      answer = done
    })
  }
  watch(toRef(question, 'open'), (open) => !open && answer())

  const close = () => {
    question.open = false
  }
  return { question, ask, close }
}
export type Ask = ReturnType<typeof useAsk>
