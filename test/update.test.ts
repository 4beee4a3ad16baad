/*
 * Checks what the app offers when the server names a release, and when it must leave the user
 * alone. `check` loads fresh modules over a faked host and a faked server, asks for an update, and
 * returns the offer together with the two flags that the rest of the app sees. Storage lives on
 * between two checks in one test, so the second behaves like the app after a reload.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'

/** Begins the app anew with these plug-ins and this answer of the server. */
async function check(installed: string, release: Record<string, unknown>, plugins = {}, platform = 'android') {
  vi.resetModules()
  vi.stubGlobal('lumivexHost', { platform, plugins: { runtime: {}, ...plugins } })
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, message: '', data: release })))
  const { requestUpdate, updateOffer } = await import('@/shell/update')
  const { isUpdating, setUpdating } = await import('@/services/deviceBridge')
  const { globalData } = await import('@/store/global')
  // Set beforehand, so that a result of false proves that the check itself has lifted it.
  setUpdating(true)
  await requestUpdate({ version: installed, name: 'Lumivex' })
  return { offer: updateOffer.value, isUpdating: isUpdating(), isChecked: globalData.is_check_version }
}

// On a busy machine the first import takes longer than a test may.
beforeAll(() => import('@/shell/update'), 60_000)
beforeEach(() => localStorage.clear())

const APK = 'https://dl.example/app.apk'
const HOT = 'https://dl.example/app.wgt'
/**
 * The smallest release that leads to an offer for 2.6; the cases lay their own fields over it.
 */
const offered = { version_app_code: '2.7', is_show_ver: 1, version_android_down_url: APK }

// Flags come as numbers or as texts and must act alike: 1 and '1' force, 0 and '0' don't. An
// agent's address goes before the general one, and a hot update takes its own address.
test.each([
  ['forced', { android_force_update: '1' }, { updateType: 'forcibly', can_close: false, downloadUrl: APK }],
  ['forced, by a number', { android_force_update: 1 }, { updateType: 'forcibly', can_close: false, byReload: false }],
  ['free, by a number', { android_force_update: 0 }, { updateType: 'solicit', can_close: true }],
  ['free', { android_force_update: '0', android_is_hot_update: '0' }, { updateType: 'solicit', can_close: true }],
  ['by an agent', { agent_apk_url: `${APK}?agent=7` }, { downloadUrl: `${APK}?agent=7` }],
  [
    'hot',
    { android_force_update: '0', android_is_hot_update: '1', versioin_down_asset_url: HOT },
    { updateType: 'hot', can_close: false, downloadUrl: HOT },
  ],
  [
    'silent',
    { android_is_hot_update: '1', android_hot_type: 'quiet', versioin_down_asset_url: HOT },
    { updateType: 'silent', can_close: false, downloadUrl: HOT },
  ],
])('an offer that is %s', async (_, fields, offer) => {
  const result = await check('2.6', { ...offered, ...fields })
  expect(result.offer).toMatchObject(offer)
  expect(result.isUpdating).toBe(true)
})

// Only an equal version counts as checked. An older app without an offer stays marked as updating,
// while an equal or newer one is released.
test.each([
  ['the same version', '2.7', offered, { isUpdating: false, isChecked: true }],
  ['a newer one here', '265.0000', offered, { isUpdating: false, isChecked: false }],
  ['an older one, without an offer', '2.6', { ...offered, is_show_ver: 0 }, { isUpdating: true, isChecked: false }],
  ['a release without an address', '2.6', { ...offered, version_android_down_url: '' }, {}],
])('%s shows nothing', async (_, installed, release, state) => {
  expect(await check(installed, release)).toMatchObject({ offer: undefined, ...state })
})

test.each([
  ['a hot update', { android_is_hot_update: 1, versioin_down_asset_url: HOT }, {}],
  ['a forced one in a browser', { android_force_update: 1 }, { runtime: undefined }],
])('%s that a reload did not bring locks nobody out', async (_, fields, plugins) => {
  const reload = vi.fn()
  const release = { ...offered, ...fields }
  const { offer } = await check('2.6', release, plugins)
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', async () => new Response('<script src="/assets/index.js"></script>'))
  // `check` has reset the modules before its own imports, so this is the same instance that made
  // the offer.
  const { reloadFor } = await import('@/shell/update')
  await reloadFor(offer!)
  expect(reload).toHaveBeenCalledOnce()
  // Puts `location` and `fetch` back; `check` then stubs the server's answer anew.
  vi.unstubAllGlobals()
  // Still 2.6 after the reload, so the offer of 2.7 is not made again and the app is released. A
  // release 2.8 is a new one and is offered.
  expect(await check('2.6', release, plugins)).toMatchObject({ offer: undefined, isUpdating: false })
  expect((await check('2.6', { ...release, version_app_code: '2.8' }, plugins)).offer).toBeDefined()
})

test('an iPhone compares by parts and shows its own alert', async () => {
  const aVerAlertView = vi.fn()
  const basic = { getIOSBundleShortVersionString: () => '2.9.1', aVerAlertView }
  // By parts 2.10 is newer than 2.9.1, since 10 is more than 9; read as decimals it would be
  // older.
  const release = { ios_version_code: '2.10', is_show_ver: 1, version_ios_down_url: APK, ios_force_update: '0' }
  const result = await check('1', release, { 'TrackingUniPlugin-BasicFunctionModule': basic }, 'ios')
  // The alert of the phone takes the place of the app's own offer, which stays empty. As the
  // update isn't forced, the alert can be cancelled.
  expect(result.offer).toBeUndefined()
  expect(aVerAlertView).toHaveBeenCalledWith(expect.objectContaining({ updateUrl: APK, hasCancel: true }))
})
