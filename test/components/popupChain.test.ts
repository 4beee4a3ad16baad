/*
 * Plays hosts of a popup chain and checks that popups come singly, in slot order, and that none is
 * lost. A small tab opens what the chain tells it to and reports each closing back, which moves
 * the chain on. It keeps a log of all that opened and a stack of what is open now. Scripted orders
 * come first, then pseudo-random ones for an ordinary and an urgent tab, and last a home tab with
 * three slots that open by themselves.
 */
import { expect, test } from 'vitest'
import { popupChain } from '@/composables/popupChain'

const CODES = ['coupon', 'coupon_code', 'passphrase']

/** A tab as most are, with so many of the server's popovers waiting in its last slot. `isUrgent`: as the home tab is. */
function tab(popovers = 0, isUrgent = false) {
  const opened: string[] = []
  const open: string[] = []
  const show = (slot: string, entry = '') => {
    opened.push(slot + entry)
    open.push(slot)
  }
  const chain = popupChain({
    slots: ['start', 'coupon', 'coupon_code', 'passphrase', 'ad'],
    first: 'coupon',
    restart: isUrgent ? {} : { coupon: 'start', coupon_code: 'coupon', passphrase: 'start' },
    isUrgent,
    open(slot, entry) {
      show(slot, ` ${entry}`)
      // A passphrase is taken from the chain as soon as it shows, while the two coupon slots stay
      // there until closed() is called.
      if (slot === 'passphrase') chain.take(slot)
    },
    tryOpen: {
      ad() {
        // False tells the chain that this slot has nothing to show. When it does open,
        // is_show_pop: false reports a popup on display, and the true sent by close() lets the
        // walk go on.
        if (!popovers) return false
        popovers--
        show('ad')
        chain.setNextPop({ cur_popup: nameless(), is_show_pop: false })
        return true
      },
    },
  })
  /** The user closes the popup. Some are closed by the host, some report by themselves. */
  function close() {
    const slot = open.pop()!
    if (slot.startsWith('coupon')) chain.closed(slot)
    else chain.setNextPop({ cur_popup: slot === 'ad' ? nameless() : chain.current(), is_show_pop: true })
  }
  // Declared after the functions that use it, which works because they call it only once a popup
  // opens or closes. An urgent tab names the current slot, an ordinary one sends an empty name.
  const nameless = () => (isUrgent ? chain.current() : '')
  return { chain, opened, open, close }
}

// P opens at once because nothing else is open. Its restart entry sends the walk back to 'start',
// so G is still reached although its slot lies before the passphrase.
test('popups come one at a time, in the order of their slots', () => {
  const { chain, opened, close } = tab(1)
  chain.enqueue('passphrase', 'P')
  chain.enqueue('coupon_code', 'G')
  chain.begin() // the tab shows again while one is open
  expect(opened).toEqual(['passphrase P'])
  close()
  expect(opened).toEqual(['passphrase P', 'coupon_code G'])
  close()
  close()
  chain.begin()
  expect(opened).toEqual(['passphrase P', 'coupon_code G', 'ad'])
})

test('a code that comes too late for its slot waits for the next showing; the newer takes its place', () => {
  const { chain, opened, close } = tab()
  chain.setNextPop({ cur_popup: 'coupon_code', is_show_pop: true }) // a walk that begins behind the coupons
  chain.enqueue('passphrase', 'P')
  chain.enqueue('coupon', 'old')
  chain.enqueue('coupon', 'new')
  close()
  chain.begin()
  close()
  chain.begin()
  expect(opened).toEqual(['passphrase P', 'coupon new'])
})

test.each([false, true])('in whatever order they come, each is shown once and never two together', (isUrgent) => {
  // Each seed gives a fixed order, so a failure can be repeated from the seed in its message. Seed
  // 1 first makes the dice 48271, which leaves 1 when divided by 3 and picks 'coupon_code'.
  for (let seed = 1; seed < 300; seed++) {
    const { chain, opened, open, close } = tab(seed % 3, isUrgent)
    let dice = seed
    const roll = (sides: number) => {
      dice = (dice * 48271) % 2147483647
      return dice % sides
    }
    let sent = 0
    for (let step = 0; step < 60; step++) {
      const slot = CODES[roll(3)]!
      // New codes come only in the first 40 steps; the last 20 empty the queue. A slot that still
      // waits gets no second code, since the newer would replace the older and the final count
      // would no longer match.
      if (step < 40 && roll(2) && !chain.isWaiting(slot)) chain.enqueue(slot, sent++)
      else if (open.length) close()
      else chain.begin()
      expect(open.length, `seed ${seed}`).toBeLessThan(2)
      // An urgent tab may not leave a code waiting while nothing is open; an ordinary one may,
      // until its next showing.
      if (isUrgent && !open.length) expect(CODES.filter(chain.isWaiting), `forgotten, seed ${seed}`).toEqual([])
    }
    expect(opened.filter((entry) => entry !== 'ad').length, `seed ${seed}`).toBe(sent)
  }
})

test('on the home tab, what comes in for a passed slot follows the popup that is open, and the walk then goes on', () => {
  const opened: string[] = []
  const waiting = new Set(['packet', 'reward', 'ad'])
  const chain = popupChain({
    slots: ['start', 'packet', 'coupon', 'reward', 'ad'],
    first: 'start',
    isUrgent: true,
    open: (slot, entry) => void opened.push(`${slot} ${entry}`),
    tryOpen: Object.fromEntries(
      ['packet', 'reward', 'ad'].map((slot) => [
        slot,
        () => {
          // Deleting answers whether the slot was waiting and uses it up, so a slot opens once for
          // each time it is added.
          if (!waiting.delete(slot)) return false
          opened.push(slot)
          chain.setNextPop({ cur_popup: chain.current(), is_show_pop: false })
          return true
        },
      ]),
    ),
  })
  const done = () => chain.setNextPop({ cur_popup: chain.current(), is_show_pop: true })
  chain.begin()
  done()
  done()
  chain.enqueue('coupon', 'A') // while the last one is open
  expect(opened).toEqual(['packet', 'reward', 'ad'])
  // The ad slot is filled again while its popup is still open. Closing it leads to the coupon
  // first, and the walk that follows finds the ad a second time.
  waiting.add('ad')
  done()
  chain.closed('coupon')
  expect(opened).toEqual(['packet', 'reward', 'ad', 'coupon A', 'ad'])
})
