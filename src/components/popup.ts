import { type Component, defineAsyncComponent, defineComponent, h, ref, watch } from 'vue'

/**
 * For what opens over a page. Its code is fetched at the first opening, and it is made anew at each one, so that nothing
 * of an earlier opening is left in it:
 *
 *     const TeamSheet = popup(() => import('./TeamSheet.vue'))
 *     <TeamSheet v-model:open="choosesTeam" :item="item" @chosen="buy" />
 *
 * The sheet itself has a `BottomSheet` or a `PopupLayer` as its only root and hands `open` on: `v-model:open="open"`, with
 * `const open = defineModel<boolean>('open', { default: false })`.
 */
export function popup<T extends Component>(load: () => Promise<{ default: T }>): T {
  const Content = defineAsyncComponent(load as () => Promise<Component>)
  return defineComponent({
    inheritAttrs: false,
    props: { open: Boolean },
    setup(props, { attrs, slots }) {
      const isThere = ref(false)
      const opening = ref(0)
      watch(
        () => props.open,
        (open) => {
          if (!open) return
          isThere.value = true
          opening.value++
        },
        { immediate: true },
      )
      const gone = () => {
        isThere.value = props.open
      }
      return () =>
        isThere.value ? h(Content, { ...attrs, key: opening.value, open: props.open, onGone: gone }, slots) : undefined
    },
  }) as unknown as T
}
