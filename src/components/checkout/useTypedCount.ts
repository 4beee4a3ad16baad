import { ref, watch } from 'vue'
import { type Change, typed } from './counts'

/** The text in a count's field; it counts when the field is left, and then shows what has become of it. */
export function useTypedCount(count: () => number, edit: (change: Change) => void) {
  const text = ref('')
  const show = () => {
    text.value = String(count())
  }
  watch(count, show, { immediate: true })

  function leaveField() {
    const entered = text.value
    if (entered !== String(count())) edit((now, bounds) => typed(entered, now, bounds))
    show()
  }
  return { text, leaveField }
}
