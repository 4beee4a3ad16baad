/**
 * Draws a random code of four signs on a canvas and compares it with what the user types.
 * `refresh` replaces the code and redraws it in one go, and the constructor calls it, so a code
 * exists from the start.
 */
const SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789' // none that looks like another
const LENGTH = 4

/** A picture code that is drawn and checked on the phone alone; it keeps robots away, nothing more. */
export class Mcaptcha {
  #code = ''

  constructor(private readonly canvas: HTMLCanvasElement) {
    this.refresh()
  }

  refresh(): void {
    this.#code = Array.from({ length: LENGTH }, () => SIGNS[Math.floor(Math.random() * SIGNS.length)]).join('')
    this.#draw()
  }

  /**
   * Blanks around the input and its case don't matter: ' ab3k ' matches AB3K. A wrong try keeps
   * the same code until `refresh` is called.
   */
  validate(typed: string): boolean {
    return typed.trim().toUpperCase() === this.#code
  }

  #draw() {
    const { canvas } = this
    const { width, height } = canvas
    const pen = canvas.getContext('2d')
    if (!pen) return
    const colour = () => `hsl(${Math.random() * 360} 55% 38%)`
    const place = () => [Math.random() * width, Math.random() * height] as const
    pen.fillStyle = '#eef3f4'
    pen.fillRect(0, 0, width, height)
    pen.font = `700 ${height * 0.66}px sans-serif`
    pen.textAlign = 'center'
    pen.textBaseline = 'middle'
    for (const [at, sign] of [...this.#code].entries()) {
      pen.save()
      // Centres each sign in its own quarter: on a canvas 120 wide the first stands at 15, the
      // second at 45.
      pen.translate(((at + 0.5) * width) / LENGTH, height / 2)
      pen.rotate((Math.random() - 0.5) * 0.7)
      pen.fillStyle = colour()
      pen.fillText(sign, 0, 0)
      pen.restore()
    }
    for (let count = 0; count < 4; count++) {
      pen.strokeStyle = colour()
      pen.beginPath()
      pen.moveTo(...place())
      pen.lineTo(...place())
      pen.stroke()
    }
  }
}
