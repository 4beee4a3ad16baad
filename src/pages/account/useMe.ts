/*
 * Gathers the user's figures, dots and menu for the tab and remembers what was shown for the next
 * start. Each showing starts all loads side by side for a logged-in user, but only the menu's for
 * a guest. The menu is filtered by the configuration switches and the user's record, which arrive
 * in no fixed order, so the cached menu of the same user stands in until all are there. A watcher
 * then writes the complete picture back to the cache.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { getMyAwardFleetCount, type UserInfo } from '@/api/account'
import { getconfig, getMenuList, type MenuEntry } from '@/api/app'
import { getUnclaimedList } from '@/api/coupons'
import { orderData } from '@/api/orders'
import { getStoreList } from '@/api/warehouse'
import { loadInSight } from '@/composables/loadInSight'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { onEvent } from '@/platform/events'
import { getStorage, setStorage } from '@/platform/storage'
import { hasUnread } from '@/services/messages'
import { refreshWindow } from '@/services/refreshWindow'
import { forAsker, refreshUser } from '@/services/session'
import { isLogin, uid, userInfo } from '@/store/app'
import { isGiven, isOn, parseJson } from '@/utils/values'

/**
 * Also the mark of a guest: the showing below compares `counts` with this object itself, not with
 * its zeros.
 */
const NO_COUNTS = {
  arewardCount: 0,
  fleetCount: 0,
  fuBoxCount: 0,
  openCardCount: 0,
  noPay: 0,
  noPostage: 0,
  noDeliver: 0,
}
/**
 * Keys of menu entries that need no condition. An entry found neither here nor in VISIBLE is
 * hidden.
 */
const ALWAYS =
  'empty flg user_message group_subsidy browsingHistory online_service my_card jifen live invite coupon share openCard fu_box coupon_issue mer_center ignore_mp_general general'.split(
    ' ',
  )

/**
 * A dot for things that came since the user last looked: it lights when the number exceeds the remembered one, and stays
 * until the page behind it turns `shown` off.
 */
function grown(shown: string, seen: string, count: number): boolean {
  // With 3 remembered, 5 lights the dot and is remembered; another 5 keeps it lit only because
  // `shown` is still true. Once the page has turned that off, 5 > 5 fails and the dot stays dark.
  // A count of 0 always puts it out.
  const lit = count > 0 && (getStorage<boolean>(shown) || count > (Number(getStorage(seen)) || 0))
  setStorage(shown, lit)
  setStorage(seen, count)
  return lit
}

/** What the tab showed last, so that it opens with the same person and the same menu. */
interface Shown {
  uid: number | null
  person: Partial<UserInfo>
  entries: MenuEntry[]
  hasBanners: boolean
}

/** Everything the "我的" tab shows of its user, loaded anew at each showing; a failed request leaves its part as it was. */
export function useMe() {
  /** Missing until they are known. */
  const counts = shallowRef<Partial<typeof NO_COUNTS>>(isLogin.value ? {} : NO_COUNTS)
  const dots = reactive({ messages: false, goods: false, gifts: false, coupons: false })
  const menu = ref<MenuEntry[]>()
  const menuFailed = ref(false)
  const switches = reactive<Record<string, unknown>>({})

  // All three keys are written on each call, even those the record lacks. `isComplete` relies on
  // this, since it asks only whether `hide_mer_status` is present.
  const takeSwitches = (record: Record<string, unknown>) => {
    for (const key of ['balance_func_status', 'mer_intention_open', 'hide_mer_status']) switches[key] = record[key]
  }
  onEvent('update', takeSwitches)
  getconfig()
    .then(({ data }) => takeSwitches(data as unknown as Record<string, unknown>))
    .catch(() => {})

  async function loadMenu() {
    menuFailed.value = false
    const data = (await getMenuList(false).catch(() => undefined))?.data
    // A failed request and a reply without a menu count alike as failure, and both leave the
    // earlier menu in place.
    menuFailed.value = !data?.menu
    if (!data?.menu) return
    menu.value = data.menu.map((entry) =>
      entry.url?.includes('customer_list/chat') ? { ...entry, url: '/pages/news_list/customQA' } : entry,
    )
  }

  // `counts` is a shallowRef, so a new object is needed to make the page update. The merge lets
  // separate requests each bring their part.
  const count = (data: object) => {
    counts.value = { ...counts.value, ...data }
  }
  const countBreaks = async () => count((await getMyAwardFleetCount()).data)
  // Each entry must return a promise, because the showing hangs its own catch on every one: a
  // failing load doesn't stop the others.
  const loads = [
    async () => {
      dots.messages = await hasUnread()
    },
    refreshUser,
    countBreaks,
    async () => {
      const { data } = await forAsker(getStoreList({}))
      // `num` may be missing, which counts as 0; Number keeps a text such as "2" from being joined
      // to the sum as a string.
      const total = data.reduce((sum, { num }) => sum + Number(num ?? 0), 0)
      dots.goods = grown('my_reddot_show', 'my_reddot_goodsNum', total)
    },
    async () => count((await orderData()).data),
    async () => {
      const { data } = await forAsker(getUnclaimedList())
      dots.coupons = grown('coupon_reddot_show', 'coupon_redDot_count', Math.max(0, Number(data.count) || 0))
    },
    loadMenu,
  ]

  let shownTo = uid.value
  loadInSight(() => {
    refreshWindow.reload()
    // The gift receipt sets this flag in storage rather than a request, which is why the guest's
    // reset below leaves `gifts` out.
    dots.gifts = Boolean(getStorage('giftReciverSuccess_redDot'))
    if (isLogin.value) {
      // After a login or a change of user the old figures are emptied first, so that nobody sees
      // those of another while the new ones load.
      if (counts.value === NO_COUNTS || shownTo !== uid.value) counts.value = {}
      shownTo = uid.value
      for (const load of loads) load().catch(() => {})
    } else {
      counts.value = NO_COUNTS
      Object.assign(dots, { messages: false, goods: false, coupons: false })
      void loadMenu()
    }
  })

  // Read once at setup; what the watcher saves later doesn't change `kept`. Its uid must match the
  // current one, or the tab would open with somebody else's name and menu.
  const kept = parseJson<Shown>(cache.get(KEYS.MY_TAB))
  const last = computed(() => (kept && isLogin.value && kept.uid === uid.value ? kept : undefined))
  /** The store keeps the record of whoever has logged out. */
  const user = computed<Partial<UserInfo>>(() => {
    if (!isLogin.value) return {}
    // A uid in the store means that the record has loaded; until then the cached person stands in.
    return userInfo.value.uid ? userInfo.value : (last.value?.person ?? {})
  })
  // These are functions, so the computed `entries` follows the switches and the user as they
  // change.
  const VISIBLE: Record<string, () => boolean> = {
    balance: () => isOn(switches.balance_func_status),
    promoter: () => isOn(user.value.extension_status) && [0, 1].includes(Number(user.value.is_promoter)),
    intention: () => isOn(switches.mer_intention_open) && Number(switches.hide_mer_status) === 0,
    verify_order: () => isGiven(user.value.service?.is_verify),
    admin_order: () => user.value.service?.customer === 1, // the text "1" doesn't count
    service: () => Boolean(user.value.service),
  }
  const hasBanners = ref(last.value?.hasBanners ?? true)
  /** Some entries depend on the user's record and on the configuration: until all is there, the last menu stands. */
  const isComplete = computed(() => Boolean(menu.value && userInfo.value.uid && 'hide_mer_status' in switches))
  const entries = computed(() =>
    last.value && !isComplete.value
      ? last.value.entries
      : (menu.value ?? []).filter(({ key }) => ALWAYS.includes(key) || VISIBLE[key]?.()),
  )
  watch([isComplete, user, entries, hasBanners], () => {
    // Saving waits for completeness, otherwise a half-filtered menu would replace the good one in
    // the cache. Only the four fields of the person that are picked below are kept, not the whole
    // record.
    if (!isComplete.value || !isLogin.value) return
    const { nickname, avatar, user_random_id, level_image } = user.value
    const person = { nickname, avatar, user_random_id, level_image }
    const shown: Shown = { uid: uid.value, person, entries: entries.value, hasBanners: hasBanners.value }
    cache.set(KEYS.MY_TAB, shown)
  })

  const hasDot = (entry: MenuEntry) =>
    (entry.name === '赠送记录' && dots.gifts) ||
    (entry.name === '优惠券' && dots.coupons) ||
    ((entry.name === '邀请有奖' || entry.url?.includes('customer_list/')) && isOn(entry.red))

  return { user, hasBanners, counts, countBreaks, dots, entries, hasDot, menuFailed, loadMenu }
}
