/*
 * Turns products into rows for viewers and for broadcasters. The live tab and the home strip make
 * one row of a product. The working lists and the play-back make rows of rounds, finals or whole
 * breaks, which `chosen` filters and sorts before `paged` gets them. Chicken boxes keep recordings
 * on their rounds and breaks on the product itself, so `isChicken` has to be asked first.
 */
import { GROUP_STATUS as GROUP, ROUND_STATUS } from '../../src/api/codes.ts'
import { getMerProductApi, liveBeginApi, liveEndApi } from '../../src/api/console.ts'
import { getLiveDataList, getLiveHomeLstData, type LiveItem, type LiveSchedule, playBack } from '../../src/api/live.ts'
import { STATUS } from '../breaks/records.ts'
import { orders } from '../breaks/state.ts'
import { lastRecorded } from '../chicken/pages.ts'
import type { ChickenBox, Group, Round } from '../chicken/records.ts'
import { isSoldOut } from '../chicken/state.ts'
import { moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { hasWords, paged } from '../core/lists.ts'
import { careCount, merchantOf, merchantsRunBy } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { isChicken, isToBeOpened, merchantFields, type Product, products, roundsToOpen } from './products.ts'
import { isLive } from './state.ts'

/** The live tab and the strip on the home tab, the recordings, and the broadcaster's working list. */

/** The latest one, with its run where there are rounds. */
function recordingOf(product: Product) {
  // A break has neither groups nor rounds, so both numbers are 0.
  if (!isChicken(product)) return product.recording && { ...product.recording, group: 0, round: 0 }
  const last = lastRecorded(product)
  return last && { ...last.round.recording!, group: last.group.number, round: last.round.number }
}

const isWaiting = (product: Product) =>
  isChicken(product)
    ? product.groups.some(({ rounds }) => rounds.some(isSoldOut))
    : product.status === STATUS.awaitingOpening

function liveItem(world: World, product: Product): LiveItem | undefined {
  const recording = recordingOf(product)
  // The first that fits wins: 1 on air, even with older recordings; 3 waiting to be opened; 2 only
  // recorded. With 0 the product drops out of the list.
  const status = isLive(world, product.product_id) ? 1 : isWaiting(product) ? 3 : recording ? 2 : 0
  if (!status) return undefined
  const { product_id, product_type, mer_id, name: store_name, image } = product
  const { mer_name: mer_show_name, mer_logo } = merchantFields(world, product)
  return {
    ...{ product_id, product_type, mer_id, store_name, image, mer_show_name, mer_logo, status },
    video_url: status === 2 ? recording!.url : '',
    group_number: recording?.group ?? 0,
    schedule_number: recording?.round ?? 0,
  }
}

const isBuyer = (world: World, { uid }: User, product_id: unknown) =>
  orders.all(world).some((order) => order.uid === uid && order.state === 'paid' && order.product_id === product_id)

answer(getLiveDataList, ({ world, user }, { type, keywords, ...paging }) => {
  // `type` picks one of four answers: 0 all, 1 live, 2 recorded, 3 bought by this user. Any other
  // picks undefined, which empties the list. Sorting by status puts lives first, then recordings,
  // then what still waits.
  const rows = products(world)
    .map((product) => liveItem(world, product))
    .filter((row) => row !== undefined)
    .filter(({ store_name, mer_show_name }) => hasWords(`${store_name} ${mer_show_name}`, keywords))
    .filter((row) => [true, row.status === 1, row.status === 2, isBuyer(world, user, row.product_id)][Number(type)])
    .sort((a, b) => a.status - b.status)
  return { list: paged(rows, paging) }
})

/** The strip on the home tab: who is live now, then the latest recording of each other shop. */
answer(getLiveHomeLstData, { guest: true }, ({ world }) => {
  // Filled after the sorting, so the first product of a shop is the one that stays: a shop with
  // one live and three recordings shows its live.
  const seen = new Set<number>()
  const list = products(world)
    .map((product) => {
      const living = isChicken(product) ? isLive(world, product.product_id) : Boolean(product.isLive)
      return { product, living, recording: recordingOf(product) }
    })
    .filter(({ living, recording }) => living || recording)
    .sort((a, b) => Number(b.living) - Number(a.living) || (b.recording?.time ?? 0) - (a.recording?.time ?? 0))
    .filter(({ product: { mer_id } }) => !seen.has(mer_id) && seen.add(mer_id))
    .map(({ product, living, recording }) => {
      const { product_id, product_type, mer_id } = product
      const merchant = merchantOf(world, product)
      return {
        ...{ product_id, product_type, mer_id, mer_logo: merchant.logo, mer_show_name: merchant.name },
        care_count: careCount(world, merchant),
        living: Number(living),
        video_url: living ? '' : recording!.url,
        schedule_number: recording?.round ?? 0,
        group_number: recording?.group ?? 0,
      }
    })
  return { list }
})

// Schedules: a round of a chicken box, a final draw, or a break as a whole

const recordingFields = (recording?: { url: string }) => ({
  display_status: recording ? 1 : 0,
  record_url: recording?.url ?? '',
})

const shown = ({ product_id, product_type, mer_id, image, name }: Product) => ({
  product_id,
  mer_id,
  product: { product_type, image, store_name: name },
})

const roundRow = (box: ChickenBox, group: Group, round: Round) => {
  // A recorded round gives the time of its recording as `sold_out_time` and is sorted by that; the
  // others give the time they sold out.
  const { recording } = round
  return {
    ...shown(box),
    is_chicken_group: 0,
    group_schedule_id: round.group_schedule_id,
    schedule_number: round.number,
    group_number: group.number,
    chickenFleetGroup: { group_number: group.number, fleet_group_id: group.fleet_group_id },
    schedule_status: round.status,
    sold_out_time: moment(recording?.time ?? round.soldOut),
    ...recordingFields(recording),
  }
}

const breakRow = (product: Exclude<Product, ChickenBox>) => {
  // Here the recording's time has a field of its own, `upload_time`, which `chosen` prefers to
  // `sold_out_time` once it is filled.
  const { recording } = product
  return {
    ...shown(product),
    is_chicken_group: 0,
    open_card_status: product.status,
    is_update_report: product.changes ?? 0,
    sold_out_time: moment(product.ends),
    upload_time: recording ? moment(recording.time) : '',
    ...recordingFields(recording),
  }
}

/**
 * `join_time` is that of the last ticket. Without tickets `Math.max` alone would give -Infinity,
 * so 0 is put in to leave `moment` a real time.
 */
const finalRow = (box: ChickenBox, group: Group) => ({
  ...shown(box),
  is_chicken_group: 1,
  group_number: group.number,
  fleet_group_id: group.fleet_group_id,
  group_status: group.status,
  join_time: moment(Math.max(0, ...group.tickets.map(({ joined }) => joined))),
})

/**
 * The broadcaster's lists all start from here, which keeps them to the shops he runs.
 */
const mine = (world: World, user: User) => {
  const shops = merchantsRunBy(world, user).map(({ mer_id }) => mer_id)
  return products(world).filter(({ mer_id }) => shops.includes(mer_id))
}

interface Filter {
  product_id?: unknown
  fleet_group_id?: unknown
  sortType?: unknown
}

/** "sold_out_time asc": a field and a direction. Breaks are created in the order of their numbers. */
function chosen(rows: LiveSchedule[], { product_id, fleet_group_id, sortType }: Filter) {
  // Without `sortType` the oldest come first; a direction other than "desc" counts as ascending.
  const [field, direction] = String(sortType ?? 'sold_out_time asc').split(' ')
  // Everything is compared as text, so product numbers are padded: without that, "10" would come
  // before "9".
  const value = (row: LiveSchedule) =>
    field === 'create_time'
      ? String(row.product_id).padStart(9, '0')
      : row.upload_time || row.sold_out_time || row.join_time || ''
  // A missing number, 0 or text that is no number means no filter. Only rows of rounds carry
  // `chickenFleetGroup`, so asking for a group leaves out breaks and finals.
  return rows
    .filter((row) => !Number(product_id) || row.product_id === Number(product_id))
    .filter((row) => !Number(fleet_group_id) || row.chickenFleetGroup?.fleet_group_id === Number(fleet_group_id))
    .sort((a, b) => (value(a) < value(b) ? -1 : 1) * (direction === 'desc' ? -1 : 1))
}

const rounds = (box: ChickenBox) =>
  box.groups.flatMap((group) => group.rounds.map((round) => roundRow(box, group, round)))

answer(liveBeginApi, ({ world, user }, query) => {
  const rows = mine(world, user).flatMap((product): LiveSchedule[] =>
    isChicken(product)
      ? roundsToOpen(product).map(({ group, round }) => roundRow(product, group, round))
      : isToBeOpened(product)
        ? [breakRow(product)]
        : [],
  )
  return { list: paged(chosen(rows, query), query, 20) }
})

answer(liveEndApi, ({ world, user }, query) => {
  const rows = mine(world, user).flatMap((product): LiveSchedule[] => {
    if (!isChicken(product))
      return product.status === STATUS.awaitingReport || product.status === STATUS.published ? [breakRow(product)] : []
    // Finals are listed by the status of their group, while rounds need a recording to be in this
    // list.
    const ended = product.groups.filter(({ status }) => status === GROUP.opened || status === GROUP.waiting)
    return [
      ...rounds(product).filter(({ display_status }) => display_status),
      ...ended.map((group) => finalRow(product, group)),
    ]
  })
  // Each kind of row has just one of these three statuses and leaves the others undefined, so no
  // more than one line can match.
  const isEntered = (row: LiveSchedule) =>
    row.schedule_status === ROUND_STATUS.drawn ||
    row.group_status === GROUP.opened ||
    row.open_card_status === STATUS.published
  // 1 asks for the entered ones, 2 for the rest; anything else finds no entry here and filters
  // nothing.
  const wanted = { 1: true, 2: false }[Number(query.entry_status)]
  return {
    list: paged(
      chosen(
        rows.filter((row) => wanted === undefined || isEntered(row) === wanted),
        query,
      ),
      query,
      20,
    ),
  }
})

// `can_live` follows `isWaiting`: one round for which `isSoldOut` holds is enough for a box, while
// a break must be awaiting its opening.
answer(getMerProductApi, ({ world, user }) =>
  mine(world, user).map((product) => ({
    product_id: product.product_id,
    store_name: product.name,
    product_type: product.product_type,
    mer_id: product.mer_id,
    can_live: isWaiting(product) ? 1 : 0,
  })),
)

answer(playBack, { guest: true }, ({ world }, { product_id, fleet_group_id, ...paging }) => {
  const product = products(world).find((one) => one.product_id === Number(product_id))
  // An unknown product gives an empty list, not an error. `chosen` isn't given the `product_id`,
  // as the rows all belong to one product already.
  const rows = !product ? [] : isChicken(product) ? rounds(product) : [breakRow(product)]
  const recorded = rows.filter((row) => row.display_status === 1)
  return { list: paged(chosen(recorded, { fleet_group_id, sortType: 'sold_out_time desc' }), paging, 20) }
})
