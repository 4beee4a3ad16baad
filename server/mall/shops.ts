/*
 * Answers the mall's calls about shops: a searchable list, one shop's card, the hot search words
 * and the banners of the index page. The shops are the world's merchants, so no shop is stored
 * here; scores, follower counts and recommended goods are worked out for each request. The four
 * calls are open to guests, which is why the card reads its user with `?.`.
 */
import { getHotWords, getIndexData, getShopCard, storeListApi } from '../../src/api/mall.ts'
import { day } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { careCount, followers, type Merchant, merchants, OFFICIAL_SHOP } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import type { World } from '../core/world.ts'
import { mallGoods } from './goods.ts'

/** The merchants as shops of the mall. */

const GUEST = { guest: true } as const
/**
 * The last digit of `completed` becomes the tenths: 137 gives 4 + 7 / 10 = 4.7. A whole count from
 * 0 up stays between 4.0 and 4.9.
 */
const scoreOf = ({ completed }: Merchant) => 4 + (completed % 10) / 10
const sells = (world: World, { mer_id }: Merchant) => mallGoods(world).filter((goods) => goods.mer_id === mer_id)

/**
 * A request without an order looks up the empty key, finds no function and leaves the list
 * unsorted.
 */
const BY: Record<string, (world: World, shop: Merchant) => number> = {
  care: careCount,
  score: (_, shop) => scoreOf(shop),
}

answer(storeListApi, GUEST, ({ world }, { keyword, order, ...paging }) => {
  const word = String(keyword ?? '').trim()
  const found = Object.values(merchants(world)).filter(({ name }) => name.includes(word))
  const by = BY[String(order ?? '')]
  // Both keys sort the highest first. The array is the one that `filter` made, so the merchants
  // themselves keep their order.
  if (by) found.sort((a, b) => by(world, b) - by(world, a))
  return {
    list: paged(found, paging).map((shop) => ({
      mer_id: shop.mer_id,
      mer_name: shop.name,
      mer_avatar: shop.logo,
      mer_banner: picture('front', shop.name),
      type_name: shop.mer_id === OFFICIAL_SHOP ? '' : '入驻卡社',
      is_trader: shop.mer_id === OFFICIAL_SHOP ? 1 : 0,
      care_count: careCount(world, shop),
      product_score: scoreOf(shop).toFixed(1),
      allScore: Math.round(scoreOf(shop) * 20),
      recommend: sells(world, shop)
        .slice(0, 3)
        .map(({ product_id, pictures, price }) => ({ product_id, image: pictures[0]!, price: yuan(price) })),
    })),
  }
})

answer(getShopCard, GUEST, ({ world, user }, id) => {
  // An id that isn't a number becomes NaN, finds no merchant and is refused like an unknown one.
  const shop = merchants(world)[Number(id)]
  if (!shop) throw refuse(400, '店铺不存在')
  return {
    mer_id: shop.mer_id,
    mer_name: shop.name,
    mer_avatar: shop.logo,
    mer_banner: picture('front', shop.name),
    care_count: careCount(world, shop),
    care: followers.has(world, user?.uid, shop.mer_id),
    mer_info: shop.about,
    mer_address: '浙江省杭州市西湖区文三路 478 号',
    lat: '30.2741',
    long: '120.1230',
    service_phone: '0571-88000000',
    create_time: day(world.now() - shop.completed * 86_400_000),
    product_score: scoreOf(shop).toFixed(1),
    contact_code: picture('code', shop.wechat),
  }
})

const HOT = ['卡砖', '收藏册', '签字卡', 'Hobby', '手办', '软卡套', '徽章', '展示架', '新秀', '收纳盒']
answer(getHotWords, GUEST, () => HOT.map((keyword) => ({ keyword })))

// Names and ids are paired by their index: the second banner links to 10101. Both arrays must keep
// the same order and length.
answer(getIndexData, GUEST, () => ({
  banner: ['收藏册上新', '护卡用品季', '积分兑好礼'].map((name, index) => ({
    pic: picture('banner', name),
    url: `/pages/columnGoods/goods_list/index?id=${[10201, 10101, 40201][index]}&title=${name}`,
  })),
  menu: [],
  category: [],
}))
