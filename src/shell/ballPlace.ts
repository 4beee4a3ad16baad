/** Where the ball lies: at one edge, never below 85 % of the height. Lengths are in px. */
export interface Place {
  side: 'left' | 'right'
  top: number
}

export const unitOf = (width: number) => 0.13 * width

export function dock(x: number, y: number, width: number, height: number): Place {
  const top = y - unitOf(width) / 2
  return { side: x / width > 0.5 ? 'right' : 'left', top: top >= 0 && top <= 0.85 * height ? top : height / 2 }
}
