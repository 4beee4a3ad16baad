const ICON = 120 // px

/**
 * What an iPhone shows while the app starts from its home screen; without it that is a white page. It takes only a picture
 * that fits its screen to the pixel, so the phone draws its own, in time for "add to home screen".
 */
export async function drawStartPicture(): Promise<void> {
  const icon = new Image()
  icon.src = document.querySelector<HTMLLinkElement>('link[rel="apple-touch-icon"]')?.href ?? ''
  await icon.decode()

  const canvas = document.createElement('canvas')
  canvas.width = screen.width * devicePixelRatio
  canvas.height = screen.height * devicePixelRatio
  const picture = canvas.getContext('2d')!
  picture.fillStyle = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')?.content ?? '#000'
  picture.fillRect(0, 0, canvas.width, canvas.height)
  const size = ICON * devicePixelRatio
  picture.drawImage(icon, (canvas.width - size) / 2, (canvas.height - size) / 2, size, size)

  const link = document.createElement('link')
  link.rel = 'apple-touch-startup-image'
  link.href = canvas.toDataURL()
  document.head.append(link)
}
