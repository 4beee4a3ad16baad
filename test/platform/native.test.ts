/*
 * Checks how the app tells its platform, reaches plug-ins and hands out a launch link. Each
 * start() sets the address and loads the modules afresh, so a test can play several starts in a
 * row, with what was stored carrying over until the test ends.
 */
import { afterEach, expect, test, vi } from 'vitest'

/** The app as it starts at an address. */
async function start(address: string) {
  // Without the reset a second import would return the modules already loaded for the previous
  // address.
  vi.resetModules()
  history.replaceState(null, '', address)
  return { ...(await import('@/platform/native')), ...(await import('@/platform/device')) }
}
afterEach(() => localStorage.clear())

test('a browser is an Android phone without plug-ins, until the start address says otherwise', async () => {
  const browser = await start('/')
  expect(browser.platform()).toBe('android')
  expect(browser.callPlugin(browser.plugin('BasicFunctionModule'), 'getAgentId')).toBeUndefined()
  expect((await start('/?platform=ios')).platform()).toBe('ios')
  // This address names no platform, so ios is remembered from the start before. The empty value on
  // the next line ends that.
  expect((await start('/pages/user/index')).platform()).toBe('ios')
  expect((await start('/?platform=')).platform()).toBe('android')
})

test('a method is called on its own plug-in, and only if it is there', async () => {
  const { callPlugin, ownPlugin, plugin } = await start('/')
  const module = { agent: 'a7', getAgentId: () => module.agent, hasPush: 1 }
  vi.stubGlobal('lumivexHost', { plugins: { BasicFunctionModule: module } })
  expect(callPlugin(plugin('BasicFunctionModule'), 'getAgentId')).toBe('a7')
  // hasPush is a number, not a function, so the call yields undefined instead of throwing.
  expect(callPlugin(plugin('BasicFunctionModule'), 'hasPush')).toBeUndefined()
  expect(ownPlugin('BasicFunctionModule')).toBe(module)
  // On ios the plug-in is found under a prefixed name, and the host is looked up anew without
  // another start.
  vi.stubGlobal('lumivexHost', { platform: 'ios', plugins: { 'TrackingUniPlugin-BasicFunctionModule': module } })
  expect(ownPlugin('BasicFunctionModule')).toBe(module)
})

test('a launch link is handed out once and leaves the address', async () => {
  const link = 'app://a.b/open/pages/goods_details/index?id=5&origin=x'
  // The link has a query of its own, and unless encoded its &origin=x would become a parameter of
  // the app's address.
  const app = await start(`/pages/user/index?giftid=3&launch=${encodeURIComponent(link)}`)
  expect(app.launchArguments()).toBe(link)
  expect(location.search).toBe('?giftid=3')
  app.clearLaunchArguments()
  expect(app.launchArguments()).toBe('')
})
