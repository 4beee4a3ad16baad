import type { Ref } from 'vue'
import type { CardKey, ChecklistQuery } from '@/api/breaks'
import type { PagedList } from '@/composables/usePagedList'

/** A break's checklist, to choose the winning keys from: alone, or together with other editors. */
export interface KeySource {
  list: PagedList
  rows: Ref<CardKey[]>
  /** How many keys the user has chosen. */
  count: Ref<number>
  /** Who has chosen a key. */
  holder: (key: CardKey) => 'me' | 'other' | undefined
  toggle: (key: CardKey) => Promise<unknown>
  /** For another tab or another word. */
  restart: () => void
  /** Whether photos can follow; where not, the user has been told why. */
  isReady: () => Promise<boolean>
}

export interface KeyFilter {
  query: () => Pick<ChecklistQuery, 'keyword' | 'is_xianbian'>
  onlyChosen: () => boolean
}
