import { ref } from 'vue'

/**
 * A word that a list is searched for, once each: by the keyboard's search key, and also when the keyboard just closes.
 *
 *     <header @change="search"><SearchField v-model="word" @search="search" @clear="search" /></header>
 */
export function useSearch(found: () => unknown) {
  const word = ref('')
  const searched = ref('')
  function search() {
    if (word.value.trim() === searched.value) return
    searched.value = word.value.trim()
    void found()
  }
  return { word, searched, search }
}
