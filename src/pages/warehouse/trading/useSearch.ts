import { ref } from 'vue'
import { useLater } from '@/composables/useLater'

const PAUSE = 200 // the mask of the search would swallow the tap that has closed the keyboard

/**
 * A word that a list is searched for, once each: by the keyboard's search key, and also when the keyboard just closes.
 *
 *     <header @change="searchSoon"><SearchField v-model="word" @search="search" @clear="search" /></header>
 */
export function useSearch(found: () => unknown) {
  const word = ref('')
  const searched = ref('')
  const later = useLater()
  function search() {
    if (word.value.trim() === searched.value) return
    searched.value = word.value.trim()
    void found()
  }
  return { word, searched, search, searchSoon: () => later(PAUSE, search) }
}
