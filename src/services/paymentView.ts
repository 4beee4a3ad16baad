import { shallowRef } from 'vue'

/** What is laid over the app while somebody pays: a bank's form, or a link that the browser refused to open by itself. */
export const paymentView = shallowRef<{ form?: string; link?: string; order_id?: number | string; close: () => void }>()
