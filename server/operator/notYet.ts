import { activityList } from '../../src/api/activities.ts'
import { answer } from '../core/endpoints.ts'

/** Calls of screens that are there, about matters that aren't: no draw activities run yet. */
answer(activityList, { guest: true }, () => [])
