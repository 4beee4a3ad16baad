/*
 * Takes a sheet that is loaded on demand through one failed fetch and one good one. The loader
 * rejects its first call and resolves later ones, so the sheet's text can appear only if opening
 * it again fetches again.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { popup } from '@/components/popup'

test('a sheet whose code could not be fetched closes, and opens at the next tap', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('offline'))
  load.mockResolvedValue({ default: { props: ['open'], render: () => h('p', 'sheet') } })
  const Sheet = popup(load)
  const open = ref(true)
  const close = (now: boolean) => {
    open.value = now
  }
  const host = document.createElement('div')
  createApp({ render: () => h(Sheet, { open: open.value, 'onUpdate:open': close }) }).mount(host)
  await vi.waitFor(() => expect(open.value).toBe(false))
  open.value = true
  await vi.waitFor(() => expect(host.textContent).toBe('sheet'))
})
