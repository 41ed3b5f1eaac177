/** Reading a list with the keys. */
import { MisplacedWord, PATIENCE_MS, type User } from '../user'

/** Nobody sees that a list goes on for less. */
const LEAST_WAY = 20

/** A pinned one would open the list of those. */
const LISTED_CARDS = '.home-scroller .memo-card:not(.is-editing, .pinned-stack *)'

/** Clicks a card and goes on with the keys, as far as they lead. */
export async function readOn(user: User): Promise<boolean> {
  const card = await user.find(LISTED_CARDS, { patience: 0 })
  if (!card) return false
  await user.click(card)
  for (const key of ['PageDown', 'PageDown', 'PageDown', 'End', 'PageUp', 'Home']) {
    const before = await user.page.run(lookAtList)
    // A click on a card may open something.
    if (!before || before.isCovered) return false
    const isUp = ['PageUp', 'Home'].includes(key)
    if ((isUp ? before.above : before.below) < LEAST_WAY) continue
    await user.page.press(key)
    const hasMoved = await user.waitFor(PATIENCE_MS, hasScrolledFrom, before.above)
    if (!hasMoved) throw new MisplacedWord(`${key} does nothing in a list that goes on`)
  }
  return true
}

// These run in the page.

function lookAtList() {
  const list = document.querySelector('.home-scroller')
  if (!list) return null
  const { left, top, width, height } = list.getBoundingClientRect()
  const isCovered =
    !list.contains(document.elementFromPoint(left + width / 2, top + height / 2)) ||
    !!document.activeElement?.matches('.editor-text')
  return { isCovered, above: list.scrollTop, below: list.scrollHeight - list.clientHeight - list.scrollTop }
}

const hasScrolledFrom = (above: number) =>
  Math.abs((document.querySelector('.home-scroller')?.scrollTop ?? above) - above) > 1
