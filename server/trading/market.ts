/*
 * Serves what people read of the trading market: its types, the published listings, one listing in
 * detail, and the lists of what a user keeps, publishes or wants; it also sets and clears
 * favourites. The searchable lists start from found, which puts the latest first, and are then
 * narrowed by person or state. They judge by stateOf, not by the stored state, so a listing whose
 * goods have left its publisher counts as down everywhere. Paging comes after filtering and
 * sorting, so a page is cut from the finished order.
 */
import { LISTING_STATUS } from '../../src/api/codes.ts'
import {
  collectProductBusiness,
  getAllPublishProductList,
  getMyCollectList,
  getMyOfferProductList,
  getMyPublishProductList,
  getPublishProductDetail,
  getPubProductTypeList,
} from '../../src/api/trading.ts'
import { moment } from '../core/clock.ts'
import { answer, said } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import type { World } from '../core/world.ts'
import { favourites, findListing, found, type Listing, listed, listings, stateOf, TYPES, wantsOf } from './listings.ts'
import { personOf } from './seed.ts'

/** The market as everybody sees it, and what each has in it. */
const GUEST = { guest: true } as const

answer(getPubProductTypeList, GUEST, () =>
  Object.entries(TYPES).map(([product_type, icon], at) => ({
    group_data_id: 300 + at,
    product_type,
    type_image: picture('icon', `${icon} ${product_type}`),
  })),
)

/**
 * The fields that a request may sort by, each with how to get its number from a listing.
 */
const BY: Record<string, (world: World, listing: Listing) => number> = {
  product_business_id: (_, { id }) => id,
  partake_num: (world, listing) => wantsOf(world, listing).length,
}

answer(getAllPublishProductList, GUEST, ({ world }, { product_title, product_type, sort, ...query }) => {
  const rows = found(world, product_title).filter(
    (listing) =>
      stateOf(world, listing) === LISTING_STATUS.published && (!product_type || listing.type === product_type),
  )
  // One string holds field and direction: "partake_num desc" gives sign -1, so 5 wants stand
  // before 2. Without "desc" the order ascends.
  const [field = '', direction] = String(sort ?? '').split(' ')
  // Own keys only, so that an inherited name such as "constructor" is not taken for a field. An
  // unknown or missing field leaves the order of found.
  const value = Object.hasOwn(BY, field) ? BY[field] : undefined
  const sign = direction === 'desc' ? -1 : 1
  if (value) rows.sort((a, b) => sign * (value(world, a) - value(world, b)))
  return paged(rows, query).map((listing) => listed(world, listing))
})

answer(getPublishProductDetail, ({ world, user }, { product_business_id }) => {
  const listing = findListing(world, product_business_id)
  const { avatar, nickname, user_random_id } = personOf(world, listing.uid)
  const want = wantsOf(world, listing).find(({ uid }) => uid === user.uid)
  // 2: the publisher has agreed; 1: the want still waits for an answer; 0: this user has none
  // here.
  const user_status: 0 | 1 | 2 = want?.isAgreed ? 2 : want ? 1 : 0
  return {
    ...listed(world, listing),
    image: listing.image,
    detail_image: [listing.image],
    product_desc: listing.desc,
    publish_time: moment(listing.published || listing.created),
    mer_show_name: listing.source,
    is_publish_user: listing.uid === user.uid ? 1 : 0,
    user_status,
    is_collect: favourites.has(world, user.uid, listing.id) ? 1 : 0,
    publishUser: { avatar, nickname, user_random_id },
  }
})

answer(collectProductBusiness, ({ world, user }, { product_business_id, type }) => {
  const isKept = type === 'collect'
  // findListing throws for an unknown id before a favourite is touched.
  favourites.set(world, user.uid, findListing(world, product_business_id).id, isKept)
  return said(isKept ? '收藏成功' : '取消收藏成功')
})

answer(getMyCollectList, ({ world, user }, query) => {
  const kept = favourites.of(world, user.uid).reverse()
  return paged(kept, query, 20).map((id) => listed(world, listings(world)[Number(id)]!))
})

/** What is over, for whatever reason, stands in one list. */
const LISTS: Record<string, readonly number[]> = {
  2: [LISTING_STATUS.published],
  0: [LISTING_STATUS.review],
  [-1]: [LISTING_STATUS.refused, LISTING_STATUS.down],
}
answer(getMyPublishProductList, ({ world, user }, { product_title, product_status, ...query }) => {
  // A status without an entry in LISTS matches nothing, so the answer is an empty page rather than
  // an error.
  const rows = found(world, product_title).filter(
    (listing) => listing.uid === user.uid && LISTS[product_status]?.includes(stateOf(world, listing)),
  )
  return paged(rows, query, 20).map((listing) => listed(world, listing))
})

answer(getMyOfferProductList, ({ world, user }, { product_title, is_reach_intention, ...query }) => {
  // A nonzero is_reach_intention keeps agreed wants alone; 0 or none keeps them all. The listing's
  // state is not asked, so a want stays visible after the listing has gone down.
  const rows = found(world, product_title).flatMap((listing) => {
    const want = wantsOf(world, listing).find(({ uid }) => uid === user.uid)
    const isShown = want && (want.isAgreed || !Number(is_reach_intention))
    return isShown
      ? [{ ...listed(world, listing), is_reach_intention: want.isAgreed ? (1 as const) : (0 as const) }]
      : []
  })
  return paged(rows, query, 20)
})
