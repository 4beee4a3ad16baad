import { deleteDrawGoodsProduct, getDrawGoodsProductApi } from '../../src/api/app.ts'
import { answer } from '../core/endpoints.ts'
import { type Entry, entriesWith, store, withdraw } from '../core/holdings.ts'
import { merchantOf } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import { slice, type World } from '../core/world.ts'
import { leavePickup } from '../orders/refunds.ts'
import { notify } from '../service/messages.ts'
import { paidOrders } from './purchase.ts'
import { type Break, type CardKey, LUCKY_BOX, STATUS } from './records.ts'
import { cardPicture, photosOf, teamName } from './seed.ts'
import { findBreak } from './state.ts'
import { cardKey, keysOf } from './views.ts'

/** What the box held. Its publication turns purchases into cards. */

export interface Win {
  secret_id: number
  photos: string[]
  isGood: boolean
}

interface News {
  won: number
  /** Cards that a changed report has taken back. */
  lost: string[]
}

/** The result stands: each key's card lies in the warehouse now, and its buyer is told. A later one takes its place. */
export function publish(world: World, product: Break, wins?: Win[]): void {
  const isFirst = product.status !== STATUS.published
  if (wins) enter(product, wins)
  product.published ??= world.now()
  Object.assign(product, { status: STATUS.published, isLive: false, changes: isFirst ? 0 : (product.changes ?? 0) + 1 })
  const people = new Map<number, News>()
  const newsOf = (uid: number) => people.get(uid) ?? people.set(uid, { won: 0, lost: [] }).get(uid)!
  for (const order of paidOrders(world, product)) {
    const news = newsOf(order.uid)
    for (const key of keysOf(product, order)) {
      // Whoever has got the card since is the one who loses it.
      for (const { uid, is_base, product: card } of takeBack(world, key)) {
        if (!is_base) newsOf(uid).lost.push(card.store_name)
      }
      if (handOut(world, product, key, order.uid)) news.won += 1
    }
  }
  for (const [uid, news] of people) if (isFirst || news.won || news.lost.length) tell(world, product, uid, news)
}

function enter({ keys }: Break, wins: Win[]): void {
  for (const key of keys) {
    const win = wins.find(({ secret_id }) => secret_id === key.secret_id)
    Object.assign(key, { isHit: Boolean(win), photos: win?.photos, isGood: win?.isGood })
  }
}

const isOf =
  ({ isHit }: CardKey) =>
  (card: Entry) =>
    Boolean(card.is_base) !== isHit

/** The card that the key has won no longer, unless it has left for good. */
function takeBack(world: World, key: CardKey): Entry[] {
  const wrong = entriesWith(world, key.secret_id).filter((card) => card.state !== 'shipped' && !isOf(key)(card))
  for (const card of wrong) {
    leavePickup(world, card)
    withdraw(world, card)
  }
  return wrong
}

const BASE = '基础卡'

/** Each key brings a card, those without a hit a base card. True for a hit that its buyer didn't have before. */
function handOut(world: World, product: Break, key: CardKey, uid: number): boolean {
  const { isHit, player, team_id } = key
  const known = entriesWith(world, key.secret_id)
  const image = isHit ? photosOf(product.teams, key)[0]! : cardPicture(product.teams)({ team_id, player, kind: BASE })
  const same = known.filter(isOf(key))
  for (const card of same) card.product.image = image
  // Who was sent a hit by mistake keeps it in place of the base card.
  if (same.length || (!isHit && known.length)) return false
  const { mer_id, logo, name } = merchantOf(world, product)
  const card = {
    product_id: key.secret_id,
    product_type: product.product_type,
    store_name: isHit ? cardKey(product, key).secret_name : [teamName(product.teams, team_id), player, BASE].join(' '),
    image,
    mer_id,
    mer_logo: logo,
    mer_show_name: name,
    sell_price: yuan(isHit ? product.price : 0),
    recycling_type: -1 as const,
    is_show: 1 as const,
    is_prop: 0 as const,
    attr: [],
    sku: {},
  }
  store(world, uid, card, 1, isHit ? 0 : 1)
  return isHit
}

// What the buyers hear of it

/** Who hasn't seen yet that his keys hit, and in which break. */
const unseen = slice('hits', (): { uid: number; product_id: number }[] => [])

function tell(world: World, { product_id, product_type, name }: Break, uid: number, { won, lost }: News): void {
  const report = `/pages/tear_down_card/tear_down_card_report?product_id=${product_id}&type=${Number(product_type === LUCKY_BOX)}`
  const say = (title: string, text: string) => notify(world, uid, 'system', title, `「${name}」${text}`, report)
  if (lost.length) say('拆卡报告已更正', `未中出以下Hit卡，已从您的仓库收回：${lost.join('、')}`)
  if (won) {
    say('恭喜获得Hit卡', `恭喜您获得 ${won} 张Hit卡，已放入您的仓库。`)
    unseen(world).push({ uid, product_id })
  }
  if (!won && !lost.length) say('拆卡结果已公布', '拆卡报告已公布，点击查看。')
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
