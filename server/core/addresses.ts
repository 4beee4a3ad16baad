/*
 * Keeps the delivery addresses of users and answers the requests to list, read, edit, delete and
 * choose a default. Records of all users lie in one slice keyed by `address_id`, so each request
 * that names an id goes through `own`, which compares the owner. `addressOf` offers the same
 * lookup to code that places orders, and `makeDefault` keeps the default mark on one address per
 * user.
 */
import { delAddress, editAddress, getAddressDetail, getAddressList, setAddressDefault } from '../../src/api/account.ts'
import { answer, refuse } from './endpoints.ts'
import { paged } from './lists.ts'
import { PHONES, type User, userOfPhone } from './users.ts'
import { slice, type World } from './world.ts'

export interface Address {
  address_id: number
  uid: number
  real_name: string
  phone: string
  province: string
  city: string
  district: string
  detail: string
  city_id: number
  is_default: 0 | 1
}

/**
 * Starts with one default address for the demo buyer, or empty in a world without that user.
 */
export const addresses = slice('addresses', (world): Record<number, Address> => {
  const demo = userOfPhone(world, PHONES.buyer)
  if (!demo) return {}
  const address_id = world.id('address')
  const address: Address = {
    address_id,
    uid: demo.uid,
    real_name: '林小满',
    phone: PHONES.buyer,
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
    detail: '文三路 188 号 2 幢 501 室',
    city_id: 0,
    is_default: 1,
  }
  return { [address_id]: address }
})

/** As a parcel bears it: a city that is its own province is named once. */
export const placeText = ({
  province,
  city,
  district,
  detail,
}: Pick<Address, 'province' | 'city' | 'district' | 'detail'>) =>
  province + (city === province || city === '直辖区' ? '' : city) + district + detail

/** What a parcel bears: the same for two records of one place. */
export const labelOf = (address: Address) => [address.real_name, address.phone, placeText(address)].join()

/** A buyer's addresses, the default one first, then the newest. */
export const addressesOf = (world: World, uid: number) =>
  Object.values(addresses(world))
    .filter((address) => address.uid === uid)
    .sort((a, b) => b.is_default - a.is_default || b.address_id - a.address_id)

function own(world: World, { uid }: User, id: unknown): Address {
  const address = addresses(world)[Number(id)]
  // An id that does not exist and one that belongs to somebody else get the same refusal, so the
  // answer does not reveal which it was.
  if (address?.uid !== uid) throw refuse(400, '地址不存在')
  return address
}

/** Where an order goes. Without one the app leads to the address list. */
export function addressOf(world: World, user: User, id: unknown): Address {
  // Catches a missing id, 0 and text that is no number, which get their own message before any
  // lookup.
  if (!Number(id)) throw refuse(400, '未录入地址')
  return own(world, user, id)
}

const shown = ({ uid: _, ...address }: Address) => address

/**
 * Compares objects, not ids: `chosen` must be the stored record itself, since a copy would leave
 * the user with no default at all.
 */
function makeDefault(world: World, chosen: Address): void {
  for (const address of addressesOf(world, chosen.uid)) address.is_default = address === chosen ? 1 : 0
}

answer(getAddressList, ({ world, user }, query) => ({
  list: paged(addressesOf(world, user.uid), query ?? {}, 100).map(shown),
}))
answer(getAddressDetail, ({ world, user }, id) => shown(own(world, user, id)))
answer(setAddressDefault, ({ world, user }, id) => makeDefault(world, own(world, user, id)))

const text = (value: unknown, name: string, most: number) => {
  // Trimmed before it is measured, so outer blanks do not count and a blank field becomes empty,
  // which the required-field check then catches.
  const given = String(value ?? '').trim()
  if (given.length > most) throw refuse(400, `${name}最多${most}个字`)
  return given
}

answer(editAddress, ({ world, user }, form) => {
  const fields = {
    real_name: text(form.real_name, '姓名', 30),
    phone: text(form.phone, '联系电话', 20),
    province: text(form.province, '省', 30),
    city: text(form.city, '市', 30),
    district: text(form.district, '区', 30),
    detail: text(form.detail, '详细地址', 200),
    city_id: Number(form.city_id) || 0,
  }
  // City and district may stay empty. These checks come before `Object.assign`, so a refused form
  // leaves the stored address untouched.
  if (!fields.real_name || !fields.province || !fields.detail) throw refuse(400, '请填写完整的收货信息')
  if (!/^1[3-9]\d{9}$/.test(fields.phone)) throw refuse(400, '请输入正确的手机号码')
  const id = Number(form.address_id)
  const address: Address = id
    ? Object.assign(own(world, user, id), fields)
    : { address_id: world.id('address'), uid: user.uid, is_default: 0, ...fields }
  // Has to precede `makeDefault`, which walks the stored addresses and would miss a new one. For
  // an edit it puts the same object back.
  addresses(world)[address.address_id] = address
  if (Number(form.is_default)) makeDefault(world, address)
  else if (id) address.is_default = 0
  return { id: address.address_id }
})

answer(delAddress, ({ world, user }, id) => {
  // Deleting the default address promotes no other one.
  delete addresses(world)[own(world, user, id).address_id]
})
