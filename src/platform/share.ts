import { writeClipboard } from './clipboard'
import { toast } from './dialogs'
import { callPlugin, plugin } from './native'

export interface SharedPage {
  link: string
  title: string
  summary: string
  /** Address of a small picture. */
  picture: string
  scene: 'chat' | 'timeline'
}

const share = <T>(method: string, ...args: unknown[]) => callPlugin<T>(plugin('share'), method, ...args)

/** Ids of the services that the phone can share with, such as "weixin". */
export const shareServices = (): string[] => share<string[]>('services') ?? []

/** Asks by Android's package name and by the address scheme that iOS knows the app by. */
export const isAppInstalled = (app: { android: string; ios: string }): boolean =>
  share<boolean>('isInstalled', app) ?? false

/** Shares by WeChat, else by the browser's own sheet, else the link goes to the clipboard and the user is told. */
export async function shareWebPage(page: SharedPage): Promise<void> {
  if (shareServices().includes('weixin')) return share<Promise<void>>('shareWebPage', page)
  const { link, title, summary } = page
  try {
    await navigator.share({ url: link, title, text: summary })
  } catch (error) {
    if ((error as Error).name === 'AbortError') return // the user has changed his mind
    await writeClipboard(link)
    void toast('链接已复制，快去分享吧')
  }
}

export interface MiniProgram {
  id: string
  path: string
  /** 0 the released one, 1 the test one, 2 the preview. */
  type: number
}

/** Opens one of WeChat's mini programs; fails where there is no WeChat. */
export async function launchMiniProgram(program: MiniProgram): Promise<void> {
  if (!shareServices().includes('weixin')) throw new Error('WeChat is missing')
  await share<Promise<void>>('launchMiniProgram', program)
}

/** Opens a page of a mini program from a chat; `link` is for those who can't open one. */
export interface SharedProgram {
  title: string
  /** Address of a small picture. */
  picture: string
  program: MiniProgram
  link: string
}

/** Sends it into one of WeChat's chats. */
export const shareMiniProgram = async (card: SharedProgram) => share<Promise<void>>('shareMiniProgram', card)
