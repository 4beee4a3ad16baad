import { notMine } from './endpoints.ts'
import type { User } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * What somebody has chosen and not ordered yet. Each area has carts of its own kind, with the fields that it needs:
 *
 *     const carts = cartsOf<DrawCart>('draw')
 *     answer(postCartAddNoVerify, ({ world, user }, entry) => carts.put(world, user, { product_id, num }))
 *     answer(checkOrder, ({ world, user }, { cart_id }) => amounts(carts.own(world, user, cart_id)))
 *
 * Another area's cart is left to that area.
 */
export interface Cart {
  cart_id: number
  uid: number
  kind: string
  product_id: number
  /** "no" for plain goods. */
  product_key: string
}

const carts = slice('carts', (): Record<number, Cart> => ({}))

export const cartsOf = <C extends Cart>(kind: string) => ({
  all: (world: World) => Object.values(carts(world)).filter((cart) => cart.kind === kind) as C[],

  put(world: World, { uid }: User, fields: Omit<C, keyof Cart> & { product_id: number; product_key?: string }): C {
    const cart = { cart_id: world.id('cart'), uid, kind, product_key: 'no', ...fields } as unknown as C
    carts(world)[cart.cart_id] = cart
    return cart
  },

  /** Requests name one cart or a list; this takes the first of it. */
  own(world: World, { uid }: User, ids: unknown): C {
    const cart = carts(world)[Number(Array.isArray(ids) ? ids[0] : ids)]
    if (cart?.uid !== uid || cart.kind !== kind) throw notMine('购物信息已失效，请重新选择')
    return cart as C
  },
})
