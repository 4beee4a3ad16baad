/*
 * Serves the directory of shops and the pages of a single shop, all read from the same merchants,
 * catalogue and breaks. The lists go through busiest, which sets the order before a page is cut,
 * and only then are the rows given the field names that the app reads. Most pages of one shop go
 * through known, which stops the request if the shop is not there. Guests may ask for everything
 * here; the user's id, if there is one, goes into the follow marks and the catalogue.
 */
import {
  businessPavilionDetailList,
  businessPavilionList,
  merchantList,
  openCardShop,
  openCardShopCertification,
  openCardShopProduct,
  openCardShopWonderfulDetail,
} from '../../src/api/shops.ts'
import { photosOf } from '../breaks/seed.ts'
import { breaks } from '../breaks/state.ts'
import { catalogue, isOnSale, openings } from '../core/catalogue.ts'
import { day } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { hasWords, paged, picture } from '../core/lists.ts'
import { careCount, followers, type Merchant, merchants } from '../core/merchants.ts'
import type { World } from '../core/world.ts'

/** The directory of shops, and what one shop shows of itself. */

const GUEST = { guest: true } as const

/**
 * An id that is no number becomes NaN, finds no merchant and is refused like an unknown one, so
 * callers can use the result without a check.
 */
const known = (world: World, id: unknown): Merchant => {
  const merchant = merchants(world)[Number(id)]
  if (!merchant) throw refuse(400, '店铺不存在或已关闭')
  return merchant
}
/**
 * The app gets 1 or 0, not a boolean; a guest's uid is undefined.
 */
const follows = (world: World, uid: number | undefined, { mer_id }: Merchant) =>
  Number(followers.has(world, uid, mer_id))

/**
 * Shops with equal openings are ordered by completed boxes, and a shop missing from the counts has
 * 0. The count travels with its shop so that callers need not look it up again.
 */
const busiest = (world: World) => {
  const counts = openings(world)
  return Object.values(merchants(world))
    .map((shop) => ({ shop, count: counts[shop.mer_id] ?? 0 }))
    .sort((a, b) => b.count - a.count || b.shop.completed - a.shop.completed)
}

answer(merchantList, GUEST, ({ world, user }, query) => ({
  list: paged(busiest(world), query).map(({ shop, count }) => ({
    mer_id: shop.mer_id,
    mer_logo: shop.logo,
    mer_show_name: shop.name,
    opening_count: count,
    complete_count: shop.completed,
    relation_status: follows(world, user?.uid, shop),
  })),
}))

const logo = ({ mer_id, logo }: Merchant) => ({ mer_id, mer_logo: logo })

answer(businessPavilionList, GUEST, ({ world }) => {
  // The hot list sorts a copy with toSorted, since the new list below still needs the merchants in
  // their first order.
  const all = Object.values(merchants(world))
  return {
    head_pic: picture('head', '商家展览馆-每一家都经过实地核验'),
    head_url: '/pages/news_details/index?id=1588',
    hot_list: all
      .toSorted((a, b) => b.followers - a.followers)
      .slice(0, 8)
      .map(logo),
    new_list: all
      .filter(({ completed }) => !completed)
      .slice(0, 8)
      .map(logo),
  }
})

const SHOWN = 6
answer(businessPavilionDetailList, GUEST, ({ world, user }, query) => {
  // Open products go first, so the cut to SHOWN drops closed ones before open ones. The sort is
  // stable: within both groups the catalogue's order stays.
  const products = catalogue(world, user?.uid).sort((a, b) => Number(isOnSale(b)) - Number(isOnSale(a)))
  return {
    list: paged(busiest(world), query).map(({ shop, count }) => ({
      mer_id: shop.mer_id,
      mer_logo: shop.logo,
      mer_show_name: shop.name,
      care_count: careCount(world, shop),
      sale_count: count,
      attention_status: follows(world, user?.uid, shop),
      product_infos: products
        .filter(({ mer_id }) => mer_id === shop.mer_id)
        .slice(0, SHOWN)
        .map(({ price, ...product }) => ({ ...product, secret_price: price })),
    })),
  }
})

// One shop

/** The best cards that came out of its boxes, the latest first. */
const moments = (world: World, { mer_id, logo, name }: Merchant) =>
  breaks(world)
    .filter((product) => product.mer_id === mer_id && product.recording)
    .flatMap((product) => {
      // At most six hits from one box, so that a rich one does not fill the whole list.
      const won = product.keys.filter(({ isHit }) => isHit).slice(0, 6)
      return won.map((key) => ({
        product_image: photosOf(product.teams, key)[0]!,
        product_name: `${key.player} ${key.kind}${key.run && ` ${key.run}`}`,
        update_time: day(product.recording!.time),
        mer_logo: logo,
        mer_show_name: name,
      }))
    })

answer(openCardShop, GUEST, ({ world, user }, id) => {
  const shop = known(world, id)
  return {
    mer_info: {
      mer_logo: shop.logo,
      mer_show_name: shop.name,
      care_count: careCount(world, shop),
      complete_count: shop.completed,
      attention_status: follows(world, user?.uid, shop),
      wechat_number: shop.wechat,
      mer_info: shop.about,
    },
    wonderful_images: moments(world, shop)
      .slice(0, 8)
      .map(({ product_image }) => product_image),
  }
})

answer(openCardShopProduct, GUEST, ({ world, user }, { mer_id, sell_type, keyword, ...query }) => {
  // Only 1 asks for what is on sale; any other value, or none, lists the closed products. An
  // unknown shop gets an empty list here, not a refusal.
  const wanted = Number(sell_type) === 1
  const rows = catalogue(world, user?.uid)
    .filter((product) => product.mer_id === Number(mer_id) && isOnSale(product) === wanted)
    .filter(({ store_name }) => hasWords(store_name, keyword))
  // The fields taken out by name go back under other names and no longer appear under the old
  // ones. With 30 places and 12 left, buy_count is 18.
  return {
    list: paged(rows, query, 20).map(({ store_name, total_num, surplus_num, is_live, ...product }) => ({
      ...product,
      name: store_name,
      total_count: total_num,
      buy_count: total_num - surplus_num,
      live_status: is_live,
    })),
  }
})

/** Newcomers are still being checked. */
answer(openCardShopCertification, GUEST, ({ world }, id) => {
  const { name, completed } = known(world, id)
  return { mer_certification: completed ? picture('licence', name) : '' }
})

// The shop is looked up before its moments, so an unknown one is refused. The list is paged here,
// where the shop's front page takes just eight pictures.
answer(openCardShopWonderfulDetail, GUEST, ({ world }, { mer_id, ...query }) => ({
  list: paged(moments(world, known(world, mer_id)), query, 20),
}))
