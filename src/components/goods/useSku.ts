import { computed, type Ref, reactive, ref, watch } from 'vue'
import type { ProductDetail, ProductSku } from '@/api/mall'
import { toast } from '@/platform/dialogs'

type Goods = Partial<Pick<ProductDetail, 'attr' | 'sku' | 'image' | 'price' | 'stock' | 'unique' | 'once_count'>>

const stockOf = (entry?: ProductSku) => Number(entry?.stock) || 0

/** The values that are chosen at first: those of the first variant in stock, by the order of the server's record. */
export function firstChoice({ attr = [], sku = {} }: Goods): string[] {
  const [key] = Object.entries(sku).find(([, entry]) => stockOf(entry) > 0) ?? []
  return attr.length && key ? key.split(',') : []
}

/**
 * Which variant of goods, and how many. All pages of goods share it; `ceiling` is how many there may be, whatever the
 * stock says, 0 for no word about it.
 */
export function useSku(goods: Ref<Goods | undefined>, ceiling = 0) {
  const chosen = ref<string[]>([])
  const count = ref(0)
  const isOpen = ref(false)

  const attributes = computed(() => goods.value?.attr ?? [])
  const entryOf = (values: string[]) => goods.value?.sku?.[values.join(',')]
  const entry = computed(() => entryOf(attributes.value.map((_, at) => chosen.value[at] ?? '')))
  /** Goods without anything to choose may come without a variant. */
  const stock = computed(() => {
    if (entry.value || attributes.value.length) return stockOf(entry.value)
    return Number(goods.value?.stock) || 0
  })
  const begin = () => {
    count.value = stock.value > 0 ? 1 : 0
  }

  watch(
    () => goods.value?.sku,
    (_, before) => {
      if (before && entry.value && count.value) return // only the figures are new
      chosen.value = firstChoice(goods.value ?? {})
      begin()
    },
    { immediate: true },
  )

  function choose(at: number, value: string) {
    chosen.value = attributes.value.map((_, place) => (place === at ? value : (chosen.value[place] ?? '')))
    begin()
    if (!stock.value) void toast('库存不足')
  }

  /** By the buttons, never past what there is; a typed number is the buyer's, and refused when he acts. */
  function setCount(wanted: number) {
    const isStep = wanted > 0 && Math.abs(wanted - count.value) === 1
    const limit = ceiling || stock.value
    const most = Number(goods.value?.once_count) || 0
    count.value = isStep ? Math.min(wanted, limit) : wanted
    if (isStep && most && count.value > most) {
      count.value = most
      void toast(`单次购买件数不能超过${most}件！`)
    }
  }

  return reactive({
    attributes,
    chosen,
    count,
    stock,
    ceiling,
    isOpen,
    image: computed(() => entry.value?.image || goods.value?.image || ''),
    price: computed(() => entry.value?.price ?? goods.value?.price),
    /** Names the variant, also one that is sold out. */
    unique: computed(() => entry.value?.unique ?? (attributes.value.length ? '' : (goods.value?.unique ?? ''))),
    /** Whether a value could be had together with what else is chosen. */
    hasStock: (at: number, value: string) =>
      stockOf(entryOf(attributes.value.map((_, place) => (place === at ? value : (chosen.value[place] ?? ''))))) > 0,
    choose,
    setCount,
    /** The first tap on an action only shows what will be had; true lets the action go on. */
    mayAct(): boolean {
      const wasOpen = isOpen.value
      isOpen.value = true
      return wasOpen
    },
  })
}
export type Sku = ReturnType<typeof useSku>
