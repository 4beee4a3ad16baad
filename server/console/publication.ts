/*
 * Takes a break from entered wins to its published result and serves that result for later
 * changes. A preview checks the rows and keeps them per user and break; publishing does not read
 * the preview but takes either the rows in the request or the shared selection of the editors.
 * Both product kinds run through `input`, which hands the wins to `publish` and then clears the
 * selection.
 */
import {
  getFuBoxKaMiInfo,
  getOpenCardKaMiInfo,
  inputOpenCardLotteryApi,
  openCardPreviewApi,
  type ResultPublishRequest,
} from '../../src/api/console.ts'
import { isBest } from '../breaks/publication.ts'
import { type Break, CARD_KEY, LUCKY_BOX, STATUS } from '../breaks/records.ts'
import { publish, type Win } from '../breaks/result.ts'
import { enteredPhotos } from '../breaks/seed.ts'
import { cardKey, on } from '../breaks/views.ts'
import { answer, type Call, refuse, said } from '../core/endpoints.ts'
import { slice } from '../core/world.ts'
import { openedBreak } from './desk.ts'
import { heldOf, releaseAll } from './editors.ts'
import { checkWins, keyResult } from './entries.ts'

/** From the entered keys to the published report, and back when it is changed. */

export const MOST_CHANGES = 3

const published = (product: Break) =>
  product.keys
    .filter(({ isHit }) => isHit)
    .map((key) => ({
      ...cardKey(product, key),
      image: enteredPhotos(product.teams, key),
      is_good_card: on(isBest(key)),
    }))

answer(getOpenCardKaMiInfo, (call, { product_id }) => published(openedBreak(call, product_id, CARD_KEY)))
answer(getFuBoxKaMiInfo, (call, { product_id }) => published(openedBreak(call, product_id, LUCKY_BOX)))

/** What each editor wants to see before it is published, by user and break. */
const previews = slice('resultPreviews', (): Record<string, Win[]> => ({}))

answer(openCardPreviewApi, (call, { opt_type, product_id, award_product_info }) => {
  const product = openedBreak(call, product_id)
  // The space keeps pairs apart: user 1 with break 23 and user 12 with break 3 would otherwise
  // share "123".
  const place = `${call.user.uid} ${product.product_id}`
  // Any other `opt_type` just reads back what was kept. If `checkWins` refuses, the earlier
  // preview stays.
  if (Number(opt_type) === 1) previews(call.world)[place] = checkWins(call.world, product, award_product_info)
  const wins = previews(call.world)[place] ?? []
  return { product_id: product.product_id, award_product_info: wins.map((win) => keyResult(product, win)) }
})

/** As it arrives: nothing in it has been checked. */
type Request = Record<keyof ResultPublishRequest, unknown>

function input(call: Call, request: Request, kind: Break['product_type']) {
  const { world } = call
  const product = openedBreak(call, request.product_id, kind)
  const isChange = product.status === STATUS.published
  if (isChange && Number(request.opt_type) !== 2) throw refuse(400, '本期结果已发布')
  // With 0, 1 or 2 changes behind it a break may still be published; with 3 it is refused.
  if ((product.changes ?? 0) >= MOST_CHANGES) throw refuse(400, '拆卡报告只允许修改三次，无法再次修改')
  const isShared = Number(request.is_more_operate) === 1
  const wins = isShared ? heldOf(world, product.product_id) : checkWins(world, product, request.award_product_info)
  // `checkWins` refuses an empty list already, so this catches a shared selection in which nobody
  // holds a key.
  if (!wins.length) throw refuse(400, '请先录入中奖卡密')
  publish(world, product, wins)
  // Runs for unshared results too, so keys still held for this break are let go. It follows
  // `publish` so that a failure there leaves the selection intact.
  releaseAll(world, product.product_id)
  return said('发布成功')
}
answer(inputOpenCardLotteryApi.cardKey, (call, request) => input(call, request, CARD_KEY))
answer(inputOpenCardLotteryApi.luckyBox, (call, request) => input(call, request, LUCKY_BOX))
