import { activityList, initiateAssistApi } from '../../src/api/activities.ts'
import { presellOrderPay } from '../../src/api/checkout.ts'
import { getUserRelations } from '../../src/api/favourites.ts'
import { getCombinationDetail, getPresellProductDetail, getProductHot } from '../../src/api/mall.ts'
import { getOrderDetail } from '../../src/api/orders.ts'
import { getMyCollectList } from '../../src/api/trading.ts'
import { answer, notMine } from '../core/endpoints.ts'

/** Calls of screens that are there, about matters that aren't. Whoever builds one of these takes its line away. */
answer(presellOrderPay, () => {
  throw notMine('没有待付尾款的预售订单')
})
answer(activityList, { guest: true }, () => [])
answer(getProductHot, { guest: true }, () => ({ list: [] }))
answer(getUserRelations, () => ({ list: [], count: 0 }))
answer(getMyCollectList, () => [])
answer(getOrderDetail, () => {
  throw notMine('订单不存在')
})
for (const endpoint of [getPresellProductDetail, getCombinationDetail, initiateAssistApi]) {
  answer(endpoint, { guest: true }, () => {
    throw notMine('商品已下架')
  })
}
