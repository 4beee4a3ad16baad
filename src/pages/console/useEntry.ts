import { backTo, openPage, relaunch, topPage, usePage } from '@/platform/pages'
import { isOn } from '@/utils/values'

/** The broadcaster's list, where each entry begins and ends. */
const LIST = 'pages/users/live_open_card/open_live_list'

export interface Entry {
  product_id: string
  /** 2: a published report is changed. */
  is_first: 1 | 2
  isLuckyBox: boolean
  /** Several editors at once; their work lies on the server. */
  isShared: boolean
  /** The calls of several editors name the kinds otherwise than all others: 1 card keys, 2 a lucky box. */
  type: 1 | 2
  openKeys: () => Promise<boolean>
  openPhotos: () => Promise<boolean>
  openPreview: () => Promise<boolean>
  leave: () => Promise<boolean>
}

/**
 * The result of a break is entered on a chain of pages: start, keys, photos, preview. Each knows from its address whose
 * result it is, and where it leads.
 */
export function useEntry(): Entry {
  const page = usePage()
  const { route, query } = page
  const product_id = query.product_id ?? ''
  const is_first = Number(query.is_first) === 2 ? 2 : 1
  /** 1: a draft goes on, and the page that starts an entry is left out. */
  const get_storage = isOn(query.get_storage) ? 1 : 0
  const isLuckyBox = isOn(query.fu_he_type ?? query.type) || route.endsWith('carmi_fuhe_list')
  const isShared = Number(query.enter_type) === 2 || route.includes('more_edit')
  const enter_type = isShared ? 2 : undefined
  const fu_he_type = isLuckyBox ? 1 : undefined

  return {
    product_id,
    is_first,
    isLuckyBox,
    isShared,
    type: isLuckyBox ? 2 : 1,

    openKeys() {
      const list = isLuckyBox ? ('carmi_fuhe_list' as const) : ('carmi_list' as const)
      return openPage(`pages/users/live_open_card/${isShared ? ('more_edit/' as const) : ('' as const)}${list}`, {
        product_id,
        is_first,
      })
    },
    openPhotos: () =>
      openPage('pages/users/live_open_card/card_live_result', {
        product_id,
        form_page_type: 2,
        fu_he_type,
        is_first,
        get_storage,
        enter_type,
      }),
    openPreview: () =>
      openPage('pages/users/live_open_card/preview', {
        product_id,
        type: isLuckyBox ? 1 : 0,
        is_first,
        get_storage,
        enter_type,
      }),
    leave: async () => topPage.value === page && ((await backTo(LIST)) || relaunch(LIST, { pageType: 1 })),
  }
}
