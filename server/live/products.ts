/*
 * Treats breaks and chicken boxes as one kind of product for the live: finding them, telling them
 * apart and deciding what may still be opened. A break is opened as a whole, a chicken box round
 * by round, which is why each has its own test.
 */
import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { type Break, STATUS } from '../breaks/records.ts'
import { breaks, findBreak } from '../breaks/state.ts'
import type { ChickenBox } from '../chicken/records.ts'
import { boxOf, chickenBoxes, isSoldOut } from '../chicken/state.ts'
import { refuse } from '../core/endpoints.ts'
import { merchantOf } from '../core/merchants.ts'
import type { World } from '../core/world.ts'

/** Whatever can be opened live: card-key breaks, lucky boxes and chicken boxes. */
export type Product = Break | ChickenBox

export const isChicken = (product: Product): product is ChickenBox => product.product_type === PRODUCT_TYPE.chickenBox

export const products = (world: World): Product[] => [...chickenBoxes(world), ...breaks(world)]

/**
 * Chicken boxes are asked first, so a box wins should a break answer to the same id.
 */
export const findProduct = (world: World, id: unknown): Product | undefined => boxOf(world, id) ?? findBreak(world, id)

/**
 * For ids out of a request: callers get a product or the request ends with a 400.
 */
export function productOf(world: World, id: unknown): Product {
  const product = findProduct(world, id)
  if (!product) throw refuse(400, '商品已下架')
  return product
}

export const merchantFields = (world: World, product: Product) => {
  const { name, logo } = merchantOf(world, product)
  return { mer_name: name, mer_logo: logo }
}

/** Also what a lost network has cut short: the rest of it. */
export const roundsToOpen = ({ groups }: ChickenBox) =>
  groups.flatMap((group) =>
    group.rounds
      .filter((round) => isSoldOut(round) && (!round.recording || round.recording.isCut))
      .map((round) => ({ group, round })),
  )
/**
 * A break that awaits its report counts again only if its recording was cut; one without a
 * recording does not.
 */
export const isToBeOpened = ({ status, recording }: Break) =>
  status === STATUS.awaitingOpening || (status === STATUS.awaitingReport && Boolean(recording?.isCut))
