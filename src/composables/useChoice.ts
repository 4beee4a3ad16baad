import { reactive, shallowRef, toRef, watch } from 'vue'

interface Choice<T> {
  text: string
  value: T
}

/**
 * Asks the user to choose in a sheet, as one step of a longer way:
 *
 *     const { sheet, ask } = useChoice()
 *     const kind = await ask('录入结果', [{ text: '单人录入', value: 1 }, …])   // undefined: closed without a choice
 *     <SelectSheet v-bind="sheet" />
 */
export function useChoice() {
  const answer = shallowRef((_: unknown) => {})
  const sheet = reactive({
    open: false,
    title: '',
    items: [] as Choice<unknown>[],
    'onUpdate:open'(open: boolean) {
      sheet.open = open
    },
    onChoose: ({ value }: Choice<unknown>) => answer.value(value),
  })
  watch(toRef(sheet, 'open'), (open) => !open && answer.value(undefined))

  function ask<T>(title: string, items: Choice<T>[]): Promise<T | undefined> {
    answer.value(undefined)
    Object.assign(sheet, { open: true, title, items })
    return new Promise((done) => {
      answer.value = done as (value: unknown) => void
    })
  }
  return { sheet, ask }
}
