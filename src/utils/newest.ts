/**
 * For requests that overtake one another: each begins with a call, and asks after its answer whether it is the newest still.
 *
 *     const isNewest = begin()
 *     const { data } = await ask()
 *     if (isNewest()) show(data)
 */
export function newestOnly() {
  let newest = 0
  return () => {
    const mine = ++newest
    return () => mine === newest
  }
}
