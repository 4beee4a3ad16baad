import { ref } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/** The last words that were searched for, kept on the phone. A word that is known keeps its place, unless it `renews`. */
export function useSearchHistory(key: string, newest: 'first' | 'last', { most = 10, renews = false } = {}) {
  const kept = getStorage(key)
  const words = ref<string[]>(Array.isArray(kept) ? kept.filter((one) => typeof one === 'string') : [])
  return {
    words,
    remember(word: string) {
      if (!word || (!renews && words.value.includes(word))) return
      const others = words.value.filter((other) => other !== word)
      words.value = newest === 'first' ? [word, ...others].slice(0, most) : [...others, word].slice(-most)
      setStorage(key, words.value)
    },
    forget() {
      words.value = []
      removeStorage(key)
    },
  }
}
