import type { Envelope, Id } from '@/api/endpoint'
import { addCollectOrLike, deleteCollectOrLike } from '@/api/favourites'
import { isExpired } from '@/api/request'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'

const KINDS = {
  merchant: { type: 10, relation_type: 2 },
  draw: { type: 13, relation_type: 0 },
  video: { type: 14, relation_type: 1 },
  article: { type: 15, relation_type: 1 },
} as const

/**
 * For the one button that follows a merchant, keeps a draw or likes a video, and takes that back:
 *
 *     const like = useRelation('article')
 *     isLiked.value = await like(id, isLiked.value)
 *
 * It gives the new state: the old one after a failure, which it has told, and while an earlier tap is under way.
 */
export function useRelation(kind: keyof typeof KINDS) {
  let isBusy = false
  return async (type_id: Id, isOn: boolean): Promise<boolean> => {
    if (isBusy) return isOn
    isBusy = true
    try {
      await whileLoading(() => (isOn ? deleteCollectOrLike : addCollectOrLike)({ ...KINDS[kind], type_id }), '请稍等')
      return !isOn
    } catch (error) {
      if (!isExpired((error as Envelope | undefined)?.status ?? 0)) tellFailure(error) // else the login has opened
      return isOn
    } finally {
      isBusy = false
    }
  }
}
