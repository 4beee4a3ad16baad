import { shallowRef } from 'vue'
import type { Id } from '@/api/endpoint'

/** What is laid over the app while somebody pays: a bank's form, or a link that the browser refused to open by itself. */
export const paymentView = shallowRef<{ form?: string; link?: string; order_id?: Id; close: () => void }>()
