import { computed, type Ref, ref, watch } from 'vue'
import type { TeamBreak } from '@/api/teams'
import { toast } from '@/platform/dialogs'
import { uid } from '@/store/app'
import { sameId } from '@/utils/values'

/** The numbered boxes of a period, and the choice for the tickets that have none yet. A box that others take leaves it. */
export function useBoxes(period: Ref<Partial<TeamBreak>>) {
  const tickets = computed(() =>
    (period.value.fleetProductBuyList ?? []).map(({ user_id, select_number }) => ({
      box: Number(select_number),
      isOwn: Boolean(uid.value) && sameId(user_id, uid.value),
    })),
  )
  const boxes = (isOwn: boolean) =>
    tickets.value.filter((ticket) => ticket.isOwn === isOwn && ticket.box > 0).map(({ box }) => box)
  const own = computed(() => boxes(true))
  const others = computed(() => boxes(false))
  const free = computed(() =>
    Array.from({ length: Number(period.value.total_num) || 0 }, (_, index) => index + 1).filter(
      (box) => !own.value.includes(box) && !others.value.includes(box),
    ),
  )
  /** The last box is taken, and one of them is his. */
  const isDrawing = computed(
    () => own.value.length > 0 && own.value.length + others.value.length >= (Number(period.value.total_num) || 0),
  )
  const toChoose = computed(() => tickets.value.filter(({ box, isOwn }) => isOwn && !box).length)

  const chosen = ref<number[]>([])
  /** They were chosen by chance. */
  const isRandom = ref(false)
  function choose(boxes: number[], byChance = false) {
    chosen.value = boxes
    isRandom.value = byChance
  }

  watch([free, toChoose, () => period.value.schedule_id], ([now, most, period], [, , before]) => {
    if (!most || period !== before) return choose([])
    const kept = chosen.value.filter((box) => now.includes(box)).slice(0, most)
    if (kept.length === chosen.value.length) return
    choose(kept)
    void toast('选中的盒子已被选走，请重新选择')
  })

  return {
    own,
    others,
    free,
    isDrawing,
    toChoose,
    chosen,
    isRandom,
    /** A tap on a box: a single choice moves there. */
    toggle(box: number) {
      if (!toChoose.value || !free.value.includes(box)) return
      if (chosen.value.includes(box)) choose(chosen.value.filter((one) => one !== box))
      else if (toChoose.value === 1) choose([box])
      else if (chosen.value.length >= toChoose.value) void toast('可选数量不足')
      else chosen.value = [...chosen.value, box]
    },
    /** Any boxes, and with the next tap none. */
    chance() {
      if (isRandom.value) return choose([])
      const rest = [...free.value]
      const pick = () => rest.splice(Math.floor(Math.random() * rest.length), 1)
      choose(Array.from({ length: Math.min(toChoose.value, rest.length) }, pick).flat(), true)
    },
  }
}

export type Boxes = ReturnType<typeof useBoxes>
