import { onScopeDispose, ref, watch } from 'vue'

interface VirtualKeyboard extends EventTarget {
  overlaysContent: boolean
  boundingRect: DOMRect
}

/**
 * For a page whose picture must stay where it is while somebody types: how many px of its lower end the keyboard covers.
 * Styles know it as `--keyboard`. Elsewhere browsers move the field into sight by themselves.
 */
export function useKeyboardHeight() {
  const height = ref(0)
  const ended = new AbortController()
  const { signal } = ended
  const { virtualKeyboard: keyboard } = navigator as { virtualKeyboard?: VirtualKeyboard }
  if (keyboard) {
    keyboard.overlaysContent = true
    keyboard.addEventListener(
      'geometrychange',
      () => {
        height.value = keyboard.boundingRect.height
      },
      { signal },
    )
  } else {
    const view = window.visualViewport
    const measure = () => {
      height.value = Math.max(0, Math.round(innerHeight - (view?.height ?? innerHeight)))
      scrollTo(0, 0) // it has been pushed up to show the field
    }
    view?.addEventListener('resize', measure, { signal })
    view?.addEventListener('scroll', measure, { signal })
  }
  const { style } = document.documentElement
  watch(height, (px) => style.setProperty('--keyboard', `${px}px`))
  onScopeDispose(() => {
    ended.abort()
    style.removeProperty('--keyboard')
    if (keyboard) keyboard.overlaysContent = false
  })
  return height
}
