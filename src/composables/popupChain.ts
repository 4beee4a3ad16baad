/** What a chain popup tells: that it has opened, or (`is_show_pop`) that it is done and the next may come. */
export interface PopupReport {
  cur_popup: string
  is_show_pop: boolean
}

export interface ChainSettings {
  /** The slots in their order; the first is where a walk from the beginning starts and never holds anything. */
  slots: readonly string[]
  /** The slot at which the first walk counts as begun. */
  first: string
  /** From which slot a walk begins when something new waits in this one. */
  restart?: Record<string, string>
  /** Opens the popup of a slot in which something waits. */
  open: (slot: string, entry: unknown) => void
  /** For slots that know by themselves whether they have something: opens it and says so. */
  tryOpen: Record<string, () => boolean>
  /** What comes in for a slot that the walk has reached follows the popup that is open; else it waits for the next walk. */
  isUrgent?: boolean
  /** A walk that arrives at the first slot goes on to the second instead of ending. */
  walksOn?: boolean
}

/**
 * Shows the start-up popups of a tab one at a time, in the order of their slots. What comes in while one is open waits: for
 * that one's end where it `isUrgent`, else its slot gets a second place in front of the walk's, so that the next walk finds it.
 */
export function popupChain({ slots, first, restart = {}, open, tryOpen, isUrgent, walksOn }: ChainSettings) {
  const places = [...slots]
  const waiting = new Map<string, unknown>()
  let current = first
  let free = true

  function show(slot: string) {
    free = false
    open(slot, waiting.get(slot))
  }

  function setNextPop({ cur_popup, is_show_pop }: PopupReport) {
    free = is_show_pop
    if (!free) return
    const reached = isUrgent && slots.slice(1, slots.indexOf(cur_popup) + 1).find((slot) => waiting.has(slot))
    if (reached) return show(reached)
    const next = places[places.indexOf(cur_popup) + 1]
    if (!next) return
    current = next
    if (next === slots[0]) {
      if (walksOn) setNextPop({ cur_popup: next, is_show_pop: true })
      return
    }
    for (const slot of slots.slice(slots.indexOf(next))) {
      if (waiting.has(slot)) return show(slot)
      if (tryOpen[slot]?.()) return
    }
  }

  return {
    setNextPop,
    isWaiting: (slot: string) => waiting.has(slot),
    current: () => current,
    /** After the tab has shown. */
    begin: () => free && setNextPop({ cur_popup: slots[0]!, is_show_pop: true }),
    /** A new entry takes the place of an older one of its slot. */
    enqueue(slot: string, entry: unknown) {
      waiting.set(slot, entry)
      if (free) return setNextPop({ cur_popup: restart[slot] ?? slots[0]!, is_show_pop: true })
      const passed = places.indexOf(slot) < places.indexOf(current)
      if (!isUrgent && passed && places.indexOf(slot) === places.lastIndexOf(slot)) {
        places.splice(places.indexOf(current), 0, slot)
      }
    },
    take(slot: string) {
      waiting.delete(slot)
    },
    /** The host has closed the popup of a slot; the walk goes on. */
    closed(slot: string) {
      waiting.delete(slot)
      const copy = places.lastIndexOf(current)
      if (copy !== places.indexOf(current)) {
        places.splice(copy, 1)
        current = places[copy - 1]!
      }
      setNextPop({ cur_popup: current, is_show_pop: true })
    },
  }
}
