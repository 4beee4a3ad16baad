/*
 * Answers guests and signed-in users about the shops they follow, the breaks on sale there, and
 * the text that leads to a break. The last two endpoints are a pair: generateBoardWord writes the
 * product number between two # signs, and analyzesPassphrase reads it back from there, so both
 * must keep the same form.
 */
import { analyzesPassphrase, generateBoardWord } from '../../src/api/breaks.ts'
import { interestMerLst, interestMerProductLst } from '../../src/api/shops.ts'
import { openings } from '../core/catalogue.ts'
import { configuration } from '../core/config.ts'
import { answer, notMine, said } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { followers, merchants } from '../core/merchants.ts'
import { listBreaks } from './home.ts'
import { type Break, STATUS } from './records.ts'
import { breakOf, findBreak } from './state.ts'
import { productCard } from './views.ts'

/** The merchants that somebody follows, and the texts that lead to a break. */

const GUEST = { guest: true } as const

answer(interestMerLst, GUEST, ({ world, user }, query) => {
  const mine = followers.of(world, user?.uid).map((id) => merchants(world)[Number(id)]!)
  const counts = openings(world)
  const list = paged(mine, query).map((shop) => ({
    mer_id: shop.mer_id,
    mer_logo: shop.logo,
    mer_show_name: shop.name,
    opening_count: counts[shop.mer_id] ?? 0,
    complete_count: shop.completed,
  }))
  // Counts all followed shops, not just those on this page.
  return { list, count: mine.length }
})

answer(interestMerProductLst, GUEST, ({ world, user }, sort) => {
  // The ids are compared as text, hence String(mer_id): a Set tells "5" from 5.
  const mine = new Set(followers.of(world, user?.uid))
  const isMine = ({ mer_id, status }: Break) => mine.has(String(mer_id)) && status === STATUS.onSale
  return listBreaks(world, isMine, sort, user?.uid)
})

/** A text that leads whoever copies it to a break. The app knows it by the marker of the configuration record. */
answer(generateBoardWord, GUEST, ({ world }, id) => {
  const { product_id, name } = breakOf(world, id)
  return said(`「${name}」#${product_id}# ${configuration(world).mall_system_tip.JTFXKLM}`)
})

answer(analyzesPassphrase, GUEST, ({ world, user }, { wordValue }) => {
  // 「…」#1001# gives 1001. Text without such a number gives undefined, which finds no break and
  // ends in the same refusal as an unknown number.
  const product = findBreak(world, /#(\d+)#/.exec(String(wordValue))?.[1])
  if (!product) throw notMine('口令已失效')
  return productCard(world, product, user?.uid)
})
