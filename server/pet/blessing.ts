/*
 * Draws cheer squads for users and keeps what each has drawn. The free opening and the paid sale
 * both end in `bless`, which picks a squad, sets it as the present one for 24 hours, lights it in
 * the collection and logs the blessing. The other endpoints read that same keeper record: the
 * squad on show, the lit ones, the purchases. Once every squad is lit, the record entitles its
 * user to one reward coupon.
 */
import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import {
  exchangeCoupons,
  firstFreeOpen,
  getBlessPetList,
  getBlessProduct,
  getPetBuyRecordList,
  getUserBlessPet,
} from '../../src/api/draws.ts'
import { moment, secondsTo } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { coupons, give, held, offerCoupons } from '../core/coupons.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { OFFICIAL_SHOP } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { sellDraws } from '../draws/sales.ts'
import { chance, squadOf, squads } from './collection.ts'

/**
 * Blessing boxes: the first is free, the next are bought like draws, and each brings a cheer squad that stays for a day.
 *
 *     POST /control/pet { phone?, next?, lit? }   the names of the next ones; `lit`: all but so many have been had
 */
interface Keeper {
  uid: number
  /** The squad that is here, until then. */
  pet: number
  /**
   * Compared with the world's clock. A squad whose time is over stays in the record and is merely
   * no longer shown.
   */
  until: number
  lit: number[]
  /** The latest first. */
  blessings: { pet: number; price: number; time: number }[]
}

const BOX = 3801
const PRICE = 990
const HOUR = 3_600_000
const REWARD = '助威团全收集奖励'
/**
 * More blessings than the 13 lit squads, so that the seeded history can contain each of them.
 */
const PAST = 23

offerCoupons(() => [
  { title: REWARD, price: 3000, threshold: 3000, type: 3, from: '活动', mer_id: OFFICIAL_SHOP, isReward: true },
])

/** One buyer has blessed often, and lacks a single squad. */
const keepers = slice('pet_keepers', (world): Record<number, Keeper> => {
  const uid = userOfPhone(world, PHONES.secondBuyer)?.uid ?? 0
  // The first squad of the table is the one left out.
  const lit = squads.slice(1).map(({ id }) => id)
  // Steps of 5 through 13 squads meet each one before any repeats: places 0, 5, 10, 2 and so on.
  // The newest is 3 hours old, the others lie 29 hours apart, and the oldest was the free one.
  const blessings = Array.from({ length: PAST }, (_, at) => ({
    pet: lit[(at * 5) % lit.length]!,
    price: at === PAST - 1 ? 0 : PRICE,
    time: world.now() - (at * 29 + 3) * HOUR,
  }))
  // 21 hours are what remains of 24 after the newest blessing, 3 hours ago.
  return { [uid]: { uid, pet: blessings[0]!.pet, until: world.now() + 21 * HOUR, lit, blessings } }
})
/**
 * One queue for the whole world: whoever blesses next takes the first name, whichever user it was
 * meant for.
 */
const coming = slice('coming_pets', (): string[] => [])

/**
 * Creates the record at first use. An empty one still counts as a first time, since `isFirst`
 * looks at the blessings and not at the record.
 */
const keeperOf = (world: World, uid: number) =>
  (keepers(world)[uid] ??= { uid, pet: 0, until: 0, lit: [], blessings: [] })
/**
 * 1 or 0, as the app reads it. Guests get 1. A paid blessing uses up the free one too, because any
 * entry counts.
 */
const isFirst = (world: World, uid?: number) => Number(!uid || !keepers(world)[uid]?.blessings.length)

function bless(world: World, uid: number, price: number): void {
  const keeper = keeperOf(world, uid)
  const next = coming(world).shift()
  // An empty queue or an unknown name matches no squad and leaves it to chance; an unknown name is
  // used up all the same.
  const { id } = squads.find(({ pet_name }) => pet_name === next) ?? chance(world)
  // Replaces the present squad and starts a new 24 hours; time left over isn't added. Of several
  // boxes bought together, the last one's squad stays.
  Object.assign(keeper, { pet: id, until: world.now() + 24 * HOUR })
  // Without duplicates, so that the count of lit squads can be compared with the count of squads.
  keeper.lit = [...new Set([...keeper.lit, id])]
  keeper.blessings.unshift({ pet: id, price, time: world.now() })
}

function petOf(world: World, uid = 0) {
  const { pet = 0, until = 0 } = keepers(world)[uid] ?? {}
  // Gone at the very moment `until` is reached.
  const squad = until > world.now() ? squadOf(pet) : undefined
  const is_first_free = isFirst(world, uid)
  if (!squad) return { id: 0, is_first_free }
  const { image, ...told } = squad
  return { ...told, pet_big_img: image, pet_small_img: image, surplus_time: secondsTo(world, until), is_first_free }
}

sellDraws(PRODUCT_TYPE.blessingBox, {
  offers: () => [
    {
      product_id: BOX,
      product_type: PRODUCT_TYPE.blessingBox,
      schedule_id: 0,
      mer_id: OFFICIAL_SHOP,
      name: '祈福福袋',
      image: picture('box', '祈福 福袋'),
      price: PRICE,
      total: 100_000,
      left: 100_000,
      isUnlisted: true,
    },
  ],
  // Each box blesses by itself and is logged at an even share of the payment: 2 boxes for 1500
  // give two entries of 750.
  paid: (world, { uid, num, pay }) => {
    for (let box = 0; box < num; box++) bless(world, uid, Math.round(pay / num))
  },
})

answer(getUserBlessPet, { guest: true }, ({ world, user }) => petOf(world, user?.uid))

answer(getBlessProduct, { guest: true }, ({ world, user }) => ({
  product_id: BOX,
  product_price: yuan(PRICE),
  is_first_free: isFirst(world, user?.uid),
}))

answer(firstFreeOpen, ({ world, user }) => {
  // Has to come before `bless`, whose new entry ends the free offer.
  if (!isFirst(world, user.uid)) throw refuse(400, '免费祈福机会已使用')
  bless(world, user.uid, 0)
  return petOf(world, user.uid)
})

answer(getBlessPetList, ({ world, user }) => {
  const { lit } = keeperOf(world, user.uid)
  return {
    blessPetList: squads.map(({ image, cheer_value: _, ...squad }) => ({
      ...squad,
      pet_small_img: image,
      is_light: Number(lit.includes(squad.id)),
    })),
    blessPetCount: squads.length,
    blessPetLightCount: lit.length,
    pop_image: picture('banner', '全收集奖励-30 元无门类优惠券'),
  }
})

answer(getPetBuyRecordList, ({ world, user }, query) =>
  paged(keeperOf(world, user.uid).blessings, query, 20).map(({ pet, price, time }) => {
    const { pet_name, pet_level } = squadOf(pet)!
    return { pet_name, pet_level, pay_price: yuan(price), pay_time: moment(time) }
  }),
)

answer(exchangeCoupons, ({ world, user }) => {
  const keeper = keeperOf(world, user.uid)
  if (keeper.lit.length < squads.length) throw refuse(400, '还未点亮全部助威团')
  // Found by the title under which it was offered above; the two must stay the same.
  const { coupon_id } = Object.values(coupons(world)).find(({ title }) => title === REWARD)!
  if (held(world, user.uid).some((one) => one.coupon_id === coupon_id)) throw refuse(400, '您已领取过全收集奖励')
  give(world, coupon_id, user.uid)
})

control('pet', ({ world }, { phone = PHONES.buyer, next = [], lit }) => {
  const user = userOfPhone(world, phone)
  if (!user) throw new Error('No such user')
  coming(world).push(...(next as string[]))
  // `lit: 2` leaves the first two squads of the table dark, and 0 lights them all. The blessings
  // and the present squad stay as they are.
  if (lit !== undefined) keeperOf(world, user.uid).lit = squads.slice(Number(lit)).map(({ id }) => id)
})
