import { activityList, initiateAssistApi } from '../../src/api/activities.ts'
import { answer, refuse } from '../core/endpoints.ts'

/** Calls of screens that are there, about matters that aren't: no draw activities run yet. */
answer(activityList, { guest: true }, () => [])
answer(initiateAssistApi, () => {
  throw refuse(400, '助力活动已结束')
})
