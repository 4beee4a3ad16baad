import { computed, ref, shallowRef } from 'vue'
import { getCarList } from '@/api/home'
import { CarDetail, type TeamBreak } from '@/api/teams'
import { useShownProduct } from '@/components/draws/useShownProduct'
import { useCountdown } from '@/composables/useCountdown'
import { usePoll } from '@/composables/usePoll'
import { useProductDetail } from '@/composables/useProductDetail'
import { onShow } from '@/platform/pages'
import { previewOf } from '@/services/preview'
import { newestOnly } from '@/utils/newest'

const POLL = 5000

/** The period of a team break that is on sale, kept current while its page is in sight: others buy and choose too. */
export function useTeamBreak() {
  const { id, load, loadNeighbours, turn, canTurn } = useShownProduct(() => getCarList({ no_kun: 1 }), changed)
  const preview = () => previewOf<TeamBreak>('product', id.value) ?? {}
  const period = shallowRef<Partial<TeamBreak>>(preview())
  const isLoaded = ref(false)
  const hasFailed = ref(false)
  const { product, isGone, loadProduct } = useProductDetail(() => id.value)
  const choosing = useCountdown()

  const begin = newestOnly()
  let latest = Promise.resolve()
  function loadPeriod(): Promise<void> {
    latest = fetchPeriod()
    return latest
  }

  /** A reply that a newer request has overtaken is dropped, and whoever waited for it gets the newer one's. */
  async function fetchPeriod(): Promise<void> {
    const isNewest = begin()
    const isThere = await load(CarDetail, (data) => {
      if (!isNewest()) return
      period.value = data
      isLoaded.value = true
      choosing.start(Number(data.select_number_time))
    })
    if (!isNewest()) return latest
    hasFailed.value = !isThere
  }

  async function reload() {
    void loadNeighbours()
    await Promise.all([loadPeriod(), loadProduct()])
  }

  /** Nothing of the old one stays that could be bought. */
  function changed() {
    period.value = preview()
    isLoaded.value = false
    product.value = undefined
    void reload()
  }

  onShow(reload)
  usePoll(() => (isLoaded.value ? loadPeriod() : reload()), POLL)

  return {
    id,
    period,
    isLoaded,
    hasFailed: computed(() => hasFailed.value && !isGone.value),
    product,
    /** Seconds that are left to choose boxes. */
    timeLeft: choosing.left,
    canTurn,
    turn,
    reload,
    loadPeriod,
    loadProduct,
  }
}

export type TeamBreakPage = ReturnType<typeof useTeamBreak>
