/*
 * Declares the `user/userDice` calls, none marked `guest`; their paths have no `:names`, so the
 * optional argument goes out as the data record.
 */
import { get, post } from './endpoint.ts'

/**
 * Values are `unknown`: callers must narrow each field before using it.
 */
type Plain = Record<string, unknown>

export const userDiceInfo = get<(query?: Plain) => Plain>('user/userDice/user_dice_info')
export const dicePoolInfo = get<(query?: Plain) => Plain>('user/userDice/dice_pool_info')
export const diceRewardDesc = get<(query?: Plain) => Plain>('user/userDice/dice_reward_desc')
export const userDice = post<(record?: Plain) => Plain>('user/userDice/user_dice')
export const rewardZillionaire = post<(record?: Plain) => Plain>('user/userDice/reward_zillionaire')
