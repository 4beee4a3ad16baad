import { back, pageStack, redirectPage } from '@/platform/pages'

const WAREHOUSE = 'pages/users/warehouse/warehouse'

/** Back to the warehouse where the buyer has left it, or to a new one. */
export const leaveToWarehouse = () =>
  pageStack().at(-2)?.route === WAREHOUSE ? back() : redirectPage(WAREHOUSE, { pageType: 1 })
