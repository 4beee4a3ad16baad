/*
 * Gathers the operator's settings, the buyer's record and two texts in refs that start out empty,
 * so readers must cope with missing fields. The page calls the loaders: settings and buyer at each
 * showing, the agreement when a deposit is asked for. The text about odds is requested once,
 * during setup.
 */
import { computed, ref, shallowRef } from 'vue'
import { getUserInfo, type UserInfo } from '@/api/account'
import { type ConfigRecord, getconfig, getTips, presellAgreement } from '@/api/app'
import { getAgentId } from '@/services/deviceBridge'
import { isLogin } from '@/store/app'
import { isOn } from '@/utils/values'

/**
 * Points for one yuan when the settings give none or 0; it also keeps the rate, which others
 * divide by, from being zero.
 */
const USUAL_RATE = 500
const BOX_ODDS = 'TJDDFXGZ'

/** What the operator lays down for the checkout, and what the buyer has to pay with. What can't be read changes nothing. */
export function useRules() {
  const config = shallowRef<Partial<ConfigRecord>>({})
  const user = shallowRef<Partial<UserInfo>>({})
  const agreement = ref('')
  const odds = ref('')

  const loadConfig = async () => {
    config.value = (await getconfig().catch(() => undefined))?.data ?? config.value
  }
  const loadUser = async () => {
    if (isLogin.value) user.value = (await getUserInfo().catch(() => undefined))?.data ?? user.value
  }
  const loadAgreement = async () => {
    // The right side runs only while the text is empty: once loaded it isn't fetched again, and
    // after a failure the next call tries anew.
    agreement.value ||= (await presellAgreement().catch(() => undefined))?.data.sys_product_presell_agree ?? ''
  }
  void getTips()
    .then(({ data }) => {
      const tip = data.find(({ tip_code }) => tip_code === BOX_ODDS)
      const channel = getAgentId()
      // The tip names its channels in a comma-separated list; outside them, or without a channel,
      // the odds text stays empty.
      if (channel && tip?.agent_ids.split(',').includes(channel)) odds.value = tip.tip_msg
    })
    .catch(() => {})

  const powers = computed(() => config.value.div_power_list?.[0])
  return {
    config,
    user,
    agreement,
    /** Stands above the odds of a box. */
    odds,
    texts: computed(() => config.value.mall_system_tip),
    points: computed(() => ({
      isOn: isOn(powers.value?.point_buy_220324_switch),
      isPartial: isOn(powers.value?.point_buy_zuhe_switch),
      rate: Number(config.value.qudou_buy_rate) || USUAL_RATE,
    })),
    loadConfig,
    loadUser,
    loadAgreement,
  }
}
export type Rules = ReturnType<typeof useRules>
