import { deleteDrawGoodsProduct, getDrawGoodsProductApi } from '../../src/api/app.ts'
import { answer } from '../core/endpoints.ts'
import { entriesWith, store, withdraw } from '../core/holdings.ts'
import { merchantOf } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import { slice, type World } from '../core/world.ts'
import { notify } from '../service/messages.ts'
import { paidOrders } from './purchase.ts'
import { type Break, type CardKey, LUCKY_BOX, STATUS } from './records.ts'
import { photosOf } from './seed.ts'
import { findBreak } from './state.ts'
import { cardKey, keysOf } from './views.ts'

/** What the box held. Its publication turns purchases into cards. */

export interface Win {
  secret_id: number
  photos: string[]
  isGood: boolean
}

/** The result stands: whoever won a hit card has it in the warehouse now, and is told. A later one takes its place. */
export function publish(world: World, product: Break, wins?: Win[]): void {
  const isFirst = product.status !== STATUS.published
  if (wins) enter(product, wins)
  Object.assign(product, { status: STATUS.published, isLive: false, changes: isFirst ? 0 : (product.changes ?? 0) + 1 })
  const buyers = new Map<number, number>()
  for (const order of paidOrders(world, product)) {
    const won = keysOf(product, order).filter((key) => handOut(world, product, key, order.uid))
    buyers.set(order.uid, (buyers.get(order.uid) ?? 0) + won.length)
  }
  for (const [uid, won] of buyers) if (isFirst || won) tell(world, product, uid, won)
}

function enter({ keys }: Break, wins: Win[]): void {
  for (const key of keys) {
    const win = wins.find(({ secret_id }) => secret_id === key.secret_id)
    Object.assign(key, { isHit: Boolean(win), photos: win?.photos, isGood: win?.isGood })
  }
}

/** True for a card that its buyer didn't have before. */
function handOut(world: World, product: Break, key: CardKey, uid: number): boolean {
  const known = entriesWith(world, key.secret_id)
  if (!key.isHit) for (const card of known) withdraw(world, card)
  const image = photosOf(product.teams, key)[0]!
  for (const card of known) card.product.image = image
  if (!key.isHit || known.length) return false
  const { mer_id, logo, name } = merchantOf(world, product)
  store(world, uid, {
    product_id: key.secret_id,
    product_type: product.product_type,
    store_name: cardKey(product, key).secret_name,
    image,
    mer_id,
    mer_logo: logo,
    mer_show_name: name,
    sell_price: yuan(product.price),
    recycling_type: -1,
    is_show: 1,
    is_prop: 0,
    attr: [],
    sku: {},
  })
  return true
}

// What the buyers hear of it

/** Who hasn't seen yet that his keys hit, and in which break. */
const unseen = slice('hits', (): { uid: number; product_id: number }[] => [])

function tell(world: World, { product_id, product_type, name }: Break, uid: number, num: number): void {
  const report = `/pages/tear_down_card/tear_down_card_report?product_id=${product_id}&type=${Number(product_type === LUCKY_BOX)}`
  const outcome = num ? `恭喜您获得 ${num} 张Hit卡，已放入您的仓库。` : '拆卡报告已公布，点击查看。'
  notify(world, uid, 'system', num ? '恭喜获得Hit卡' : '拆卡结果已公布', `「${name}」${outcome}`, report)
  if (num) unseen(world).push({ uid, product_id })
}

const hitsOf = (world: World, product: Break, uid: number) =>
  paidOrders(world, product)
    .filter((order) => order.uid === uid)
    .flatMap((order) => keysOf(product, order).filter(({ isHit }) => isHit))

answer(getDrawGoodsProductApi, ({ world, user }) => {
  const mine = unseen(world).filter(({ uid }) => uid === user.uid)
  return [...new Set(mine.map(({ product_id }) => product_id))].flatMap((board_id) => {
    const product = findBreak(world, board_id)!
    const { product_type, image, name } = product
    const product_num = hitsOf(world, product, user.uid).length
    return product_num ? [{ board_id, product_type, image, store_name: name, product_num }] : []
  })
})

answer(deleteDrawGoodsProduct, ({ world, user }, { board_id }) => {
  const list = unseen(world)
  const left = list.filter(({ uid, product_id }) => uid !== user.uid || product_id !== Number(board_id))
  list.splice(0, list.length, ...left)
})
