/*
 * Records who invited whom to a break's activity and works out how many free shares an inviter may
 * still take. Only the tie between friend and inviter is stored; the rewards are computed from
 * paid orders on every call, so there is no balance to keep in step. A tie has to be made before
 * the friend's first paid purchase. checkFree then holds a free order against the same figures
 * that the detail page shows.
 */
import { bindFissionSpread, fissionDetail } from '../../src/api/breaks.ts'
import { ARTICLE } from '../../src/api/codes.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { sum } from '../core/money.ts'
import { PHONES, userOfPhone, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import type { Break } from './records.ts'
import { breaks, orders } from './state.ts'
import { stockOf } from './stock.ts'

/**
 * Some breaks reward invitations: each friend who buys as many shares as the activity asks for brings the inviter a free
 * share of the same break.
 */
interface Friend {
  activity_id: number
  /**
   * The friend who was invited, not the one who invites.
   */
  uid: number
  inviter: number
}
const friends = slice('friends', (): Friend[] => [])

/** Free shares of before this world began, so that there is something to take. */
const PRESENT = 3
const FIRST_ACTIVITY = 70_000
/**
 * Product 12 gets activity 70012. A break without a goal gives 0, so a search for 0 can find a
 * break that has no activity.
 */
export const activityOf = ({ product_id, inviteGoal }: Break) => (inviteGoal ? FIRST_ACTIVITY + product_id : 0)

function bought(world: World, { product_id }: Break, uid: number, isFree = false): number {
  // Gifts never count, and isFree selects either the shares that were paid for or the free ones.
  const own = orders
    .all(world)
    .filter(
      (order) =>
        order.uid === uid &&
        order.product_id === product_id &&
        order.isFree === isFree &&
        !order.isGift &&
        order.state === 'paid',
    )
  // Adds up shares, not orders: paid orders of 2 and 3 make 5.
  return sum(own.map(({ choice }) => choice.num))
}

/** How somebody stands in a break's activity; undefined where it has none. */
export function invitationOf(world: World, product: Break, uid: number) {
  const { inviteGoal: goal } = product
  if (!goal) return undefined
  const id = activityOf(product)
  // A friend counts once on reaching the goal, however much more is bought: with a goal of 3,
  // friends with 3, 7 and 2 shares count as two.
  const invited = friends(world).filter(
    (friend) => friend.activity_id === id && friend.inviter === uid && bought(world, product, friend.uid) >= goal,
  )
  const earned = invited.length + (uid === userOfPhone(world, PHONES.buyer)?.uid ? PRESENT : 0)
  const mine = bought(world, product, uid)
  // With 2 such friends and the 3 extra shares of the PHONES.buyer user, 5 are earned; after 4
  // taken, surplus_reward_num is 1. invite_num stays 2, since the extra shares came from no
  // friend.
  return {
    id,
    fission_status: 1,
    user_type: earned || mine >= goal ? 2 : 0,
    surplus_reward_num: Math.max(0, earned - bought(world, product, uid, true)),
    user_buy_num: mine,
    buy_count_limit: goal,
    invite_num: invited.length,
  }
}

/** Refuses a purchase that the buyer's free shares don't cover. */
export function checkFree(world: World, product: Break, uid: number, activity: unknown, num: number): void {
  const invitation = invitationOf(world, product, uid)
  // The activity must be the one of this very break; a missing value becomes NaN and never
  // matches.
  if (!invitation || Number(activity) !== invitation.id) throw refuse(400, '活动已结束')
  if (num > invitation.surplus_reward_num) throw refuse(400, '可使用奖励数不足')
}

answer(fissionDetail, ({ world, user }, id) => {
  const product = breaks(world).find((one) => activityOf(one) === Number(id))
  // Also catches an id of 0, because invitationOf gives undefined for a break without a goal.
  const invitation = product && invitationOf(world, product, user.uid)
  if (!invitation) throw refuse(400, '活动已结束')
  const { invite_num, surplus_reward_num, buy_count_limit } = invitation
  // All friends tied to this user, including those still below the goal, so the list can be longer
  // than invite_num.
  const mine = friends(world).filter(({ activity_id, inviter }) => activity_id === Number(id) && inviter === user.uid)
  // all_reward_num adds the free shares already taken to those that remain: 1 left and 4 taken
  // give 5.
  return {
    ...invitation,
    image: product.image,
    end_time: moment(product.ends),
    below_reward_count: surplus_reward_num,
    surplus_num: stockOf(world, product, user.uid).left,
    all_reward_num: surplus_reward_num + bought(world, product, user.uid, true),
    invite_num,
    invitation_details: mine.map(({ uid }) => ({
      invited_user: { nickname: users(world)[uid]?.nickname ?? '' },
      invited_user_buy_num: bought(world, product, uid),
      buy_count_limit,
    })),
    article_id: ARTICLE.invitation,
  }
})

/** The first invitation counts, and only for somebody who hasn't bought here yet. */
answer(bindFissionSpread, ({ world, user }, { activity_id, invite_uid }) => {
  const product = breaks(world).find((one) => activityOf(one) === Number(activity_id))
  const inviter = Number(invite_uid)
  // Ends without an error when there is no activity, when users invite themselves or when the
  // inviter is unknown.
  if (!product?.inviteGoal || inviter === user.uid || !users(world)[inviter]) return
  const isBound = friends(world).some((friend) => friend.activity_id === Number(activity_id) && friend.uid === user.uid)
  if (isBound || bought(world, product, user.uid)) return
  // Stored as numbers, because later lookups compare with === and the request may carry text.
  friends(world).push({ activity_id: Number(activity_id), uid: user.uid, inviter })
})
