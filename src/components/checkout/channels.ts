import type { PayChannel } from '@/api/shared'

export const POINTS: PayChannel = { name: '积分支付', value: 'jifen', icon: 'public_icon_jifen' }

/** The server may name them among its own channels, too. */
export const isPoints = (channel?: PayChannel) => channel?.value === POINTS.value

/** What is chosen until the buyer taps another one: points are never taken by themselves. */
export const usualChannel = (channels: PayChannel[]) => channels.find((channel) => !isPoints(channel))
