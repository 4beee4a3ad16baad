import type { Id } from '@/api/endpoint'
import { openPage } from '@/platform/pages'

/** Rules, notices and agreements, which the operator edits. */
export const openArticle = (id: Id) => openPage('pages/news_details/index', { id })
