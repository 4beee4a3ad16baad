export interface Placing {
  /** Where the picture's middle stands, from the frame's middle. */
  x: number
  y: number
  /** Screen pixels for one of the picture's. */
  scale: number
}

interface Size {
  width: number
  height: number
}

const NEAREST = 5 // times the smallest size that fills the frame

/** Moves and zooms only so far that the picture still fills the square frame. */
export function keepFilled({ x, y, scale }: Placing, { width, height }: Size, frame: number): Placing {
  const least = frame / Math.min(width, height)
  const kept = Math.min(Math.max(scale, least), least * NEAREST)
  const within = (value: number, length: number) => {
    const room = Math.max(0, (length * kept - frame) / 2)
    return Math.min(Math.max(value, -room), room)
  }
  return { x: within(x, width), y: within(y, height), scale: kept }
}

/** The square of the picture that lies in the frame, in the picture's own pixels. */
export function framed({ x, y, scale }: Placing, { width, height }: Size, frame: number) {
  const side = frame / scale
  return { left: width / 2 - x / scale - side / 2, top: height / 2 - y / scale - side / 2, side }
}
