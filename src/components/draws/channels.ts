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
