/*
 * Prepares a pickup from the warehouse and hands it to the shared checkout. On setup it looks for
 * an order already open for the same goods, then loads addresses, channels and balance side by
 * side. Each change of address leads to `check`, which fetches the postage that `pay` waits for.
 * `pay` tests address, price, channel and balance in turn before the checkout creates the order,
 * and paid or not, the result page follows.
 */
import { computed, ref, shallowRef } from 'vue'
import { getAddressList, getUserInfo } from '@/api/account'
import { checkOrder, getPayChannel, type OrderCheck } from '@/api/checkout'
import type { Amount } from '@/api/endpoint'
import type { Address, PayChannel } from '@/api/shared'
import { pickupGoods } from '@/api/warehouse'
import { usualChannel } from '@/components/checkout/channels'
import { tabAfter } from '@/components/checkout/mallOrder'
import { openOrders } from '@/components/checkout/openOrders'
import type { Open } from '@/components/checkout/settings'
import { useCheckout } from '@/components/checkout/useCheckout'
import { toast, whileLoading } from '@/platform/dialogs'
import { onAnswer, openPage, usePage } from '@/platform/pages'
import { chosenAddress } from '@/services/addresses'
import { tellFailure } from '@/services/notices'
import { requireLogin } from '@/services/session'
import { newestOnly } from '@/utils/newest'
import { isOn } from '@/utils/values'
import { leaveToWarehouse } from '../leaving'
import { POSTAGE_STATUS } from './postageStatus'

const BALANCE = 'balance'
const IN_WAREHOUSE = 'storeItem'

/** Out of the warehouse and home: where to, what the postage is, and how it is paid. */
export function usePickupOrder() {
  const { pageType, cartIds = '' } = usePage().query
  const isOfficial = isOn(pageType)
  const cart_id = cartIds.split(',')

  // The ids enter the name as they stand in the link, so the same goods in another order make
  // another name.
  const purchase = `pickup ${cartIds}`
  /** What the result page shows besides the server's word, and where the goods of an order go, whatever comes after. */
  interface Note {
    facts: { orderPrice: Amount; truePayType: string; orderPayType: string }
    address?: Address
  }
  // Read once on setup: an order that is created during this visit doesn't change it. The cast
  // relies on `note` below writing the same shape.
  const ordered = openOrders.find(purchase)?.note as Note | undefined

  const address = shallowRef(ordered?.address)
  const order = shallowRef<OrderCheck>()
  const hasFailed = ref(false)
  const channels = shallowRef<PayChannel[]>([])
  const channel = shallowRef<PayChannel>()
  const balance = ref<Amount>()
  /** Undefined until the server has named it for just this address. */
  const postage = ref(ordered?.facts.orderPrice)
  const costs = computed(() => Number(postage.value) > 0)

  const begin = newestOnly()
  async function check() {
    const isNewest = begin()
    hasFailed.value = false
    // The old price goes before the new one is asked for, or `pay` could send it with another
    // address. The price of an existing order stands.
    if (!ordered) postage.value = undefined
    const { address_id } = address.value ?? {}
    const asked = { cart_id, pay_type: IN_WAREHOUSE, ...(address_id && { address_id }) } as const
    try {
      const { data } = await whileLoading(() => checkOrder(asked))
      // Of two quick changes of address only the later one may set the price, whichever reply
      // comes first.
      if (!isNewest()) return
      order.value = data
      if (!ordered) postage.value = data.postage_price
    } catch (error) {
      tellFailure(error)
      // Only the newest check may mark the page as failed, since `pay` reads that mark as a reason
      // to ask again.
      hasFailed.value = isNewest()
    }
  }
  async function loadAddress() {
    const reply = await getAddressList().catch(tellFailure)
    // `??=` keeps the address of an open order, or one chosen while the list was on its way.
    address.value ??= reply?.data.list?.[0]
    await check()
  }
  async function loadChannels() {
    const reply = await getPayChannel().catch(tellFailure)
    // The warehouse type belongs to the pickup order itself and is not a way to pay its postage.
    channels.value = reply?.data.filter(({ value }) => value !== IN_WAREHOUSE) ?? []
    channel.value = usualChannel(channels.value)
  }
  if (requireLogin()) {
    void loadAddress()
    void loadChannels()
    getUserInfo().then(
      ({ data }) => {
        balance.value = data.now_money
      },
      () => {}, // the server knows it
    )
  }
  onAnswer(chosenAddress, (chosen) => {
    address.value = chosen
    void check()
  })

  // With a postage of 0 the pay type is empty, though the name of the selected channel is still
  // passed on.
  const facts = () => ({
    orderPrice: postage.value ?? 0,
    truePayType: costs.value ? (channel.value?.value ?? '') : '',
    orderPayType: channel.value?.name ?? '',
  })
  // The facts noted with the order win over the page's present ones, which may have changed since.
  const showResult = ({ order_id, note }: { order_id: unknown; note?: Note }, open: Open) =>
    open('pages/users/warehouse/order_pay_result', {
      goodsType: 1,
      status: 0,
      orderid: String(order_id),
      ...(note?.facts ?? facts()),
    })
  const checkout = useCheckout({
    purchase,
    records: 'pages/users/order_list/index',
    recordsQuery: tabAfter,
    asks: POSTAGE_STATUS,
    note: (): Note => ({ facts: facts(), address: address.value }),
    // `pay` has made sure of address and postage before this runs, hence the assertions.
    create: (true_pay_type) =>
      pickupGoods(
        {
          address_id: address.value!.address_id,
          cart_id,
          true_pay_type,
          pay_type: IN_WAREHOUSE,
          mark: [],
          real_name_price: postage.value!,
        },
        isOfficial ? 1 : 2,
      ),
    paid: showResult,
    unpaid: showResult,
    closed: () => leaveToWarehouse(order.value?.order[0]?.mer_id),
    refused() {
      void check() // the postage may have changed meanwhile
      return false
    },
  })

  function pay() {
    if (!(Number(address.value?.address_id) > 0)) return void toast('请选择地址')
    // Compared with undefined because 0 is a valid price. After a failed check the tap asks again;
    // otherwise the answer is still on its way.
    if (postage.value === undefined) return hasFailed.value ? void check() : void toast('价格确认中，请稍候')
    if (costs.value && channels.value.length && !channel.value) return void toast('请选择支付方式')
    const { truePayType } = facts()
    // A balance of 5 against a postage of 8 stops here. An unknown balance passes, and the server
    // decides.
    const isShort =
      truePayType === BALANCE && balance.value !== undefined && Number(balance.value) < Number(postage.value)
    if (isShort) return void toast('点券不足！')
    void checkout.pay(truePayType)
  }

  return {
    isOfficial,
    address,
    order,
    hasFailed,
    check,
    postage,
    channels,
    channel,
    checkout,
    pay,
    chooseAddress() {
      // While the checkout holds on to the address, the list doesn't open, so no other one can be
      // chosen there.
      if (checkout.keepsAddress()) return
      void openPage('pages/users/user_address_list/index', { addressid: address.value?.address_id })
    },
  }
}
