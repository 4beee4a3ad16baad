import { activityList, initiateAssistApi } from '../../src/api/activities.ts'
import { getCombinationDetail, getPresellProductDetail } from '../../src/api/mall.ts'
import { answer, notMine } from '../core/endpoints.ts'

/** Calls of screens that are there, about matters that aren't. Whoever builds one of these takes its line away. */
answer(activityList, { guest: true }, () => [])
for (const endpoint of [getPresellProductDetail, getCombinationDetail, initiateAssistApi]) {
  answer(endpoint, { guest: true }, () => {
    throw notMine('商品已下架')
  })
}
