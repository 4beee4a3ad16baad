import { getLiveHomeLstData, interestMerLst, interestMerProductLst } from '../../src/api/home.ts'
import { generateBoardWord } from '../../src/api/openCard.ts'
import { addCollectOrLike, analyzesPassphrase, deleteCollectOrLike } from '../../src/api/public.ts'
import { configuration } from '../config.ts'
import { answer, refuse, said } from '../endpoints.ts'
import { paged } from '../lists.ts'
import type { User } from '../users.ts'
import type { World } from '../world.ts'
import { listBreaks } from './home.ts'
import { type Shop, STATUS } from './records.ts'
import { breakOf, breaks, findBreak, shopOf, shops } from './state.ts'
import { on, productCard } from './views.ts'

/** Shops and who follows them. */

const FOLLOW = { type: 10, relation_type: 2 }

function followed(
  world: World,
  request: { type?: unknown; relation_type?: unknown; type_id?: unknown },
): Shop | undefined {
  const isFollow = Number(request.type) === FOLLOW.type && Number(request.relation_type) === FOLLOW.relation_type
  return isFollow ? shops(world)[Number(request.type_id)] : undefined
}

answer(addCollectOrLike, ({ world, user }, request) => {
  const shop = followed(world, request)
  if (!shop) throw refuse(400, '暂不支持收藏该内容')
  if (!shop.fans.includes(user.uid)) shop.fans.push(user.uid)
})

answer(deleteCollectOrLike, ({ world, user }, request) => {
  const shop = followed(world, request)
  if (!shop) throw refuse(400, '暂不支持收藏该内容')
  shop.fans = shop.fans.filter((uid) => uid !== user.uid)
})

const shopsOf = (world: World, { uid }: User) => Object.values(shops(world)).filter(({ fans }) => fans.includes(uid))

answer(interestMerLst, ({ world, user }, query) => {
  const mine = shopsOf(world, user)
  const list = paged(mine, query).map((shop) => ({
    mer_id: shop.mer_id,
    mer_logo: shop.logo,
    mer_show_name: shop.name,
    opening_count: breaks(world).filter(({ mer_id, status }) => mer_id === shop.mer_id && status === STATUS.onSale)
      .length,
    complete_count: shop.completed,
  }))
  return { list, count: mine.length }
})

answer(interestMerProductLst, ({ world, user }, sort) => {
  const mine = new Set(shopsOf(world, user).map(({ mer_id }) => mer_id))
  return listBreaks(world, ({ mer_id, status }) => mine.has(mer_id) && status === STATUS.onSale, sort, user.uid)
})

/** The strip on the home tab: who is live now, then one break of each other shop. */
answer(getLiveHomeLstData, { guest: true }, ({ world }) => {
  const seen = new Set<number>()
  const list = breaks(world)
    .filter(({ isLive, status }) => isLive || status === STATUS.onSale)
    .sort((a, b) => Number(b.isLive ?? false) - Number(a.isLive ?? false))
    .filter(({ mer_id }) => !seen.has(mer_id) && seen.add(mer_id))
    .map((product) => {
      const { mer_id, logo, name, followers, fans } = shopOf(world, product)
      const shop = { mer_id, mer_logo: logo, mer_show_name: name, care_count: followers + fans.length }
      const { product_id, product_type } = product
      return {
        ...shop,
        product_id,
        product_type,
        living: on(product.isLive),
        video_url: '',
        schedule_number: 0,
        group_number: 0,
      }
    })
  return { list }
})

/** A text that leads whoever copies it to a break. The app knows it by the marker of the configuration record. */
answer(generateBoardWord, { guest: true }, ({ world }, id) => {
  const { product_id, name } = breakOf(world, id)
  return said(`「${name}」#${product_id}# ${configuration(world).mall_system_tip.JTFXKLM}`)
})

answer(analyzesPassphrase, { guest: true }, ({ world, user }, { wordValue }) => {
  const product = findBreak(world, /#(\d+)#/.exec(String(wordValue))?.[1])
  return product ? productCard(world, product, user?.uid) : []
})
