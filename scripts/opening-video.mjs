/**
 * Draws the film that opens a reveal of team cards, a sealed pack that tears open in light:
 *
 *     node scripts/opening-video.mjs server/media/opening.mp4        (needs chromium and ffmpeg)
 */
import { execFileSync, spawn } from 'node:child_process'
import { chromium } from '@playwright/test'

/**
 * 60 frames a second for 3.5 seconds make 210 frames. Both sides are even, as yuv420p needs.
 */
const [WIDTH, HEIGHT, RATE, SECONDS] = [720, 1560, 60, 3.5]

/** Runs in the browser. Gives the function that draws the moment `t`. */
function film(width, height) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const c = canvas.getContext('2d')
  // Counted from the pack's centre, with up as negative. The top edge is at -300, so the strip
  // that tears off is 78 px high and 522 px remain below.
  const [W, H, SEAM] = [400, 600, -222] // the pack, and where it tears
  // How far `t` has come from `from` to `to`, held between 0 and 1: `part(0.25, 0, 0.5)` is 0.5.
  // The whole film is timed with it.
  const part = (t, from, to) => Math.min(1, Math.max(0, (t - from) / (to - from)))
  // Fast at first, then slowing down: half the time gives 0.875 of the way.
  const out = (x) => 1 - (1 - x) ** 3
  // Looks random but depends on `i` and `k` alone, so a ray or spark keeps its angle and speed
  // from frame to frame. `k` tells the properties of one item apart.
  const chance = (i, k) => Math.abs((Math.sin(i * 12.9898 + k * 78.233) * 43758.5453) % 1)
  // Spreads the colours evenly, five of them at 0, 0.25, 0.5, 0.75 and 1. It takes at least two,
  // as it divides by their count less one.
  const shade = (gradient, ...stops) => {
    stops.forEach((colour, i) => void gradient.addColorStop(i / (stops.length - 1), colour))
    return gradient
  }
  // Only lays the path, ten points 36° apart that alternate between the full radius and 0.42 of
  // it. The caller fills it.
  const star = (on, size) => {
    on.beginPath()
    for (let i = 0; i < 10; i++) {
      const [far, angle] = [i % 2 ? size * 0.42 : size, (i * Math.PI) / 5]
      on.lineTo(Math.sin(angle) * far, -Math.cos(angle) * far)
    }
    on.closePath()
  }
  // Draws once on a sheet of its own, with the origin in the middle, so that each frame only has
  // to copy the result.
  const picture = (w, h, draw) => {
    const sheet = Object.assign(document.createElement('canvas'), { width: w, height: h })
    const on = sheet.getContext('2d')
    on.translate(w / 2, h / 2)
    draw(on)
    return sheet
  }
  const gold = (on, r) => shade(on.createLinearGradient(-r, -r, r, r), '#fff6d2', '#e8b64c', '#fff0b8', '#a87419', '#ffe9a6')

  const pack = picture(W, H, (on) => {
    on.beginPath()
    // Every second point lies 8 px further in, which gives the crimped edge. The top runs left to
    // right and the bottom back again, so the outline closes, and the clip keeps all later
    // painting inside it.
    for (let x = -W / 2; x <= W / 2; x += 10) on.lineTo(x, -H / 2 + (x % 20 ? 8 : 0))
    for (let x = W / 2; x >= -W / 2; x -= 10) on.lineTo(x, H / 2 - (x % 20 ? 8 : 0))
    on.clip()
    on.fillStyle = shade(on.createLinearGradient(-W / 2, -H / 2, W / 2, H / 2), '#0c5b57', '#19b9ad', '#0a3436', '#128d85', '#072326')
    on.fillRect(-W / 2, -H / 2, W, H)
    on.fillStyle = 'rgb(255 255 255 / 7%)'
    // Twelve wedges of 15° with gaps as wide between them.
    for (let i = 0; i < 24; i += 2) {
      on.beginPath()
      on.moveTo(0, 10)
      on.arc(0, 10, 500, (i * Math.PI) / 12, ((i + 1) * Math.PI) / 12)
      on.fill()
    }
    for (let x = -W / 2; x < W / 2; x += 8) on.fillRect(x, -H / 2, 3, 66), on.fillRect(x, H / 2 - 46, 3, 46)
    on.fillStyle = gold(on, 110)
    on.shadowColor = 'rgb(0 0 0 / 60%)'
    on.shadowBlur = 24
    star(on, 118)
    on.fill()
    on.fillStyle = '#fff'
    on.textAlign = 'center'
    on.font = 'italic 900 58px "DejaVu Sans", sans-serif'
    on.fillText('LUMIVEX', 0, 196)
    on.fillStyle = shade(on.createLinearGradient(-W / 2, 0, W / 2, 160), '#fff0', '#fff0', '#ffffff4d', '#fff0', '#fff0')
    on.fillRect(-W / 2, -H / 2, W, H)
  })
  const card = picture(340, 480, (on) => {
    on.fillStyle = gold(on, 200)
    on.roundRect(-170, -240, 340, 480, 22)
    on.fill()
    on.fillStyle = shade(on.createRadialGradient(0, -20, 10, 0, 0, 300), '#1f8f87', '#0c2f31', '#0b0a0c')
    on.beginPath()
    on.roundRect(-156, -226, 312, 452, 14)
    on.fill()
    on.fillStyle = gold(on, 90)
    star(on, 100)
    on.fill()
  })

  // `colour` has to be six hex digits, because two more for the opacity are appended. It leaves
  // the opacity at 1, whatever it was before.
  const glow = (x, y, size, colour, strength) => {
    if (strength <= 0) return
    c.globalAlpha = Math.min(1, strength)
    c.fillStyle = shade(c.createRadialGradient(x, y, 0, x, y, size), colour, `${colour}55`, `${colour}00`)
    c.fillRect(x - size, y - size, size * 2, size * 2)
    c.globalAlpha = 1
  }

  return (t) => {
    // The phases overlap on purpose: the tear begins at 1.35 s while the charge still runs to 1.4
    // s, and the burst at 1.7 s before the tear ends at 1.75 s. The picture follows from `t`
    // alone.
    const [arrived, charge, torn, burst, rush] = [part(t, 0, 0.5), part(t, 0.55, 1.4), part(t, 1.35, 1.75), part(t, 1.7, 2.6), part(t, 2.75, 3.35)]
    const light = charge ** 2 * 0.45 + torn * 0.55
    c.setTransform(1, 0, 0, 1, 0, 0)
    c.fillStyle = '#0b0a0c'
    c.fillRect(0, 0, width, height)
    const shake = charge ** 2 * (1 - part(t, 1.75, 2)) * 7
    const zoom = 1 + charge * 0.12 + out(burst) * 0.06
    // From here on, coordinates count from the pack's centre, in the middle across and 800 px
    // down, with zoom and shaking included.
    c.setTransform(zoom, 0, 0, zoom, width / 2 + Math.sin(t * 95) * shake, 800 + Math.cos(t * 83) * shake)
    c.globalCompositeOperation = 'lighter'
    glow(0, -60, 760, '#12807a', 0.25 + light * 0.6)
    for (let i = 0; i < 16; i++) {
      const [angle, wide] = [(i * Math.PI) / 8 + t * 0.25, 0.05 + chance(i, 1) * 0.07]
      c.globalAlpha = light * (0.1 + chance(i, 2) * 0.12)
      c.fillStyle = shade(c.createRadialGradient(0, SEAM, 40, 0, SEAM, 1150), i % 3 ? '#7ffcf0' : '#ffe39a', '#0000')
      c.beginPath()
      c.moveTo(0, SEAM)
      c.arc(0, SEAM, 1200, angle - wide, angle + wide)
      c.fill()
    }
    c.globalAlpha = 1
    c.globalCompositeOperation = 'source-over'

    // The pack, and the card that leaves it
    const sunk = part(t, 2.2, 2.8) ** 2 * 1300
    const tilt = (1 - out(arrived)) * -0.5 + Math.sin(t * 61) * charge ** 3 * 0.03 * (1 - burst)
    c.save()
    c.translate(0, (1 - out(arrived)) * 1100 + sunk)
    c.rotate(tilt)
    const risen = out(part(t, 1.8, 2.5))
    // A full turn shown as width: 1 is the front, 0 the edge, -1 mirrored halfway, then back to 1.
    const turn = Math.cos(risen * Math.PI * 2)
    const drawCard = () => {
      c.save()
      // The card is drawn in the pack's coordinates. Taking `sunk` off again lets it stay up while
      // the pack drops away.
      c.translate(0, 30 - risen * 250 - sunk)
      // The width never falls below 0.04, so the card doesn't vanish when seen edge-on. In the
      // final rush it grows to eight times its size.
      c.scale((1 + rush ** 3 * 7) * (Math.abs(turn) < 0.04 ? 0.04 : turn), 1 + rush ** 3 * 7)
      c.drawImage(card, -170, -240)
      c.restore()
    }
    // Behind the pack until `risen` is 0.75, in front of it afterwards. At that point the turn
    // stands at 270° and the card is at its narrowest, which hides the change.
    if (risen > 0 && risen < 0.75) drawCard()
    c.drawImage(pack, 0, H / 2 + SEAM, W, H / 2 - SEAM, -W / 2, SEAM, W, H / 2 - SEAM)
    for (let x = 0; x < W; x += 8) {
      // The tear runs from left to right: the strip at x = 0 starts lifting at once, the one at x
      // = 392 only when `torn` passes 0.7, and all are up when it reaches 1.
      const lift = out(part(torn * 1.4 - x / W, 0, 0.4)) + burst * 9
      c.globalAlpha = 1 - part(t, 1.9, 2.15)
      // Each 8 px strip is drawn 8.5 px wide, so neighbours overlap and show no gaps.
      c.drawImage(pack, x, 0, 8, H / 2 + SEAM, -W / 2 + x + burst * 420, -H / 2 - lift * 54 + burst * x * 0.5, 8.5, H / 2 + SEAM)
    }
    c.globalAlpha = 1
    c.globalCompositeOperation = 'lighter'
    const open = charge < 1 ? charge ** 2 : 1
    c.globalAlpha = open * (1 - part(t, 2.2, 2.6))
    c.fillStyle = shade(c.createLinearGradient(0, SEAM, 0, SEAM - 120 - torn * 700), '#fffbe6', '#6ff5e8aa', '#17e1d100')
    // Where the tear has got to: with `torn` at 0.5 this is 0, the middle of the pack. The beam
    // rises over the torn part and fans out by up to 260 px on either side.
    const end = -W / 2 + W * Math.max(torn, 0.02)
    c.beginPath()
    c.moveTo(-W / 2, SEAM)
    c.lineTo(end, SEAM)
    c.lineTo(end + torn * 260, SEAM - 820)
    c.lineTo(-W / 2 - torn * 260, SEAM - 820)
    if (torn > 0) c.fill()
    c.fillRect(-W / 2, SEAM - 2, W, 4)
    if (torn > 0 && torn < 1) glow(end, SEAM, 170, '#fff2c0', 1)
    c.globalAlpha = 1
    c.globalCompositeOperation = 'source-over'
    if (risen >= 0.75) drawCard()
    c.restore()

    c.globalCompositeOperation = 'lighter'
    glow(0, SEAM, 900, '#fff2c0', Math.sin(part(t, 1.68, 2.2) * Math.PI) * 0.9)
    for (let i = 0; i < 150 && t > 1.68; i++) {
      // Each spark starts between 1.68 and 1.88 s, ends between 2.9 and 3.4 s, and has its own
      // direction and speed.
      const [age, angle, speed] = [part(t, 1.68 + chance(i, 5) * 0.2, 2.9 + chance(i, 6) * 0.5), chance(i, 7) * 6.283, 200 + chance(i, 8) * 780]
      const size = (2 + chance(i, 9) * 6) * (1 - age)
      c.fillStyle = ['#ffe39a', '#7ffcf0', '#fff'][i % 3]
      c.beginPath()
      // The way outwards slows down while the drop grows with the square of the age, so the sparks
      // arc downwards as they shrink.
      c.arc(Math.cos(angle) * out(age) * speed, SEAM + Math.sin(angle) * out(age) * speed + age ** 2 * 500, size, 0, 6.283)
      if (age > 0) c.fill()
    }
    c.setTransform(1, 0, 0, 1, 0, 0)
    c.globalCompositeOperation = 'source-over'
    // The pale wash is complete at 3.4 s, so the last frames are one plain colour.
    c.globalAlpha = part(t, 3.05, 3.4) ** 2
    c.fillStyle = '#fff3cf'
    c.fillRect(0, 0, width, height)
    c.globalAlpha = 1
    return canvas.toDataURL('image/jpeg', 0.97)
  }
}

const executablePath = process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()
const browser = await chromium.launch({ executablePath })
const page = await browser.newPage()
// The function goes into the page as source text. It can therefore use nothing from this script
// except the two sizes passed in, neither imports nor constants.
await page.evaluate(`window.draw = (${film})(${WIDTH}, ${HEIGHT})`)
/**
 * Split at the spaces below, so no option may contain one; the output path is added separately for
 * that reason. JPEG frames come in through stdin, and `+faststart` puts the index first so that
 * playing can begin before the file is complete.
 */
const encoder = `-y -f image2pipe -c:v mjpeg -r ${RATE} -i - -c:v libx264 -preset veryslow -crf 30 -pix_fmt yuv420p -movflags +faststart`
const ffmpeg = spawn('ffmpeg', [...encoder.split(' '), process.argv[2]], { stdio: ['pipe', 'ignore', 'ignore'] })
for (let frame = 0; frame < RATE * SECONDS; frame++) {
  // Time is counted in frames, not read from a clock, so slow drawing doesn't change the speed of
  // the film.
  const picture = await page.evaluate((t) => window.draw(t), frame / RATE)
  ffmpeg.stdin.write(Buffer.from(picture.split(',')[1], 'base64'))
}
ffmpeg.stdin.end()
// Closing stdin tells the encoder that no more frames come; it still has to finish the file.
await new Promise((done) => ffmpeg.on('close', done))
await browser.close()
