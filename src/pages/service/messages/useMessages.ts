import { type Message, type MessageKind, messageList, messageRead } from '@/api/service'
import { usePagedList } from '@/composables/usePagedList'

/** The messages of one kind; whoever has seen a page of them has read them. */
export function useMessages(type: MessageKind) {
  const list = usePagedList<Message>({
    limit: 20,
    async load(page, limit) {
      const { data } = await messageList({ type, page, limit })
      void messageRead({ type }).catch(() => {})
      return data.list
    },
  })
  void list.reload()
  return list
}
