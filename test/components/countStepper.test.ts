/*
 * Types into the mounted stepper and checks that the field shows no more than what is counted.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import CountStepper from '@/components/form/CountStepper.vue'

test.each([
  ['1.5', '15', 15],
  ['12a', '12', 12],
  ['007', '007', 7],
  ['', '', 0],
])('the field reads what a typed "%s" counts', async (typed, shown, counted) => {
  // Starts at 12 so that "12a" leaves the count unchanged: the letter must go even when no new
  // value causes a render.
  const count = ref(12)
  const change = (now: number) => {
    count.value = now
  }
  const host = document.createElement('div')
  const stepper = () => h(CountStepper, { free: true, modelValue: count.value, 'onUpdate:modelValue': change })
  createApp({ render: stepper }).mount(host)
  const field = host.querySelector('input')!
  field.value = typed
  field.dispatchEvent(new Event('input'))
  await vi.waitFor(() => expect([field.value, count.value]).toEqual([shown, counted]))
})
