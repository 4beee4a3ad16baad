import { getCity, type Region } from '@/api/api'
import { getStorage, setStorage } from '@/platform/storage'

const STORED = 'district'
/** Ids of cities that are known without the server; an address with any other city of the built-in list is saved with 0. */
const KNOWN: Record<string, number> = {
  北京市北京市: 2,
  天津市天津市: 7363,
  上海市上海市: 161793,
  重庆市重庆市: 533329,
  重庆市县: 540700,
  河北省石家庄市: 13268,
  河北省衡水市: 61804,
  广东省东莞市: 506616,
}

/** The list of an earlier visit, else the one that comes with the app. */
export async function storedRegions(): Promise<Region[]> {
  const stored = getStorage<Region[]>(STORED)
  if (Array.isArray(stored) && stored.length) return stored
  const { areaList } = await import('@vant/area-data')
  const within = (list: Record<string, string>, code: string, digits: number) =>
    Object.entries(list).filter(([other]) => other.startsWith(code.slice(0, digits)))
  return Object.entries(areaList.province_list).map(([province, provinceName]) => ({
    city_id: 0,
    name: provinceName,
    children: within(areaList.city_list, province, 2).map(([city, name]) => ({
      city_id: KNOWN[provinceName + name] ?? 0,
      name,
      children: within(areaList.county_list, city, 4).map(([, district]) => ({ city_id: 0, name: district })),
    })),
  }))
}

/** The server's own list, kept for the next visit. */
export async function loadRegions(): Promise<Region[]> {
  const { data } = await getCity()
  setStorage(STORED, data)
  return data
}
