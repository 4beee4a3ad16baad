/**
 * Draws a filled line chart on a canvas with plain 2D calls and finds the point under a touch.
 * `ceiling` picks the top of the scale, and `drawLine` maps points into the area inside `PAD`.
 * `placeOf` does the reverse for the x axis with the same paddings, so a change to one mapping
 * needs the other. Nothing is kept between calls: the caller holds the touched index and draws
 * again when it changes.
 */
export interface Point {
  label: string
  value: number
  /** The value as it is told to whoever touches it. */
  text: string
}

const PAD = { top: 34, right: 14, bottom: 26, left: 46 }
const LINES = 4
const INK = '#77737e'

/** A round number at or above the highest value, so that the lines between stand at round numbers too. */
export function ceiling(highest: number): number {
  // Small values get a scale of 0 to 4 in steps of one, which also keeps zero away from the
  // logarithm below.
  if (highest <= LINES) return LINES
  // For 130: 130 / 4 is 32.5, so the step is 10; the factors up to 2.5 reach only 100, 5 reaches
  // 200, and the lines stand 50 apart. Factor 10 reaches any value, so the search finds one.
  const step = 10 ** Math.floor(Math.log10(highest / LINES))
  const factor = [1, 2, 2.5, 5, 10].find((one) => one * step * LINES >= highest)!
  return factor * step * LINES
}
const short = (value: number) => (value >= 10_000 ? `${Number((value / 10_000).toFixed(2))}万` : String(value))

/**
 * With a width of 360 the plot is 300 wide; for 7 points, x = 196 lies halfway and gives index 3.
 * Touches in the margins are held to the first or last point.
 */
export const placeOf = (x: number, width: number, count: number): number => {
  const part = (x - PAD.left) / (width - PAD.left - PAD.right)
  return Math.max(0, Math.min(count - 1, Math.round(part * (count - 1))))
}

/** Draws the points as a line; the touched one tells its value. */
export function drawLine(canvas: HTMLCanvasElement, points: Point[], touched?: number): void {
  const { clientWidth: width, clientHeight: height } = canvas
  const context = canvas.getContext('2d')
  if (!context || !width) return
  // Setting the size clears the canvas and resets its transform, so the scaling below doesn't add
  // up from one drawing to the next.
  canvas.width = width * devicePixelRatio
  canvas.height = height * devicePixelRatio
  context.scale(devicePixelRatio, devicePixelRatio)
  context.font = '11px sans-serif'

  // The extra 0 keeps the maximum finite when there are no points.
  const top = ceiling(Math.max(0, ...points.map(({ value }) => value)))
  const [wide, high] = [width - PAD.left - PAD.right, height - PAD.top - PAD.bottom]
  const x = (index: number) => PAD.left + (points.length > 1 ? (wide * index) / (points.length - 1) : wide / 2)
  const y = (value: number) => PAD.top + high * (1 - value / top)

  context.textAlign = 'right'
  for (let line = 0; line <= LINES; line++) {
    const value = (top * line) / LINES
    context.fillStyle = INK
    context.fillText(short(value), PAD.left - 8, y(value) + 4)
    context.fillStyle = '#eeedf0'
    context.fillRect(PAD.left, y(value), wide, 1)
  }
  // At most six labels are written: 30 points give every fifth one.
  const every = Math.max(1, Math.ceil(points.length / 6))
  context.fillStyle = INK
  context.textAlign = 'center'
  for (const [index, { label }] of points.entries()) {
    if (index % every === 0) context.fillText(label, Math.min(x(index), width - 18), height - 8)
  }

  context.beginPath()
  for (const [index, { value }] of points.entries()) context.lineTo(x(index), y(value))
  context.strokeStyle = '#00a99c'
  context.lineWidth = 2
  context.lineJoin = 'round'
  context.stroke()
  // The line is stroked before the path runs down to the base, so the edges of the filled area get
  // no stroke.
  context.lineTo(x(points.length - 1), y(0))
  context.lineTo(x(0), y(0))
  context.fillStyle = 'rgb(23 225 209 / 12%)'
  context.fill()

  const point = touched === undefined ? undefined : points[touched]
  if (!point) return
  const spot = { x: x(touched!), y: y(point.value) }
  context.fillStyle = '#00a99c'
  context.fillRect(spot.x, PAD.top, 1, high)
  context.beginPath()
  // An angle of 7 is more than a full turn in radians, so the circle closes.
  context.arc(spot.x, spot.y, 5, 0, 7)
  context.fill()
  const text = `${point.label}  ${point.text}`
  context.font = '600 13px sans-serif'
  const half = context.measureText(text).width / 2 + 10
  // Near an edge the label stops at the canvas border, while the marker line stays on its point.
  const middle = Math.max(half, Math.min(spot.x, width - half))
  context.fillStyle = '#151316'
  context.beginPath()
  context.roundRect(middle - half, 2, half * 2, 26, 6)
  context.fill()
  context.fillStyle = '#fff'
  context.fillText(text, middle, 20)
}
