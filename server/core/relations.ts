import { RELATION } from '../../src/api/codes.ts'
import {
  addCollectOrLike,
  collectAdd,
  collectDel,
  deleteCollectOrLike,
  getCollectUserList,
  getUserRelations,
  type RelationRequest,
} from '../../src/api/favourites.ts'
import { answer, notMine, refuse } from './endpoints.ts'
import { paged } from './lists.ts'
import { slice, type World } from './world.ts'

/**
 * Who follows a merchant, has marked goods or likes a video: one set for all of them, and the flags in every record come
 * from it. An area says what there is to relate to, and asks:
 *
 *     export const likes = relation(RELATION.video, (world, id) => id in videos(world))
 *     likes.has(world, user?.uid, id)   likes.count(world, id)   likes.of(world, uid)
 */
type Knows = (world: World, id: string) => boolean
const kinds = new Map<string, Knows>()

type Known = Pick<RelationRequest, 'type' | 'relation_type'>
const kindOf = ({ type, relation_type }: Known) => `${type}/${relation_type}`

interface Relation {
  kind: string
  id: string
  uid: number
}
/** In the order in which they came about. */
const relations = slice('relations', (): Relation[] => [])

/** A kind without a number has calls of its own, which use `set`. */
export function relation(known: Known | 'listing', knows: Knows) {
  const kind = known === 'listing' ? known : kindOf(known)
  kinds.set(kind, knows)
  const all = (world: World) => relations(world).filter((one) => one.kind === kind)
  return {
    /** False for guests. */
    has: (world: World, uid: number | undefined, id: unknown) =>
      all(world).some((one) => one.uid === uid && one.id === String(id)),
    count: (world: World, id: unknown) => all(world).filter((one) => one.id === String(id)).length,
    /** What a user relates to, the latest last; nothing for guests. */
    of: (world: World, uid?: number) =>
      all(world)
        .filter((one) => one.uid === uid)
        .map(({ id }) => id),
    set: (world: World, uid: number, id: unknown, isOn: boolean) => put(world, { kind, id: String(id), uid }, isOn),
  }
}

function put(world: World, { kind, id, uid }: Relation, isOn: boolean): void {
  const list = relations(world)
  const known = list.findIndex((one) => one.kind === kind && one.id === id && one.uid === uid)
  if (isOn && known < 0) list.push({ kind, id, uid })
  if (!isOn && known >= 0) list.splice(known, 1)
}

type Request = { type?: unknown; type_id?: unknown; relation_type?: unknown }

// biome-ignore lint/suspicious/noExplicitAny: each kind has a record of its own, see `RelationRow`
type Row = (world: World, id: string, uid: number) => any
const records = new Map<string, Row>()

/**
 * How the user's own lists show a thing that he relates to:
 *
 *     showRelations(RELATION.goods, (world, id) => ({ product: goodsRecord(world, id) }))
 */
export const showRelations = (known: Known, record: Row) => void records.set(kindOf(known), record)

/** The latest first. */
function shown(world: World, uid: number, kind: string) {
  const record = records.get(kind)
  const own = relations(world).filter((one) => one.uid === uid && one.kind === kind)
  return record ? own.reverse().map(({ id }) => ({ type_id: Number(id), ...record(world, id, uid) })) : []
}

answer(getUserRelations, ({ world, user }, { type, relation_type, ...query }) => {
  if (!records.has(kindOf({ type, relation_type }))) throw notMine('暂无收藏')
  const rows = shown(world, user.uid, kindOf({ type, relation_type }))
  return { list: paged(rows, query, 20), count: rows.length }
})
answer(getCollectUserList, ({ world, user }, query) => ({
  list: paged(shown(world, user.uid, kindOf(RELATION.goods)), query, 8),
}))

/** Favourites have calls of their own. Requests about goods name no `relation_type` and mean 0. */
for (const [endpoint, isFavourite, isOn] of [
  [addCollectOrLike, false, true],
  [deleteCollectOrLike, false, false],
  [collectAdd, true, true],
  [collectDel, true, false],
] as const) {
  answer(endpoint, ({ world, user }, { type, type_id, relation_type = 0 }: Request) => {
    const kind = `${Number(type)}/${Number(relation_type)}`
    const id = String(type_id)
    const isOurs = (Number(relation_type) === 0) === isFavourite
    if (!isOurs || !kinds.get(kind)?.(world, id)) throw refuse(400, '暂不支持收藏该内容')
    put(world, { kind, id, uid: user.uid }, isOn)
  })
}
