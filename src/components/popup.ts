import { type Component, defineComponent, h, ref, shallowRef, watch } from 'vue'
import { offerFreshStart } from '@/platform/build'

/**
 * For what opens over a page. Its code is fetched at the first opening, or closes it again and waits for the next one when
 * there is no network. It is made anew at each opening, so that nothing of an earlier one is left in it:
 *
 *     const TeamSheet = popup(() => import('./TeamSheet.vue'))
 *     <TeamSheet v-model:open="choosesTeam" :item="item" @chosen="buy" />
 *
 * The sheet itself has a `BottomSheet` or a `PopupLayer` as its only root and hands `open` on: `v-model:open="open"`, with
 * `const open = defineModel<boolean>('open', { default: false })`.
 */
export function popup<T extends Component>(load: () => Promise<{ default: T }>): T {
  const content = shallowRef<Component>()
  return defineComponent({
    inheritAttrs: false,
    props: { open: Boolean },
    setup(props, { attrs, slots }) {
      const isThere = ref(false)
      const opening = ref(0)
      async function appear() {
        isThere.value = true
        opening.value++
        try {
          content.value ??= (await load()).default
        } catch {
          ;(attrs['onUpdate:open'] as ((open: boolean) => void) | undefined)?.(false)
          void offerFreshStart()
        }
      }
      watch(
        () => props.open,
        (open) => open && void appear(),
        { immediate: true },
      )
      const gone = () => {
        isThere.value = props.open
      }
      return () =>
        isThere.value && content.value
          ? h(content.value, { ...attrs, key: opening.value, open: props.open, onGone: gone }, slots)
          : undefined
    },
  }) as unknown as T
}
