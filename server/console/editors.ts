/*
 * Lets several users divide the keys of one break, attach photos to the ones they hold and preview
 * the combined outcome. The endpoints share the `keySelection` slice: taking a key adds an entry
 * to `held`, saving photos changes that entry in place, and `heldOf` supplies the entries for
 * previews and for publication. `releaseAll` ends the round by moving a break's entries to
 * `published`, which is read later only to explain why a save is refused.
 */
import {
  getKaMiSelectApi,
  getMySecretApi,
  updateMySecretApi,
  updateUserSecretApi,
  yuPreviewApi,
} from '../../src/api/console.ts'
import { findKeys } from '../breaks/checklist.ts'
import type { Win } from '../breaks/result.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { type User, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { KINDS, openedBreak } from './desk.ts'
import { checkPhotos, keyResult } from './entries.ts'

/** Several editors share out the winning keys of one break: each key has one holder, who alone changes its photos. */

interface Held extends Win {
  product_id: number
  uid: number
  /**
   * Set when the key is taken and again at each save; the preview shows the latest one per holder.
   */
  time: number
  /** Who was shown that the key is held. */
  seenBy: number[]
}
/** `published`: what was held when the result went out. */
const selection = slice('keySelection', (): { held: Held[]; published: Held[] } => ({ held: [], published: [] }))

/**
 * The array is new but its entries are the stored ones, so changing an entry changes the selection
 * while pushing to the array does not.
 */
export const heldOf = (world: World, product_id: number) =>
  selection(world).held.filter((one) => one.product_id === product_id)
const heldBy = (world: World, product_id: number, { uid }: User) =>
  heldOf(world, product_id).filter((one) => one.uid === uid)

/** The result is out. */
export function releaseAll(world: World, product_id: number): void {
  const { held, published } = selection(world)
  const ofOthers = (one: Held) => one.product_id !== product_id
  // Entries from an earlier publication of this break are replaced, not added to. This has to run
  // before `held` is filtered, because `heldOf` reads from it.
  selection(world).published = [...published.filter(ofOthers), ...heldOf(world, product_id)]
  selection(world).held = held.filter(ofOthers)
}

/** How a key stands for an editor, who has now seen it. */
function stateFor({ uid }: User, held?: Held) {
  // Answering has a side effect: only users noted here can release the key later.
  if (held && !held.seenBy.includes(uid)) held.seenBy.push(uid)
  return { is_me: held?.uid === uid ? (1 as const) : (0 as const), is_select: held ? (1 as const) : (0 as const) }
}

answer(getKaMiSelectApi, ({ world, user }, query) => {
  const product = openedBreak({ world, user }, query.product_id, KINDS[query.type])
  const all = heldOf(world, product.product_id)
  const holding = (id: unknown) => all.find(({ secret_id }) => secret_id === id)
  const rows = findKeys(product, query).filter(({ secret_id }) => Number(query.is_select) !== 1 || holding(secret_id))
  // Paging comes before `stateFor`, so only keys on the requested page count as seen. `select_num`
  // still covers the user's keys in the whole break.
  return {
    list: paged(rows, query, 20).map((row) => ({ ...row, ...stateFor(user, holding(row.secret_id)) })),
    select_num: heldBy(world, product.product_id, user).length,
  }
})

// Taking a key that is held changes nothing, and the answer shows whose it is. Releasing is open
// to whoever has seen the present entry, holder or not. Example: 7 holds a key, 9 sees it,
// releases it and takes it; the new entry has `seenBy` [9], so a late release by 7 is ignored.
answer(updateUserSecretApi, ({ world, user }, { secret_id, opt_type, type, product_id }) => {
  const product = openedBreak({ world, user }, product_id, KINDS[type])
  const key = product.keys.find((one) => one.secret_id === Number(secret_id))
  if (!key) throw refuse(400, '卡密不属于该商品')
  const { held } = selection(world)
  const place = held.findIndex((one) => one.secret_id === key.secret_id)
  // An unheld key gives place -1 and so `undefined`. The release below depends on that:
  // `splice(-1, 1)` would drop the last entry of the list, which may belong to another break.
  const known = held[place]
  if (Number(opt_type) === 1 && !known) {
    const { uid } = user
    // A new holder starts from what the key already carries, so changing a published result need
    // not begin with empty photos.
    const own = { photos: key.photos ?? [], isGood: key.isGood ?? false }
    held.push({ ...own, secret_id: key.secret_id, product_id: product.product_id, uid, time: world.now(), seenBy: [] })
  }
  // Whoever thinks that a key is still his own must not take it from the colleague who has it by now.
  if (Number(opt_type) === 2 && known?.seenBy.includes(user.uid)) held.splice(place, 1)
  const now = held.find((one) => one.secret_id === key.secret_id)
  return { ...stateFor(user, now), select_num: heldBy(world, product.product_id, user).length }
})

answer(getMySecretApi, ({ world, user }, { product_id, type }) => {
  const product = openedBreak({ world, user }, product_id, KINDS[type])
  return heldBy(world, product.product_id, user).map((one) => keyResult(product, one))
})

answer(updateMySecretApi, ({ world, user }, { secret_id, is_good_card, image, type }) => {
  const isIt = (one: Held) => one.secret_id === Number(secret_id) && one.uid === user.uid
  const held = selection(world).held.find(isIt)
  // The user's own entry in `published` tells the two cases apart: the result went out, or the key
  // is simply not his now.
  if (!held) throw refuse(400, selection(world).published.some(isIt) ? '本期结果已发布' : '该卡密已被他人取消')
  openedBreak({ world, user }, held.product_id, KINDS[type])
  const photos = checkPhotos(world, held.photos, image)
  // Reached after all checks, so a refused save leaves the entry as it was. The sent photos
  // replace the old list.
  Object.assign(held, { photos, isGood: Number(is_good_card) === 1, time: world.now() })
})

answer(yuPreviewApi, ({ world, user }, { product_id }) => {
  const product = openedBreak({ world, user }, product_id)
  const all = heldOf(world, product.product_id)
  // Holders appear in the order of their first entry: uids 7, 9, 7 give [7, 9]. Each therefore has
  // at least one entry, which `Math.max` below needs to return a real time.
  const editors = [...new Set(all.map(({ uid }) => uid))]
  return {
    secret_count: all.length,
    image_count: all.filter(({ photos }) => photos.length).length,
    list: editors.map((uid) => {
      const own = all.filter((one) => one.uid === uid)
      const { avatar = '', nickname = '已注销', user_random_id = '' } = users(world)[uid] ?? {}
      const update_time = moment(Math.max(...own.map(({ time }) => time)))
      return { avatar, nickname, user_random_id, update_time, secret_info: own.map((one) => keyResult(product, one)) }
    }),
  }
})
