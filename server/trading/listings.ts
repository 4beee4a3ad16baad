import { LISTING_STATUS } from '../../src/api/codes.ts'
import type { TradeListing } from '../../src/api/trading.ts'
import { moment } from '../core/clock.ts'
import { notMine, refuse } from '../core/endpoints.ts'
import { entriesWith } from '../core/holdings.ts'
import { relation } from '../core/relations.ts'
import type { User } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { seededListings, seededWants } from './seed.ts'

/** What collectors offer each other, and who wants it. */
export interface Listing {
  id: number
  uid: number
  /** The entry of the warehouse that is offered; 0: the publisher has had it at home from the beginning. */
  holding: number
  product_id: number
  image: string
  /** The shop that it came from. */
  source: string
  title: string
  desc: string
  type: string
  state: (typeof LISTING_STATUS)[keyof typeof LISTING_STATUS]
  created: number
  /** 0 before it has passed the review. */
  published: number
}
export interface Want {
  id: number
  listing: number
  uid: number
  time: number
  /** The publisher has agreed: from now on each sees how to reach the other. */
  isAgreed: boolean
}

/** Each type with the name of its icon. */
export const TYPES: Record<string, string> = {
  球星卡: 'card',
  签字卡: 'favourite',
  切片卡: 'coupon',
  原封盒: 'box',
  手办: 'trophy',
  周边: 'lucky',
}

export const listings = slice('tradeListings', (world): Record<number, Listing> => {
  const all = seededListings(world).map((listing) => ({ id: world.id('listing'), ...listing }))
  return Object.fromEntries(all.map((listing) => [listing.id, listing]))
})

export const wants = slice('tradeWants', (world): Want[] =>
  Object.values(listings(world)).flatMap((listing) =>
    seededWants(world, listing).map((want) => ({ id: world.id('want'), listing: listing.id, ...want })),
  ),
)

export const favourites = relation('listing', (world, id) => id in listings(world))

export const wantsOf = (world: World, { id }: Listing) => wants(world).filter(({ listing }) => listing === id)

/** What the publisher has given away or exchanged since is no longer offered, whatever he has or gets back of its kind. */
function isThere(world: World, { uid, holding, product_id, created }: Listing): boolean {
  if (!holding) return true
  const entry = entriesWith(world, product_id).find(({ id }) => id === holding)
  return entry?.uid === uid && entry.state !== 'exchanged' && entry.time <= created
}
export const stateOf = (world: World, listing: Listing) =>
  isThere(world, listing) ? listing.state : LISTING_STATUS.down

export function findListing(world: World, id: unknown): Listing {
  const listing = listings(world)[Number(id)]
  if (!listing) throw notMine('商品不存在')
  return listing
}
export function published(world: World, id: unknown): Listing {
  const listing = findListing(world, id)
  if (stateOf(world, listing) !== LISTING_STATUS.published) throw refuse(400, '商品已下架')
  return listing
}
export function own(listing: Listing, user: User): Listing {
  if (listing.uid !== user.uid) throw refuse(400, '只有发布者可以操作')
  return listing
}

/** As lists show it. */
export const listed = (world: World, listing: Listing): TradeListing => ({
  product_business_id: listing.id,
  product_title: listing.title,
  product_image: listing.image,
  product_type: listing.type,
  partake_num: wantsOf(world, listing).length,
  create_time: moment(listing.created),
  product_status: stateOf(world, listing),
})

const matches = ({ title }: Listing, word: unknown) =>
  title.toLowerCase().includes(
    String(word ?? '')
      .trim()
      .toLowerCase(),
  )
/** The latest first. */
export const found = (world: World, word: unknown): Listing[] =>
  Object.values(listings(world))
    .filter((listing) => matches(listing, word))
    .reverse()
