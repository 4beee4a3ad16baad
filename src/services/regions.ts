import { getCity, type Region } from '@/api/account'
import type { Id } from '@/api/endpoint'
import { getStorage, setStorage } from '@/platform/storage'
import { cityName } from '@/utils/regions'

const STORED = 'district'
/** Ids of cities that are known without the server; any other city of the built-in list has 0. */
const KNOWN: Record<string, number> = {
  北京市北京市: 2,
  天津市直辖区: 7363,
  上海市直辖区: 161793,
  重庆市直辖区: 533329,
  重庆市直辖县: 540700,
  河南省直辖县: 420258,
  湖北省直辖县: 449865,
  海南省直辖县: 530468,
  新疆维吾尔自治区直辖县: 713697,
  河北省石家庄市: 13268,
  河北省衡水市: 61804,
  广东省东莞市: 506616,
  香港特别行政区香港岛: 714369,
  香港特别行政区九龙: 714374,
  香港特别行政区新界: 714380,
  澳门特别行政区澳门半岛: 714391,
}

const TAIWAN = '710000'

/** The list of an earlier visit, else the one that comes with the app. */
export async function storedRegions(): Promise<Region[]> {
  const stored = getStorage<Region[]>(STORED)
  if (Array.isArray(stored) && stored.length) return stored
  const { areaList } = await import('@vant/area-data')
  const within = (list: Record<string, string>, code: string, digits: number) =>
    Object.entries(list).filter(([other]) => other.startsWith(code.slice(0, digits)))
  const provinces = Object.entries(areaList.province_list).filter(([code]) => code !== TAIWAN)
  return [...provinces, [TAIWAN, '台湾'] as const].map(([code, province]) => ({
    city_id: 0,
    name: province,
    children: within(areaList.city_list, code, 2).map(([cityCode, city]) => {
      const name = cityName(province, city)
      const children = within(areaList.county_list, cityCode, 4).map(([, district]) => ({ city_id: 0, name: district }))
      return { city_id: KNOWN[province + name] ?? 0, name, children }
    }),
  }))
}

/** The server's own list, kept for the next visit. */
export async function loadRegions(): Promise<Region[]> {
  const { data } = await getCity()
  setStorage(STORED, data)
  return data
}

/** The id of a city that was chosen before the server's list was there; 0 for one that isn't in it. */
export async function cityIdOf([province, city]: string[]): Promise<Id> {
  const cities = (await loadRegions()).find(({ name }) => name === province)?.children
  return cities?.find(({ name }) => name === city)?.city_id ?? 0
}
