import { reactive } from 'vue'

/** Short texts on the tabs, by the tab's place from 0. */
export const tabBadges = reactive<Record<number, string>>({})
