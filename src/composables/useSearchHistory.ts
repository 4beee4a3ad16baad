import { ref } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const MOST = 10

/** The last ten words that were searched for, kept on the phone. A word that is known keeps its place. */
export function useSearchHistory(key: string, newest: 'first' | 'last') {
  const kept = getStorage<string[]>(key)
  const words = ref(Array.isArray(kept) ? kept : [])
  return {
    words,
    remember(word: string) {
      if (!word || words.value.includes(word)) return
      words.value = newest === 'first' ? [word, ...words.value].slice(0, MOST) : [...words.value, word].slice(-MOST)
      setStorage(key, words.value)
    },
    forget() {
      words.value = []
      removeStorage(key)
    },
  }
}
