/** What a writer does with the text at the caret, and goes on writing. Everything that stood there must stand there again. */
import { EDITORS, hasWordsAtCaret, MisplacedWord, TYPING_MS, type User } from '../user'

const EDITS_TAKEN_BACK = 3

async function expectWords(user: User, act: string): Promise<boolean> {
  await user.page.press('Control+End')
  const words = user.written!
  if (await user.waitFor(TYPING_MS, hasWordsAtCaret, EDITORS, words)) return true
  const text = (await user.textAtCaret())?.text
  throw new MisplacedWord(
    `${act} leaves "${text?.trim() ?? 'no editor'}" of what was written: "${words.join(' ')}"`,
  )
}

/** Only where the user writes. */
const atCaret = (act: string, play: (user: User) => Promise<void>) => async (user: User) => {
  if (!user.written || !(await user.textAtCaret())) return false
  await play(user)
  return expectWords(user, act)
}

export const TEXT_ACTS = {
  'undo-and-redo': atCaret('Undoing and redoing', async (user) => {
    await user.page.press(...Array<string>(EDITS_TAKEN_BACK).fill('Control+z'))
    await user.page.press(...Array<string>(EDITS_TAKEN_BACK).fill('Control+Shift+z'))
  }),
  'cut-and-paste': atCaret('Cutting and pasting', async (user) => {
    await user.page.press('Control+a', 'Control+x', 'Control+v')
  }),
  'add-picture': atCaret('Pasting a picture', async (user) => {
    await user.page.run(pastePicture)
  }),
}

/** Runs in the page. As when a part of the screen was copied. */
async function pastePicture(): Promise<void> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 60, height: 40 })
  canvas.getContext('2d')!.fillRect(10, 10, 30, 20)
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve))
  const clipboardData = new DataTransfer()
  clipboardData.items.add(new File([picture!], 'screen.png', { type: 'image/png' }))
  document.activeElement?.dispatchEvent(
    new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
  )
}
