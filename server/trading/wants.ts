/*
 * Carries a want from its first offer to the exchange of contacts. offerProductBusiness adds or
 * withdraws a want, reachIntention marks it as agreed, and from then on the two copy endpoints
 * give each side the wechat_id of the other. All of them work on the shared wants slice, where
 * isAgreed is what opens the contacts and what bars a withdrawal.
 */
import {
  copyOfferUserWeichatId,
  copySellUserWeichatId,
  getProductOfferUserList,
  offerProductBusiness,
  reachIntention,
} from '../../src/api/trading.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { findListing, own, published, wants, wantsOf } from './listings.ts'
import { personOf } from './seed.ts'

/** Two collectors find each other: one wants, the other agrees, and only then each learns how to reach the other. */
answer(getProductOfferUserList, ({ world }, { product_business_id, ...query }) => {
  // wantsOf filters into a new array, so reversing it leaves the stored order alone.
  const rows = wantsOf(world, findListing(world, product_business_id)).reverse()
  return paged(rows, query, 20).map(({ id, uid, time, isAgreed }) => {
    const { avatar, nickname, user_random_id } = personOf(world, uid)
    return {
      business_offer_id: id,
      avatar,
      nickname,
      user_random_id,
      create_time: moment(time),
      is_reach_intention: isAgreed ? 1 : 0,
    }
  })
})

answer(offerProductBusiness, ({ world, user }, { product_business_id, type }) => {
  const listing = published(world, product_business_id)
  if (listing.uid === user.uid) throw refuse(400, '这是您自己发布的商品')
  const want = wantsOf(world, listing).find(({ uid }) => uid === user.uid)
  if (type === 'cancel') {
    if (want?.isAgreed) throw refuse(400, '卖家已确认，不能撤销')
    // Must cut from the stored array: wantsOf returns a filtered copy, and removing the want there
    // would change nothing.
    if (want) wants(world).splice(wants(world).indexOf(want), 1)
    return said('已撤销')
  }
  if (!user.wechat_id) throw refuse(400, '微信号未录入')
  // Asking twice keeps the first want with its time and gets the same answer, so a user counts
  // once in partake_num.
  if (!want) {
    wants(world).push({ id: world.id('want'), listing: listing.id, uid: user.uid, time: world.now(), isAgreed: false })
  }
  return said('已通知卖家，请等待应答')
})

/** A want of the user's own listing. */
function wantOfOwn(world: World, user: User, id: unknown) {
  // A withdrawn want is gone from the array, hence the message that the other side has withdrawn.
  const want = wants(world).find((one) => one.id === Number(id))
  if (!want) throw refuse(400, '对方已撤销想要')
  return { want, listing: own(findListing(world, want.listing), user) }
}

answer(reachIntention, ({ world, user }, { business_offer_id }) => {
  const { want, listing } = wantOfOwn(world, user, business_offer_id)
  // Called for its refusal alone: nothing can be agreed once the listing is off the market.
  published(world, listing.id)
  want.isAgreed = true
})

const wechatOf = (world: World, uid: number) => said(personOf(world, uid).wechat_id)

answer(copyOfferUserWeichatId, ({ world, user }, id) => {
  const { want } = wantOfOwn(world, user, id)
  if (!want.isAgreed) throw refuse(400, '达成意向后才能查看微信号')
  return wechatOf(world, want.uid)
})

answer(copySellUserWeichatId, ({ world, user }, id) => {
  const listing = findListing(world, id)
  // The want must be both the user's own and agreed; one that still waits is refused just like
  // none at all.
  if (!wantsOf(world, listing).some(({ uid, isAgreed }) => uid === user.uid && isAgreed)) {
    throw refuse(400, '卖家确认后才能查看微信号')
  }
  return wechatOf(world, listing.uid)
})
