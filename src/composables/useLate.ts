import { ref } from 'vue'
import { useLater } from './useLater'

/**
 * Turns true after a second. A list begins once all that lies above it is there, which would push it down under a finger;
 * but it waits no longer than that.
 */
export function useLate() {
  const isLate = ref(false)
  useLater()(1000, () => {
    isLate.value = true
  })
  return isLate
}
