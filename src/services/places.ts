import type { Amount } from '@/api/endpoint'
import { modal, toast } from '@/platform/dialogs'

/** A place on the map: its address, and a way to the phone's own map. */
export async function showPlace(name = '', address = '', [latitude, longitude]: Amount[] = []): Promise<void> {
  if (!latitude || !longitude) return void toast('缺少经纬度信息无法查看地图！')
  const content = `${address}\n纬度 ${latitude}，经度 ${longitude}`
  if (!(await modal({ title: name, content, confirmText: '打开地图', cancelText: '知道了' }))) return
  location.assign(`geo:${Number(latitude)},${Number(longitude)}`)
}
