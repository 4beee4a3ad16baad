import { toast } from './dialogs'
import { callPlugin, plugin } from './native'

const phone = <T>(method: string, ...args: unknown[]) => callPlugin<T>(plugin('media'), method, ...args)

// --- Permissions ---------------------------------------------------------------------------------------------------

/** Granted, refused this time, refused for good. */
export type Permission = 1 | 0 | -1

/** A browser asks by itself when camera, microphone or files are used, so here everything is granted. */
export const requestPermission = async (name: 'album' | 'camera' | 'microphone' | 'phone'): Promise<Permission> =>
  (await phone<Promise<Permission>>('requestPermission', name)) ?? 1

/** Whether it is granted already; asks the user nothing. */
export const hasPermission = async (name: 'album' | 'camera' | 'microphone' | 'phone'): Promise<boolean> =>
  (await phone<Promise<boolean>>('hasPermission', name)) ?? true

/** The page of the phone's settings where the user can grant what he has refused. */
export const openPermissionSettings = (): void => void phone('openPermissionSettings')

// --- Pictures ------------------------------------------------------------------------------------------------------

export interface PickOptions {
  count?: number
  /** Such as "image/png"; without them all. */
  formats?: string[]
  /** Without it the phone offers both. */
  sourceType?: 'album' | 'camera'
}

/**
 * Lets the user pick pictures; none when he changes his mind. It must follow a tap at once. Phones let him pick more than he
 * was asked for: he hears what is left out.
 */
export function pickPictures({ count = 1, formats, sourceType }: PickOptions = {}): Promise<File[]> {
  return new Promise((done) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept: formats?.join() ?? 'image/*', multiple: count > 1, hidden: true })
    if (sourceType === 'camera') input.capture = 'environment'
    const finish = () => {
      const picked = [...(input.files ?? [])]
      const usable = picked.filter(({ type }) => !formats || formats.includes(type))
      const leftOut = [
        usable.length < picked.length && '不支持该图片格式，请选择其他图片',
        usable.length > count && `最多还能选择${count}张，其余图片未添加`,
      ].filter(Boolean)
      if (leftOut.length) void toast(leftOut.join('\n'), { duration: 3000 })
      done(usable.slice(0, count))
      input.remove()
    }
    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    document.body.append(input) // some phones don't answer for a field outside the page
    input.click()
  })
}

/** A smaller picture for sending. What can't be read or doesn't get smaller stays as it is, and so do moving pictures. */
export async function compressPicture(picture: Blob, { longest = 1920, quality = 0.8 } = {}): Promise<Blob> {
  if (picture.type === 'image/gif') return picture
  try {
    const image = await createImageBitmap(picture)
    const scale = Math.min(1, longest / Math.max(image.width, image.height))
    const [width, height] = [Math.round(image.width * scale), Math.round(image.height * scale)]
    const smaller = await drawing(width, height, (context) => context.drawImage(image, 0, 0, width, height), quality)
    image.close()
    return smaller.size < picture.size ? smaller : picture
  } catch {
    return picture
  }
}

/** Loads a picture so that it can be drawn; the server it comes from has to allow that. */
export async function loadPicture(address: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.crossOrigin = 'anonymous'
  image.src = address
  await image.decode()
  return image
}

export async function downloadPicture(address: string): Promise<Blob> {
  const image = await loadPicture(address)
  return drawing(image.naturalWidth, image.naturalHeight, (context) => context.drawImage(image, 0, 0))
}

/** Puts a picture where the user finds his own: in a browser among the downloads. */
export async function saveToAlbum(picture: Blob | string): Promise<void> {
  const file = typeof picture === 'string' ? await downloadPicture(picture) : picture
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = `${Date.now()}.${file.type.split('/')[1] ?? 'jpeg'}`
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000) // slow phones begin late
}

// --- Posters -------------------------------------------------------------------------------------------------------

type Draw = (context: CanvasRenderingContext2D) => unknown

async function drawing(width: number, height: number, draw: Draw, quality = 0.92): Promise<Blob> {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  await draw(context)
  return new Promise((done, fail) => {
    canvas.toBlob((blob) => (blob ? done(blob) : fail(new Error('The picture has no size'))), 'image/jpeg', quality)
  })
}

/** Draws a picture on white and gives its address, which the caller revokes when nobody shows it any more. */
export const drawPoster = async (width: number, height: number, draw: Draw): Promise<string> =>
  URL.createObjectURL(await drawing(width, height, draw))

export interface Box {
  x: number
  y: number
  width: number
  height: number
  radius?: number
}

/** Fills the box with the middle of the picture. */
export async function drawPicture(context: CanvasRenderingContext2D, address: string, box: Box): Promise<void> {
  const image = await loadPicture(address)
  const { x, y, width, height, radius = 0 } = box
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight)
  const [shownWidth, shownHeight] = [width / scale, height / scale]
  const [left, top] = [(image.naturalWidth - shownWidth) / 2, (image.naturalHeight - shownHeight) / 2]
  context.save()
  context.beginPath()
  context.roundRect(x, y, width, height, radius)
  context.clip()
  context.drawImage(image, left, top, shownWidth, shownHeight, x, y, width, height)
  context.restore()
}

export interface TextBox {
  x: number
  /** The first line's base. */
  y: number
  width: number
  lineHeight: number
  /** What doesn't fit into them ends in an ellipsis. */
  lines?: number
}

/** Writes text in the context's font and colour, wrapped to the box, and gives the base of the next line. */
export function drawText(context: CanvasRenderingContext2D, text: string, box: TextBox): number {
  const { x, y, width, lineHeight, lines = Number.POSITIVE_INFINITY } = box
  const wrapped = wrapText(text, lines, (line) => context.measureText(line).width <= width)
  wrapped.forEach((line, index) => void context.fillText(line, x, y + index * lineHeight))
  return y + wrapped.length * lineHeight
}

/** Chinese breaks anywhere. */
export function wrapText(text: string, most: number, fits: (line: string) => boolean): string[] {
  const lines = ['']
  for (const letter of text.trim()) {
    const line = lines.at(-1)!
    if (letter !== '\n' && (!line || fits(line + letter))) lines[lines.length - 1] += letter
    else if (lines.length < most) lines.push(letter.trim())
    else {
      let end = line
      while (end && !fits(`${end}…`)) end = [...end].slice(0, -1).join('')
      return [...lines.slice(0, -1), `${end}…`]
    }
  }
  return lines
}

// --- Touch and hearing ---------------------------------------------------------------------------------------------

const BUZZ = 20
const BUZZ_PAUSE = 480

/** A short vibration, or several in a row. Browsers allow it once the user has touched the page. */
export function vibrate(times = 1): void {
  if (!navigator.userActivation?.hasBeenActive) return
  navigator.vibrate?.(Array.from({ length: times * 2 - 1 }, (_, index) => (index % 2 ? BUZZ_PAUSE : BUZZ)))
}

/** Plays the sound at an address until its end or until `stop` is called. */
export function playAudio(address: string): () => void {
  const audio = new Audio(address)
  audio.play().catch(() => {}) // refused before the first touch, or nothing to hear
  return () => {
    audio.pause()
    audio.removeAttribute('src') // ends the download of a live sound
  }
}
