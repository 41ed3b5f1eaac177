/** What a user does with the mouse in an editor. */
import { EDITORS, LOOK_MS, MisplacedWord, type User } from '../user'
import { wordsIn } from '../words'

/** A hand needs so long for each little way. What is dropped sooner than a page can answer is not taken. */
const MOVING_MS = 60

interface Place {
  left: number
  right: number
  y: number
}

/** Takes the last word to the front of the first one. */
export async function dragWord(user: User): Promise<boolean> {
  const { page } = user
  const text = (await user.textAtCaret())?.text ?? ''
  const words = wordsIn(text)
  const places = words.length > 1 && (await page.run(placesOf, EDITORS, [words[0]!, words.at(-1)!]))
  if (!places) return false
  const [first, last] = places as [Place, Place]
  await page.point(last.left + 1, last.y)
  await page.pressMouse()
  await page.movePointer(last.right, last.y)
  await page.releaseMouse()

  const from = (last.left + last.right) / 2
  await page.point(from, last.y)
  await page.pressMouse()
  // A drag begins when the pointer has gone a little way.
  for (const part of [0.05, 0.1, 0.2, 0.4, 0.6, 0.8, 0.9, 1, 1]) {
    await page.movePointer(from + (first.left - from) * part, last.y + (first.y - last.y) * part)
    await new Promise((resolve) => setTimeout(resolve, MOVING_MS))
  }
  await page.releaseMouse()
  const now = await user.waitFor(LOOK_MS, readOther, EDITORS, text)
  if (now !== null && words.some((word) => now.split(word).length !== 2))
    throw new MisplacedWord(`${words.at(-1)} was dragged, and "${text.trim()}" became "${now.trim()}"`)
  // It is no fault when the drag has not begun: a busy machine takes it for a click.
  await page.press('Control+End')
  return now !== null
}

// These run in the page.

/** Null when one of the words can't be reached. */
function placesOf(editors: string, words: readonly string[]): Place[] | null {
  const editor = document.activeElement?.closest(editors)
  if (!editor) return null
  const range = document.createRange()
  const places = words.map((word) => {
    const texts = document.createTreeWalker(editor, NodeFilter.SHOW_TEXT)
    for (let node; (node = texts.nextNode());) {
      const start = node.nodeValue!.indexOf(word)
      if (start < 0) continue
      range.setStart(node, start)
      range.setEnd(node, start + word.length)
      const { left, right, top, height } = range.getBoundingClientRect()
      const y = top + height / 2
      if (editor.contains(document.elementFromPoint((left + right) / 2, y))) return { left, right, y }
    }
    return null
  })
  return places.every((place) => place !== null) ? places : null
}

/** The text at the caret, once it is another one. */
function readOther(editors: string, former: string): string | null {
  const text = document.activeElement?.closest<HTMLElement>(editors)?.innerText ?? former
  return text === former ? null : text
}
