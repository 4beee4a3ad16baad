import { activityList } from '../../src/api/activities.ts'
import { presellOrderPay } from '../../src/api/checkout.ts'
import { getCombinationDetail, getPresellProductDetail, getProductHot } from '../../src/api/mall.ts'
import { getMyCollectList } from '../../src/api/trading.ts'
import { answer, notMine } from '../core/endpoints.ts'

/** Calls of screens that are there, about matters that aren't: no presales or draw activities run yet. */
answer(presellOrderPay, () => {
  throw notMine('没有待付尾款的预售订单')
})
answer(activityList, { guest: true }, () => [])
answer(getProductHot, { guest: true }, () => ({ list: [] }))
answer(getMyCollectList, () => [])
for (const endpoint of [getPresellProductDetail, getCombinationDetail]) {
  answer(endpoint, { guest: true }, () => {
    throw notMine('商品已下架')
  })
}
