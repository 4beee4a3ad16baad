/*
 * Converts submitted key rows into `Win` records and `Win` records back into the rows that the
 * console receives. `checkWins` matches each row to a key of the break and passes its images
 * through `checkPhotos`; the first failure refuses the whole submission, and nothing is stored
 * here.
 */
import type { KeyResult } from '../../src/api/console.ts'
import type { Break } from '../breaks/records.ts'
import type { Win } from '../breaks/result.ts'
import { enteredPhotos } from '../breaks/seed.ts'
import { cardKey } from '../breaks/views.ts'
import { refuse } from '../core/endpoints.ts'
import type { World } from '../core/world.ts'

/** Winning keys as editors send them, checked before anybody relies on them. */

const MOST_PHOTOS = 5

/** Only photos that have arrived on the file host, or that the key has already. */
export function checkPhotos(world: World, known: string[], image: unknown): string[] {
  // Anything but an array counts as no photos and passes; `checkWins` refuses an empty list
  // itself, while an editor's save accepts it.
  const photos = Array.isArray(image) ? image.map(String) : []
  const isThere = (photo: string) =>
    known.includes(photo) || world.files.has(/\/uploads\/([\w.-]+)$/.exec(photo)?.[1] ?? '')
  if (photos.length > MOST_PHOTOS) throw refuse(400, `每张卡最多${MOST_PHOTOS}张图片`)
  if (!photos.every(isThere)) throw refuse(400, '图片未上传成功，请重新上传')
  return photos
}

export function checkWins(world: World, product: Break, rows: unknown): Win[] {
  const list = Array.isArray(rows) ? (rows as Partial<KeyResult>[]) : []
  if (!list.length) throw refuse(400, '请先录入中奖卡密')
  const wins = list.map(({ secret_id, image, is_good_card }) => {
    const key = product.keys.find((one) => one.secret_id === Number(secret_id))
    if (!key) throw refuse(400, '卡密不属于该商品')
    const photos = checkPhotos(world, enteredPhotos(product.teams, key), image)
    if (!photos.length) throw refuse(400, '需补齐所有图片')
    return { secret_id: key.secret_id, photos, isGood: Number(is_good_card) === 1 }
  })
  // Compared after matching, so 5 and "5" count as the same key: two wins, one distinct id,
  // refused.
  if (new Set(wins.map(({ secret_id }) => secret_id)).size < wins.length) throw refuse(400, '卡密重复')
  return wins
}

export function keyResult(product: Break, { secret_id, photos, isGood }: Win): KeyResult {
  // The win must belong to this break, since a key that is not found would fail in `cardKey`.
  const key = product.keys.find((one) => one.secret_id === secret_id)!
  const { secret_name: store_name } = cardKey(product, key)
  return { secret_id, store_name, image: photos, is_good_card: isGood ? 1 : 0 }
}
