import { getconfig } from '@/api/app'
import { allPointsRedemptionSearch, pointsRedemption, type WarehouseItem } from '@/api/warehouse'
import { useDeed } from '@/composables/useDeed'
import { useLater } from '@/composables/useLater'
import { useOnce } from '@/composables/useOnce'
import { useSend } from '@/composables/useSend'
import { toast, whileLoading } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import { tellFailure } from '@/services/notices'
import { shareCard } from '@/services/share'
import { thumb } from '@/utils/pictures'
import { pause } from '@/utils/time'
import { goodsProof, selling, tellsLeaving, UNKNOWN } from '../leaving'
import { rowPoints, total } from '../worth'
import type { Ask } from './useAsk'
import type { useWarehouse } from './useWarehouse'

const TOLD = 'givingClicked'
const NOTICE = '好友点击链接后即完成领取。多个好友点击，仅第一个点击者获得赠送，请谨慎转发链接'

export const canExchange = ({ product }: WarehouseItem) => Number(product.recycling_type) !== -1

/** Out of the official store without a parcel: to a friend, or for points. */
export function useGivingAway({ list, rate, reload }: ReturnType<typeof useWarehouse>, { ask, close }: Ask) {
  const later = useLater()
  const reloadSoon = () => later(1000, reload)

  const { run: give } = useOnce(async ({ id, product_id, num, product }: WarehouseItem) => {
    if (getStorage(TOLD) !== '1') {
      const notice = { face: 'notice', title: '赠送提示', text: NOTICE, confirm: '知道了', isMaskClick: false } as const
      if (!(await ask(notice))) return
      setStorage(TOLD, '1')
      await pause(500)
    }
    const { store_name, image } = product
    const choice = await ask({
      isGift: true,
      title: '赠送给好友',
      picture: image,
      most: num,
      confirm: '赠送',
      goods: { product_id, store_id: id, store_name },
      onGiftFailed(error) {
        tellFailure(error, '商品发生变化')
        later(1000, close)
        reloadSoon()
      },
    })
    if (!choice) return
    const title = `好友赠送(${store_name}${choice.num}个),点击领取`
    const picture = thumb(image, 349, 468)
    await shareCard({ title, picture, path: `pages/user/index?giftid=${choice.giftId}` }, '赠送')
    reloadSoon()
  })

  /** What the server pays for prices, asked again when the opening didn't hear it. */
  async function knowRate() {
    if (!Number(rate.value)) rate.value = (await whileLoading(() => getconfig())).data.qudou_rate || 0
    return rate.value
  }
  const buttonFor = (points: number) => `确认兑换${points}积分`

  /** The reply may bring words of its own. */
  const said = (usual: string) => (answer: unknown) => (answer as { msg?: string } | undefined)?.msg || usual
  const trade = {
    mask: '请稍等',
    ends: tellsLeaving(),
    unknown: UNKNOWN,
    /** Rows that have gone mustn't be tapped again while the new ones are on their way. */
    renew: () => later(1000, () => whileLoading(list.renew)),
  }
  const { run: sendItem } = useDeed({
    ...trade,
    about: ({ product_id }: WarehouseItem) => selling(product_id),
    proof: goodsProof(({ product_id, num }: WarehouseItem) => ({ ids: [product_id], num })),
    send: ({ product_id, num }) => pointsRedemption({ id: product_id, num }),
    success: said('兑换成功'),
  })
  const { run: exchange } = useSend(async (item: WarehouseItem) => {
    const points = rowPoints(item, await knowRate())
    const { num, product } = item
    const about = { title: '兑换积分', text: `${product.store_name} x${num}`, picture: product.image }
    if (await ask({ face: 'picture', ...about, confirm: buttonFor(points) })) await sendItem(item)
  })

  /** Sends just the rows that were counted: what came in meanwhile, or isn't in sight, stays. */
  const { run: sendAll } = useDeed({
    ...trade,
    about: (_: WarehouseItem[]) => 'points for all',
    proof: goodsProof((rows: WarehouseItem[]) => ({
      ids: rows.map((row) => row.product_id),
      num: total(rows.map(({ num }) => Number(num))),
    })),
    send: (rows) =>
      allPointsRedemptionSearch.answer({
        ids: rows.map((row) => row.product_id).join(),
        nums: rows.map(({ num }) => num).join(),
      }),
    success: said('全部兑换成功'),
  })
  const { run: exchangeAll } = useSend(async () => {
    const paid = await knowRate()
    const rows = list.rows.value.filter(canExchange)
    if (!rows.length) return void toast('没有可兑换的物品')
    const points = total(rows.map((row) => rowPoints(row, paid)))
    const text = '将仓库内所有可兑换物品兑换为积分'
    if (await ask({ face: 'picture', title: '全部兑换积分', text, confirm: buttonFor(points) })) await sendAll(rows)
  })

  return { give, exchange, exchangeAll }
}
