import { ref, shallowRef } from 'vue'
import type { Envelope } from '@/api/endpoint'

/** An article as its page shows it. A text that is there already outlives a failed load. */
export function useArticle<T>(ask: () => Promise<Envelope<T>>) {
  const article = shallowRef<T>()
  const hasFailed = ref(false)
  async function load() {
    hasFailed.value = false
    try {
      article.value = (await ask()).data
    } catch {
      hasFailed.value = true
    }
  }
  return { article, hasFailed, load }
}
