import { type AsyncComponentLoader, type Component, defineAsyncComponent } from 'vue'
import { getCarList, getFanList, getFuheList, getHomeData, getOriginBoxList } from '@/api/home'
import type { ProductCard } from '@/api/shared'
import GhostRows from '@/components/GhostRows.vue'
import type { LoadProducts } from '@/composables/useProductList'
import { atRest } from '@/platform/rest'
import { DAY, personalNotes } from '@/services/personalNotes'
import { uid } from '@/store/app'

interface Category {
  title: string
  /** By which other screens name it. */
  value: number
  load?: LoadProducts
  /** Of a category that is more than a list of products: told whether it is `active`, and can `refresh`. */
  view?: Component
  /** The server's name for the banners above its products. */
  banners?: string
  tagless?: true
}

let firstCards: ReturnType<LoadProducts> | undefined
/** At a start on the home tab: everybody waits for its first cards, so they are asked for before anything is drawn. */
export function askFirstCards() {
  firstCards = getOriginBoxList({ queryType: '', sortType: '', page: 1, limit: 10 })
  firstCards.catch(() => {}) // the list will tell
}
const loadOriginBoxes: LoadProducts = async (query) => {
  const asked = firstCards
  const asker = uid.value
  firstCards = undefined
  const reply = await (asked ?? getOriginBoxList(query))
  if (query.page === 1 && !query.queryType) {
    atRest(() => uid.value === asker && cards.keep(FIRST, { rows: reply.data }))
  }
  return reply
}

const FIRST = '原盒'
const cards = personalNotes<{ rows: ProductCard[] }>('home_cards', 7 * DAY)
/** Those that this user saw first at his last visit; whether they are live is known only once they have loaded. */
export const lastCards = () => cards.find(FIRST)?.rows.map((card) => ({ ...card, is_live: 0 }))

/** On a slow line its rows are announced before it is there itself. */
const view = (loader: AsyncComponentLoader) =>
  defineAsyncComponent({ loader, loadingComponent: GhostRows, delay: 0 }) as Component

/** The home categories in their order. */
export const categoryList: Category[] = [
  { title: '原盒', value: 3, load: loadOriginBoxes },
  { title: '搓卡密', value: 1, load: getHomeData },
  { title: '福盒', value: 2, load: getFuheList, banners: 'fu_box' },
  { title: '关注', value: 0, view: view(() => import('./shops/FollowedShops.vue')) },
  { title: '一番赏', value: 5, load: getFanList, tagless: true },
  { title: '小车队', value: 6, load: (query) => getCarList({ ...query, no_kun: 1 }), tagless: true },
  { title: '集锦', value: 7, view: view(() => import('./content/VideoList.vue')) },
  { title: '资讯', value: 8, view: view(() => import('./content/ArticleList.vue')) },
]
