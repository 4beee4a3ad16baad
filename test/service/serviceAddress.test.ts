/*
 * Pins down the texts that the chat page passes on: the address with its query, and the cards for
 * goods and for an order.
 */
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/api/orders'
import { goodsCard, orderCard, serviceAddress } from '@/pages/service/chat/serviceAddress'

test('the outside service is told who comes, in the order that it knows', () => {
  const userInfo = JSON.stringify({ uid: 7, nickname: '小#满', avatar: '/a?b=1&c=2' })
  const address = serviceAddress('https://kf.example/', false, { userInfo, mer_id: '65' })
  // The whole string is compared, so the order of the parameters counts too. Inside userInfo `#`
  // and `&` become %23 and %26, while quotes, `?` and `=` stay raw.
  expect(address).toBe(
    'https://kf.example/?v=2.812&platForm=1&userInfo={"uid":"VDT_7","nickname":"小%23满","avatar":"/a?b=1%26c=2"}&mer_id=65&cardConfig=',
  )
})

test('cards hide what is hidden, and keep marks out of titles', () => {
  expect(goodsCard({ store_name: 'A&B?', image: 'x', price: 9, ot_price: 12, is_hide_price: 1 })).toEqual({
    title: 'A□B□',
    picture: 'x',
    note: '',
  })
  const cart_info = {
    product: { store_name: '卡砖', image: 'y' },
    productAttr: { price: '18.00', ot_price: '20.00', detail: { 颜色: '黑', 尺寸: '35PT' } },
  }
  const order = { order_sn: 'LX1', pay_time: '2026-01-02 10:00:00', total_num: 2, orderProduct: [{ cart_info }] }
  expect(orderCard(order as unknown as OrderRecord)).toEqual({
    title: '卡砖',
    picture: 'y',
    desc: '订单号：LX1\n2026-01-02 10:00:00 2件\n  颜色:黑  尺寸:35PT',
    note: '18.00 \n 20.00',
  })
  // An order without products gives no card instead of an error.
  expect(orderCard({ orderProduct: [] } as unknown as OrderRecord)).toBeUndefined()
})
