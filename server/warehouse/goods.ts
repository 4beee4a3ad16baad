/*
 * Shows a user's own warehouse and the pages of goods that lie in it. getStoreList filters the
 * user's entries, while known gathers the entries of one product whoever owns them, for the two
 * endpoints that guests may call as well. skuOf gives goods without variants a single one, so the
 * pages and the pickup code can treat all goods alike.
 */
import { getProductDetail } from '../../src/api/mall.ts'
import { getProductSku, getStoreList, type WarehouseProduct, type WarehouseQuery } from '../../src/api/warehouse.ts'
import { answer, notMine } from '../core/endpoints.ts'
import { type Entry, entriesOf, entriesWith } from '../core/holdings.ts'
import { isOfficial } from '../core/merchants.ts'
import { sum } from '../core/money.ts'
import type { World } from '../core/world.ts'
import { SET } from './seed.ts'

/** What somebody owns, and what there is to know of it. */

const IN_STORE: Record<number, (entry: Entry) => boolean> = {
  1: ({ product }) => isOfficial(product),
  2: ({ product }) => !isOfficial(product),
  3: () => false, // draws that wait to be drawn are kept by those who sell them
}
/**
 * Anything but 1 or 2 finds no filter here, and the list then shows base cards and others
 * together.
 */
const OF_BASE: Record<number, (entry: Entry) => boolean> = {
  1: ({ is_base }) => Number(is_base) === 1,
  2: ({ is_base }) => Number(is_base) === 0,
}

answer(getStoreList, ({ world, user }, query) => {
  const { storeType, keyword, is_all_base } = (query ?? {}) as WarehouseQuery
  const word = String(keyword ?? '')
    .trim()
    .toLowerCase()
  const all = () => true
  // An unknown or missing filter lets everything pass, and an empty word is part of every name.
  // The bookkeeping fields uid, state, order and time are taken out before an entry is sent.
  return entriesOf(world, user.uid)
    .filter(IN_STORE[Number(storeType)] ?? all)
    .filter(OF_BASE[Number(is_all_base)] ?? all)
    .filter(({ product }) => product.store_name.toLowerCase().includes(word))
    .sort((a, b) => b.time - a.time)
    .map(({ uid: _, state, order, time, product, ...item }) => ({
      ...item,
      product: { ...product, not_sell: isOfficial(product) && product.recycling_type !== -1 ? 0 : 1 },
    }))
})

const GUEST = { guest: true } as const

function known(world: World, id: unknown): { product: WarehouseProduct; stock: number } {
  const all = entriesWith(world, Number(id))
  if (!all.length) throw notMine('商品已下架')
  // The first entry speaks for the product, and the stock adds up all of them: entries of 2 and 3
  // pieces give 5.
  return { product: all[0]!.product, stock: sum(all.map(({ num }) => num)) }
}

/** What has no variants has one without a name. */
export function skuOf({ product_id, sku, unique = `w${product_id}` }: WarehouseProduct, stock: number) {
  // With a named key the sku is returned as it is, and the stock passed in is not used. Otherwise
  // one variant stands under the empty key, and what the product itself records there wins over
  // the defaults; for product 12 the default unique is "w12".
  return Object.keys(sku).some(Boolean) ? sku : { '': { unique, stock, ...sku[''] } }
}

answer(getProductSku, GUEST, ({ world }, id) => {
  const { product, stock } = known(world, id)
  const { store_name, price = product.sell_price, attr } = product
  return { store_name, price, attr, sku: skuOf(product, stock) }
})

// Answers the mall's page for goods in a warehouse. Each variant starts with the product's price
// and image and replaces them where it has its own.
answer(getProductDetail, GUEST, ({ world }, id) => {
  const { product, stock } = known(world, id)
  const { store_name, image, price = product.sell_price } = product
  const about = `${store_name}，已由 ${product.mer_show_name} 质检入库。可随时申请提货，签收前由仓库恒温保管。`
  return {
    ...product,
    price,
    stock,
    slider_image: [image],
    content: { content: `<p>${about}</p><p><img src="${image}" alt=""></p>` },
    merchant: {
      is_trader: isOfficial(product) ? 1 : 0,
      mer_logo: product.mer_logo,
      mer_show_name: product.mer_show_name,
      contact_code: product.contact_code,
    },
    sku: Object.fromEntries(
      Object.entries(skuOf(product, stock)).map(([key, variant]) => [key, { price, image, ...variant }]),
    ),
    is_group: product.product_id === SET ? 1 : 0,
    erp_product_id: product.product_id,
  }
})
