import { PACK_CONFIG } from '@/config/app'
import { pictureCache } from '@/platform/pictureCache'

const FOLDER = PACK_CONFIG.vestPackageName

/**
 * The address to show for a server's picture: the phone's own copy once there is one. The first showing uses the network
 * and starts the download, one for each picture.
 */
export function appLocalImageUrl(address: string): string {
  if (!/^https?:/.test(address)) return address
  const kept = pictureCache.find(address)
  if (!kept) void pictureCache.fetch(address, FOLDER)
  return kept ?? address
}
