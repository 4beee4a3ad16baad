import { computed, shallowReactive } from 'vue'
import type { UserInfo } from '../api/account'
import { KEYS } from '../config/keys'
import { cache } from '../platform/cache'
import { globalData } from './global'

interface LikedVideo {
  video_id?: number | null
  is_relation?: boolean | 0 | 1
}

/** Whose login the storage holds. Older versions have kept the number as a text. */
export const keptUid = (): number | null => Number(cache.get(KEYS.UID)) || null

const state = shallowReactive({
  token: cache.get(KEYS.LOGIN_STATUS) ?? null,
  uid: keptUid(),
  userInfo: null as Partial<UserInfo> | null,
  guideStep: 1,
  videoObj: { video_id: null, is_relation: false } as LikedVideo,
})

export const token = computed(() => state.token)
export const isLogin = computed(() => Boolean(state.token))
export const uid = computed(() => state.uid)
export const userInfo = computed(() => state.userInfo ?? {})
export const guideStep = computed(() => state.guideStep)
export const videoObj = computed(() => state.videoObj)

/** False once somebody else has logged in in another window: then what the storage holds is his. */
export const ownsStorage = (): boolean => (keptUid() ?? state.uid) === state.uid

/** The only ways in which the state changes. */
export const commit = {
  /** `time` is the token's lifetime in seconds. */
  LOGIN(login: { token: string; time: number }) {
    state.token = login.token
    cache.set(KEYS.LOGIN_STATUS, login.token, login.time)
  },
  SETUID(id: number) {
    state.uid = id
    cache.set(KEYS.UID, id)
    globalData.uid = id
  },
  /** For a token that comes from the cache, whose lifetime goes on there. */
  UPDATE_LOGIN(cached: string) {
    state.token = cached
  },
  LOGOUT() {
    if (ownsStorage()) {
      cache.clear(KEYS.LOGIN_STATUS)
      cache.clear(KEYS.UID)
    }
    state.token = null
    state.uid = null
  },
  UPDATE_USERINFO(user: Partial<UserInfo>) {
    state.userInfo = user
  },
  ADD_GUIDESTEP(step?: number) {
    state.guideStep = step || state.guideStep + 1
  },
  CHANGE_VIDEOOBJ(video: LikedVideo) {
    state.videoObj = video
  },
}
