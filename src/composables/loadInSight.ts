import { onNetworkChange } from '@/platform/network'
import { onShow, topPage, usePage } from '@/platform/pages'

/** For figures without a retry of their own: loads them at each showing of the page, and when the network returns. */
export function loadInSight(load: () => unknown) {
  const page = usePage()
  onShow(load)
  onNetworkChange((network) => network !== 'none' && topPage.value === page && load())
}
