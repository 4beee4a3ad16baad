import { analyzesPassphrase, generateBoardWord } from '../../src/api/breaks.ts'
import { getChickenFleetGroupApi, kunhistory, kunhistorydetail } from '../../src/api/chicken.ts'
import { myOpenCardSecret, openCardOtherSell } from '../../src/api/live.ts'
import { STATUS } from '../breaks/records.ts'
import { breakOf, breaks, orders } from '../breaks/state.ts'
import { stockOf } from '../breaks/stock.ts'
import { cardKey, keysOf, on, priceText } from '../breaks/views.ts'
import { configuration } from '../core/config.ts'
import { answer, notMine, said } from '../core/endpoints.ts'
import { followers, merchantOf } from '../core/merchants.ts'
import { boxOf, groupOf, roundOf } from './chicken.ts'
import type { Group } from './records.ts'

/** What the panels over a live or a recording show. */

type Break = ReturnType<typeof breakOf>
const roomProduct = (product: Break) => ({
  name: product.name,
  banner: [product.image],
  random_tag: product.tag,
  specifications: product.packing,
  price: priceText(product),
})

answer(myOpenCardSecret, ({ world, user }, { product_id, secret_name }) => {
  const product = breakOf(world, product_id)
  const { logo, name } = merchantOf(world, product)
  const paid = orders
    .all(world)
    .filter((order) => order.uid === user.uid && order.state === 'paid' && order.product_id === product.product_id)
  const keys = paid.flatMap((order) => keysOf(product, order)).map((key) => cardKey(product, key).secret_name)
  return {
    mer_info: { logo, name },
    product: { ...roomProduct(product), secret_count: keys.length },
    my_secrets: keys.filter((key) => key.toLowerCase().includes(String(secret_name ?? '').toLowerCase())),
  }
})

answer(openCardOtherSell, { guest: true }, ({ world, user }, id) => {
  const product = breakOf(world, id)
  const { mer_id, logo, name } = merchantOf(world, product)
  const others = breaks(world).filter(
    (other) => other.mer_id === mer_id && other !== product && other.status === STATUS.onSale,
  )
  return {
    mer_info: { mer_id, logo, name, attention_status: on(followers.has(world, user?.uid, mer_id)) },
    other_product_infos: others.map((other) => {
      const { total, left } = stockOf(world, other)
      const { product_id, product_type } = other
      return { ...roomProduct(other), product_id, product_type, secret_number: total, secret_buy_number: total - left }
    }),
  }
})

// Who drew which keys of a chicken box, and what they won

const DRAWN_LIVE = 2
const groupRecord = ({ fleet_group_id, number: group_number, status: group_status }: Group) => ({
  fleet_group_id,
  group_number,
  group_status,
  draw_type: DRAWN_LIVE,
})

answer(getChickenFleetGroupApi, { guest: true }, ({ world }, { product_id }) =>
  (boxOf(world, product_id)?.groups ?? []).map(groupRecord),
)

answer(kunhistory, { guest: true }, ({ world }, id, { opt_type }) => {
  if (Number(opt_type) === 2) {
    const groups = boxOf(world, id)?.groups ?? []
    return groups.filter(({ status }) => status === 5 || status === 6).map(groupRecord)
  }
  const group = groupOf(world, id)
  return (group?.rounds ?? [])
    .filter(({ status }) => status !== 1)
    .map((round) => ({
      group_schedule_id: round.group_schedule_id,
      fleet_group_id: group!.fleet_group_id,
      schedule_number: round.number,
      schedule_status: round.status,
      surplus_num: round.left,
      schedule_is_cancel: 0,
      chickenFleetGroup: groupRecord(group!),
    }))
})

answer(kunhistorydetail, { guest: true }, ({ world }, id, { opt_type }) => {
  if (Number(opt_type) === 2) {
    return (groupOf(world, id)?.finals ?? []).map(({ nickname, avatar, teams, won }) => ({
      user: { nickname, avatar },
      is_chicken: on(won),
      team_info: teams.map((chicken_team_name) => ({ chicken_team_name, is_prize: on(chicken_team_name === won) })),
    }))
  }
  const round = roundOf(world, id)?.round
  return (round?.draws ?? []).map(({ nickname, avatar, level, keys, won }) => ({
    user: { nickname, avatar },
    schedule_status: round!.status,
    award_product_level: round!.status === 3 ? level : '',
    ka_mi: keys,
    prize_team_name: round!.status === 3 ? won : '',
  }))
})

/** A text that leads whoever copies it to the box. */
answer(generateBoardWord, { guest: true }, ({ world }, id) => {
  const box = boxOf(world, id)
  if (!box) throw notMine('商品已下架')
  return said(`「${box.name}」#${box.product_id}# ${configuration(world).mall_system_tip.JTFXKLM}`)
})
answer(analyzesPassphrase, { guest: true }, ({ world }, { wordValue }) => {
  const box = boxOf(world, /#(\d+)#/.exec(String(wordValue))?.[1])
  if (!box) throw notMine('口令已失效')
  const { product_id, product_type, mer_id, name: store_name, image } = box
  return { product_id, product_type, mer_id, store_name, image }
})
