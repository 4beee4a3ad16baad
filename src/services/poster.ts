/*
 * Draws a dark share poster: the product's picture or else the logo, then title, price and a
 * footer. Height is settled before drawing starts, since drawPoster takes it up front.
 */
import type { Amount } from '@/api/endpoint'
import { PRODUCT_NAME } from '@/config/app'
import { drawPicture, drawPoster, drawText } from '@/platform/media'
import { money } from '@/utils/money'

const [WIDTH, EDGE] = [750, 60]
const PICTURE = WIDTH - 2 * EDGE
const FONT = '"PingFang SC", "Noto Sans SC", "Noto Sans CJK SC", sans-serif'
const LOGO = '/static/images/login/new-logo.svg'

/** A picture of a product for sharing; gives its address. Many goods are shared without a picture of their own. */
export function PosterCanvas(title: string, price: Amount, picture?: string): Promise<string> {
  // With a picture the text starts at 60 + 630 + 90 = 780 and the poster is 1180 high; without,
  // 330 and 730.
  const top = picture ? EDGE + PICTURE + 90 : 330
  const height = top + 400
  return drawPoster(WIDTH, height, async (context) => {
    const write = (text: string, size: number, colour: string, x: number, y: number, lines = 1) => {
      context.font = `600 ${size}px ${FONT}`
      context.fillStyle = colour
      return drawText(context, text, { x, y, width: WIDTH - EDGE - x, lineHeight: size * 1.4, lines })
    }
    context.fillStyle = '#151316'
    // Must come first: this fill would cover whatever was drawn before it.
    context.fillRect(0, 0, WIDTH, height)
    if (picture) await drawPicture(context, picture, { x: EDGE, y: EDGE, width: PICTURE, height: PICTURE, radius: 24 })
    else await drawPicture(context, LOGO, { x: EDGE, y: EDGE, width: 140, height: 140, radius: 30 })
    // The price is placed from what the title's drawing returns, the footer from the bottom edge.
    const next = write(title, 44, '#fff', EDGE, top, 3)
    write(`¥${money(price)}`, 64, '#17e1d1', EDGE, next + 50)
    write(`${PRODUCT_NAME} · 球星卡`, 28, '#a5a2ab', EDGE, height - EDGE)
  })
}
