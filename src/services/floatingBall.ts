import { reactive, readonly } from 'vue'
import { getconfig } from '@/api/app'
import type { Id } from '@/api/endpoint'
import { HTTP_REQUEST_URL, PARTNER_URL } from '@/config/app'
import { queryText } from '@/platform/address'
import { toast } from '@/platform/dialogs'
import { uid } from '@/store/app'
import { isGiven, isOn } from '@/utils/values'
import { ERP_ACTION, erpTrigger } from './analytics'
import { webAddress } from './links'

/**
 * A partner's live talk: a ball at the edge of the screen, above every page, opens his web page. No screen switches it on
 * yet. Purchases that begin there carry the origin "pelino": their pages come back with `openTalk`, and tell the page what
 * was bought with `tellTalk`.
 */
const state = reactive({
  isOn: false,
  /** The web page covers the screen; closed it is gone, hidden it goes on. */
  page: 'closed' as 'closed' | 'hidden' | 'open',
  address: '',
  /** One of the partner's rooms is live. */
  isPlaying: false,
})
export const talk = readonly(state)
export const setPlaying = (isPlaying: boolean) => {
  state.isPlaying = isPlaying
}

let login = { uid: '', token: '' }
export const talkLogin = () => login

/** Undefined until the configuration has been read. */
let isAllowed: boolean | undefined
let appid: Id = ''
let url = ''

export async function showBall(user: { uid: Id; token: string; url: string }): Promise<void> {
  if (isAllowed === undefined) {
    const record = (await getconfig().catch(() => undefined))?.data
    if (!record) return
    isAllowed = isOn(record.div_power_list?.[0]?.talk_live_switch)
    appid = record.talk_appid
  }
  if (!isAllowed || !isGiven(user.uid)) return
  login = { uid: String(user.uid), token: user.token }
  const site = webAddress(user.url)
  if (!site) return
  if (site?.origin !== webAddress(PARTNER_URL)?.origin) return
  url = user.url
  state.isOn = true
}

/** After a logout nothing of the user stays here. */
export function hideBall(): void {
  Object.assign(state, { isOn: false, page: 'closed', isPlaying: false })
  login = { uid: '', token: '' }
}

export function openTalk(): void {
  if (!state.isOn) return
  if (!state.isPlaying) return void toast('直播时间：下午14点-凌晨02点')
  if (state.page === 'closed') {
    const more = { timestamp: Date.now(), appid, request_url: HTTP_REQUEST_URL }
    state.address = `${url}&${queryText(more)}` // it has a query already
  }
  state.page = 'open'
  const visit = { user: uid.value, action: 'enter_room', is_mh: 0, product_id: '0', erp_id: 0, origin: 'pk_room' }
  erpTrigger(ERP_ACTION.PRODUCT_ACTION, visit)
}

export const leaveTalk = (how: 'hidden' | 'closed'): void => {
  if (state.page !== 'closed') state.page = how
}

export const talkRooms = () => ({ url: `${PARTNER_URL}/web/room_list`, data: { appid } })

let listener = (_action: string, _data?: unknown): void => {}
export const onTell = (tell: typeof listener) => {
  listener = tell
}
/** Calls the partner's page back, while there is one. */
export const tellTalk = (action: string, data?: unknown): void => listener(action, data)
