/*
 * Turns the loose fields of a purchase request into a Choice, prices a Choice as lines, and
 * decides whether a user may buy it now. readChoice looks only at the request and the break's way
 * of selling, while checkPurchase takes a finished Choice and tests it against the state of the
 * world. Both refuse by throwing, so a caller that gets past them may go on. Nothing is reserved
 * or changed here.
 */
import { REFUSED } from '../../src/api/codes.ts'
import { refuse } from '../core/endpoints.ts'
import { followers } from '../core/merchants.ts'
import { sum } from '../core/money.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import type { Line } from './pricing.ts'
import { type Break, type BreakCart, type Choice, STATUS } from './records.ts'
import { findBreak, orders } from './state.ts'
import { isAvailable, limitOf, stockOf, unsold } from './stock.ts'

const MOST = 500
/**
 * Converts before it tests: '3' gives 3, while '2.5', null, '' and 501 give undefined.
 */
const whole = (value: unknown) => {
  const number = Number(value)
  return Number.isInteger(number) && number >= 1 && number <= MOST ? number : undefined
}

/** The parts of a request that say what is bought; anything may come in. */
export interface ChoiceRequest {
  cart_num?: unknown
  num?: unknown
  team_info?: unknown
  select_number?: unknown
}

export function readChoice(product: Break, request: ChoiceRequest): Choice {
  if (product.way === 'teams') return chosenTeams(product, request.team_info)
  if (product.way === 'boxes') return chosenBoxes(request.select_number)
  // Falls back to num only when cart_num is null or undefined; a cart_num of 0 is refused.
  const num = whole(request.cart_num ?? request.num)
  if (!num) throw refuse(400, '请选择购买数量')
  return { num }
}

function chosenTeams(product: Break, rows: unknown): Choice {
  // A bad number becomes 0, which isKnown rejects, so one bad row refuses the whole request
  // instead of silently shrinking it.
  const teams = Array.isArray(rows)
    ? rows.map((row) => ({ team_id: Number(row?.team_id), num: whole(row?.num) ?? 0 }))
    : []
  const isKnown = ({ team_id, num }: { team_id: number; num: number }) =>
    num > 0 && product.teams.some((team) => team.team_id === team_id)
  // Two rows for team 4 make a set of size 1 from 2 rows, which counts as a repeat.
  const isTwice = new Set(teams.map(({ team_id }) => team_id)).size < teams.length
  if (!teams.length || isTwice || !teams.every(isKnown)) throw refuse(400, '请选择要购买的队伍')
  return { num: sum(teams.map(({ num }) => num)), teams }
}

function chosenBoxes(numbers: unknown): Choice {
  // As with teams, 0 marks an unreadable entry. Only the form is checked here, not whether a box
  // is still free.
  const boxes = Array.isArray(numbers) ? numbers.map((number) => whole(number) ?? 0) : []
  if (!boxes.length || boxes.includes(0) || new Set(boxes).size < boxes.length)
    throw refuse(400, '请先选择要购买的盒子')
  return { num: boxes.length, boxes }
}

/**
 * Two teams give two lines, each at its team's price; without teams there is one line at the
 * break's price. The lookup has no fallback, so every team must belong to this break, as
 * chosenTeams makes sure.
 */
export const linesOf = (product: Break, { teams, num }: Choice): Line[] =>
  teams
    ? teams.map((chosen) => ({
        price: product.teams.find(({ team_id }) => team_id === chosen.team_id)!.price,
        num: chosen.num,
      }))
    : [{ price: product.price, num }]

/** Card-key breaks and lucky boxes have records of their own, and the refusal leads to those of the same kind. */
const hasUnpaid = (world: World, uid: number, { product_type }: Break, except = 0) =>
  orders
    .all(world)
    .some(
      (order) =>
        order.uid === uid &&
        !order.carts.includes(except) &&
        order.state === 'unpaid' &&
        findBreak(world, order.product_id)?.product_type === product_type,
    )

/** Everything that stands between a buyer and this purchase, the most useful answer first. */
export function checkPurchase(
  world: World,
  user: User,
  product: Break,
  choice: Choice,
  cart: Partial<BreakCart> = {},
): void {
  if (product.isPaused) throw refuse(REFUSED.maintenance, '本期正在核对库存，暂时无法购买，请稍后再来')
  // Tested before the status, so a break with nothing unsold is reported as sold out even when it
  // is no longer on sale.
  if (!unsold(product).length) throw refuse(REFUSED.soldOut, '手慢了，本期已售罄')
  if (product.status !== STATUS.onSale) throw refuse(400, '本期已停止售卖')
  if (product.asks === 'follow' && !followers.has(world, user.uid, product.mer_id)) {
    throw refuse(REFUSED.mustFollow, '购买该商品需先关注该商家')
  }
  if (product.asks === 'realName' && !user.real_name_status)
    throw refuse(REFUSED.realName, '购买该商品需先完成实名认证')
  // Leaves out orders made from this same cart, so that they don't block it. Without a cart the id
  // is undefined and the default 0 applies.
  if (hasUnpaid(world, user.uid, product, cart.cart_id))
    throw refuse(REFUSED.unpaidOrder, '您存在待支付的订单，请先前往支付或取消')

  const limit = limitOf(world, product, user.uid)
  // Free shares pass the limit. For others, a num of 2 with 1 allowed now is refused, and
  // limit.wait chooses the wording.
  if (!cart.isFree && choice.num > limit.now)
    throw refuse(400, limit.wait ? `${limit.hours}小时内限购1份` : '已达到限购上限')
  // The only way to succeed. What follows just picks the reason: named boxes are gone, too few
  // shares are left, or none.
  if (isAvailable(world, product, choice, user.uid)) return
  if (choice.boxes) throw refuse(REFUSED.soldOut, '选中的盒子已被抢走，请重新选择')
  throw stockOf(world, product, user.uid).left
    ? refuse(400, '库存不足，请减少数量')
    : refuse(REFUSED.soldOut, '手慢了，本期已售罄')
}
