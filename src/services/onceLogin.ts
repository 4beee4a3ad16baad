import { PRODUCT_NAME } from '@/config/app'
import { modal } from '@/platform/dialogs'
import { callPlugin, ownPlugin } from '@/platform/native'

/** The app's own plug-in for a login with the phone's number, behind a button of the login page. It also plays sounds. */
const own = ownPlugin('AliOnceLoginModule')
export const isOnceLogin = (): boolean => Boolean(own && 'isOnceLogin' in own)

export function onceLogin(done: (token: string) => void): void {
  callPlugin(own, 'onceLogin', {}, (answer?: { token?: string }) => {
    if (answer?.token) return done(answer.token)
    const content = `您已为“${PRODUCT_NAME}”关闭蜂窝数据，您可以在“设置”中为此App打开蜂窝数据。`
    void modal({ title: '提示', content, showCancel: false })
  })
}

export function playAudio(url?: string): boolean {
  const method = url ? 'playAudio' : 'stopAudio'
  const can = Boolean(own && method in own)
  if (can) callPlugin(own, method, url ? { url } : {})
  return can
}
