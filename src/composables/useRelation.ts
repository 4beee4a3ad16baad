import { RELATION } from '@/api/codes'
import type { Envelope, Id } from '@/api/endpoint'
import { addCollectOrLike, collectAdd, collectDel, deleteCollectOrLike } from '@/api/favourites'
import { isExpired } from '@/api/request'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { pause } from '@/utils/time'

const TWO_TAPS = 500

/**
 * For the one button that follows a merchant, keeps a draw or likes a video, and takes that back:
 *
 *     const like = useRelation('article')
 *     isLiked.value = await like(id, isLiked.value)
 *
 * It gives the new state: the old one after a failure, which it has told, and for the second of two quick taps.
 */
export function useRelation(kind: 'merchant' | 'draw' | 'video' | 'article') {
  const send = (type_id: Id, isOn: boolean) =>
    kind === 'draw'
      ? (isOn ? collectAdd : collectDel)({ ...RELATION.draw, type_id })
      : (isOn ? addCollectOrLike : deleteCollectOrLike)({ ...RELATION[kind], type_id })
  const tapped = new Set<Id>()
  return async (type_id: Id, isOn: boolean): Promise<boolean> => {
    if (tapped.has(type_id)) return isOn
    tapped.add(type_id)
    try {
      await whileLoading(() => send(type_id, !isOn), '请稍等')
      return !isOn
    } catch (error) {
      if (!isExpired((error as Envelope | undefined)?.status ?? 0)) tellFailure(error) // else the login has opened
      return isOn
    } finally {
      void pause(TWO_TAPS).then(() => tapped.delete(type_id))
    }
  }
}
