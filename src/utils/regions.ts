/** Districts without a city of their own are grouped under these names. */
export function cityName(province: string, name: string): string {
  if (name === province) return province === '北京市' ? name : '直辖区'
  return name === '县' || name.includes('直辖县') ? '直辖县' : name
}
