/*
 * Serves two fixed texts to the checkout: a list of tips, open to guests, and the presale
 * agreement as one string of HTML paragraphs.
 */
import { getTips, presellAgreement } from '../../src/api/app.ts'
import { answer } from '../core/endpoints.ts'

/** What the checkout gives to read. */

answer(getTips, { guest: true }, () => [
  { tip_code: 'TJDDFXGZ', tip_msg: '盲盒内容随机，各等级概率如下：', agent_ids: '1001,1002' },
])

answer(presellAgreement, () => ({
  sys_product_presell_agree: [
    '<p>一、预售商品分两个阶段付款，定金支付后不予退还。</p>',
    '<p>二、请在尾款支付时间内付清尾款，逾期未付的订单将自动关闭。</p>',
    '<p>三、商家未能按约定时间发货的，双倍返还定金。</p>',
  ].join(''),
}))
