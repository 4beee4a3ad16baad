/*
 * Shows where a user's gold pieces came from and went, and trades them for gold goods. Balance and
 * movements live in the shared money ledger; this code adds an invented history for pieces that
 * the ledger can't account for. An exchange looks up the goods, checks the balance, spends the
 * pieces and puts the goods into the warehouse, in that order.
 */
import { exchangeGoldGoods, findPieceProfitList, goldsChangeList } from '../../src/api/points.ts'
import { moment } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { store } from '../core/holdings.ts'
import { picture } from '../core/lists.ts'
import { balance, earn, ledger, spend, sum } from '../core/money.ts'
import { PHONES, userOfPhone, users } from '../core/users.ts'
import { slice } from '../core/world.ts'
import { goods } from '../warehouse/seed.ts'

/**
 * Gold pieces: coins become pieces each night, and pieces buy gold that lies in the warehouse then.
 *
 *     POST /control/gold { phone?, num }   a night in which somebody's coins become so many pieces
 */
const GOODS = [
  { product_id: 3701, name: '足金转运珠 0.1g', price: '98.00', pieces: 12 },
  { product_id: 3702, name: '足金小金卡 0.2g', price: '186.00', pieces: 24 },
  { product_id: 3703, name: '足金球星印章吊坠 1g（含证书与礼盒）', price: '928.00', pieces: 118 },
]
const NIGHT = '金币自动兑换'
const DAY = 86_400_000
/**
 * Together 0.9; the remaining tenth, with whatever rounding down left over, makes a fifth part.
 */
const SHARES = [0.3, 0.25, 0.2, 0.15]

/** Where the pieces came from that people had when this world began. */
const earlier = slice('gold_history', (world) =>
  Object.values(users(world)).flatMap((user) => {
    const moved = ledger(world).filter(({ uid, currency }) => uid === user.uid && currency === 'pieces')
    // What the ledger has moved is taken off the balance, so that it isn't listed a second time as
    // history.
    const had = balance(user, 'pieces') - sum(moved.map(({ amount }) => amount))
    const parts = SHARES.map((share) => Math.floor(had * share))
    // 101 pieces become 30, 25, 20, 15 and 11, dated 1, 4, 7, 10 and 13 days back. Empty parts go
    // before the dates are given: 3 pieces make a single entry, a day old.
    return [...parts, had - sum(parts)]
      .filter((amount) => amount > 0)
      .map((amount, at) => ({ uid: user.uid, amount, title: NIGHT, time: world.now() - (at * 3 + 1) * DAY }))
  }),
)

answer(findPieceProfitList, ({ world, user }) => {
  const before = earlier(world).filter(({ uid }) => uid === user.uid)
  // `filter` returns a new array, so reversing it below leaves the ledger in its order.
  const moved = ledger(world).filter(({ uid, currency }) => uid === user.uid && currency === 'pieces')
  const rows = [...moved.reverse(), ...before].map(({ amount, title, time }) => ({
    piece_number: amount,
    remark: title,
    change_date: moment(time),
  }))
  // Gains and spendings are told apart by sign alone; an amount of 0 would appear in neither list.
  return {
    task_gold_piece: balance(user, 'pieces'),
    list: rows.filter(({ piece_number }) => piece_number > 0),
    goldPieceList: rows.filter(({ piece_number }) => piece_number < 0),
  }
})

answer(goldsChangeList, () =>
  GOODS.map(({ product_id, name, pieces }) => ({ product_id, exchange_name: name, piece_number: pieces })),
)

answer(exchangeGoldGoods, ({ world, user }, id) => {
  const wanted = GOODS.find(({ product_id }) => product_id === Number(id))
  if (!wanted) throw refuse(400, '该商品已下架')
  const { product_id, name, price, pieces } = wanted
  // A balance equal to the price is enough.
  if (balance(user, 'pieces') < pieces) throw refuse(400, '黄金碎片不足')
  spend(world, user, 'pieces', pieces, `兑换${name}`)
  store(
    world,
    user.uid,
    goods(world, product_id, name, price, { more: { image: picture('gold', name), recycling_type: -1 } }),
  )
  return said('兑换成功')
})

control('gold', ({ world }, { phone = PHONES.buyer, num }) => {
  const user = userOfPhone(world, phone)
  if (!user) throw new Error('No such user')
  // Booked under the title of the nightly exchange, so it looks like the seeded entries in the
  // list.
  earn(world, user, 'pieces', Number(num), NIGHT)
})
