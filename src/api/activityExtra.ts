/*
 * Binds calls for assists, group buying, presales and awards to their paths. Several of them, such
 * as getGrade and getPercentList, also stand in activities.ts with the same path, so both places
 * must change together.
 */
import { get, type Id, post } from './endpoint.ts'

type Plain = Record<string, unknown>

export const initiateAssistApi = post<(activity: Id) => { product_assist_set_id: Id }>(
  'store/product/assist/create/:id',
)
/**
 * The group's id travels as a field of the posted record, not in the path as in initiateAssistApi.
 */
export const postCombinationRemove = post<(group: { group_buying_id: Id }) => void>('store/product/group/cancel')
export const presellAgreement = get<() => { sys_product_presell_agree: string }>('store/product/presell/agree')
export const CelebrationGrade = get<() => Plain>('activity/grade_info')
export const getGrade = post<(record: Plain) => Plain>('activity/take_award')
export const getMyCombinationList = get<(record: Plain) => Plain>('store/product/group/mylst', { noAuth: true })
export const getPercentList = get<() => Plain>('store/product/manghe/return_list')
export const kabaorule = get<(record: Plain) => Plain>('activity/ruleDesc/talk_card_bag_explain')
export const receiveFlag = get<(record: Plain) => Plain>('activity/receiveFlag')
export const talkDrawCardBag = post<(record: Plain) => Plain>('activity/talkDrawCardBag')
