/*
 * Listens to the web pages' messages and turns two kinds into analytics: explicit "erp" reports,
 * which `report` sorts by their action, and visits to a box page, whose fixed fields come from
 * `BOX_VISITS`. The talk hears the same visits, but only hides itself on them.
 */
import { onWebMessage } from '@/platform/webview'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'

type Fields = Record<string, unknown>
interface WebCall {
  data?: { name?: string; arg?: { action?: string; data?: Fields } }
}

const BOX_VISITS: Record<string, Fields> = {
  mangheDetail: { action: 'visit' },
  kabaoDetailNew: { action: 'visit_card', ext_params: JSON.stringify({ page: 'kabaoDetailNew' }) },
}

/** Partners' web pages in the app report what is done on them through the app's own analytics. */
export const hearWebPages = () =>
  onWebMessage(({ data: message }) => {
    const { name, arg } = (message as WebCall | null)?.data ?? {}
    if (name !== 'postMessage' || !arg?.data) return
    if (arg.action === 'erp') report(arg.data)
    const visit = BOX_VISITS[arg.action ?? '']
    if (!visit) return
    const { id } = arg.data
    // An id of 12 is sent as `product_id` 12 and `erp_id` "rkbox_12".
    erpTrigger(ERP_ACTION.PRODUCT_ACTION, {
      ...visit,
      is_mh: 1,
      product_id: id,
      erp_id: `rkbox_${id}`,
      origin: 'pk_room',
    })
  })

function report({ erp_action, info }: Fields): void {
  // The defaults fill in only what is undefined; a null from the page goes on as null.
  const { action, is_mh = 0, productId = 0, origin, event, param = '' } = (info ?? {}) as Fields
  if (erp_action === ERP_ACTION.PRODUCT_ACTION) {
    erpTrigger(ERP_ACTION.PRODUCT_ACTION, { action, is_mh, product_id: productId, origin })
  } else if (erp_action === ERP_ACTION.CLICK) erpTrigger(ERP_ACTION.CLICK, { event, param })
}
