import { activityList } from '../../src/api/activities.ts'
import { presellOrderPay } from '../../src/api/checkout.ts'
import { express } from '../../src/api/orders.ts'
import { answer, notMine } from '../core/endpoints.ts'

/** Calls of screens that are there, about matters that aren't: no presales, draw activities or parcels are there yet. */
answer(presellOrderPay, () => {
  throw notMine('没有待付尾款的预售订单')
})
answer(express, () => {
  throw notMine('暂无物流信息')
})
answer(activityList, { guest: true }, () => [])
