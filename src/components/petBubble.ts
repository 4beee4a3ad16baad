import { defineAsyncComponent } from 'vue'
import { atRest } from '@/platform/rest'

/**
 * The user's cheer squad floats over the pages that place it, once they have come to rest: `<PetBubble />`. With `always`
 * it is there for those without one too.
 */
export const PetBubble = defineAsyncComponent(async () => {
  await new Promise<void>(atRest)
  return import('./pet/PetBubble.vue')
})
