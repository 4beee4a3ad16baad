import type { PayChannel } from '@/api/shared'

export const POINTS: PayChannel = { name: '积分支付', value: 'jifen', icon: 'public_icon_jifen' }

/** Those that draws can be paid with, of all that the server names. */
export const CHANNELS = [
  'alipayTrain',
  'YeeUnified',
  'YeeAliApp',
  'YeeWxApp',
  'YlshWxApp',
  'HlbWxApplet',
  'alipayWap',
  'jifen',
  'alipayApp',
  'balance',
  'HfbWxRoutine',
]
