const REST = 500 // ms

let touchedAt = performance.now()
const touched = () => {
  touchedAt = performance.now()
}
for (const event of ['touchstart', 'touchmove', 'touchend', 'wheel']) {
  addEventListener(event, touched, { passive: true, capture: true })
}

/** For work that nobody waits for: runs once the finger has rested for a while and the processor has nothing to do. */
export function atRest(run: () => void): void {
  const left = touchedAt + REST - performance.now()
  if (left > 0) setTimeout(atRest, left, run)
  else if ('requestIdleCallback' in globalThis) requestIdleCallback(run, { timeout: REST })
  else run()
}
