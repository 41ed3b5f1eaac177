/** What a writer does with the text at the caret, and goes on writing. Everything that stood there must stand there again. */
import { EDITORS, hasWordsAtCaret, MisplacedWord, type Sight, TYPING_MS, type User } from '../user'
import { LEAST_PICTURE_BYTES, pictureOf } from '../words'
import { CARD_ACTS } from './cards'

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
}

/**
 * Puts in a picture, which must show beside the text: pasted, or chosen as a file where the desktop alone knows what is
 * pasted.
 */
export async function addPicture(user: User, number: number): Promise<boolean> {
  if (!user.written || !(await user.page.run(canHavePictures))) return false
  user.diary.typed.add(pictureOf(number))
  await user.page.run(putPictureIn, number, LEAST_PICTURE_BYTES, !user.device.desktop)
  if (!(await user.waitFor(TYPING_MS, showsPicture, number)))
    throw new MisplacedWord(`${pictureOf(number)} was put in, and does not show`)
  return expectWords(user, 'Putting in a picture')
}

/**
 * Goes on with the same text in the other window, where all of it must stand. The editor in the first one stays open.
 */
export async function goOnBeside(user: User): Promise<boolean> {
  const { written, device } = user
  const slug = written && (await user.page.run(memoAtCaret))
  if (!slug) return false
  user.written = null
  await device.changePage(slug)
  await user.seesMemos()
  const card = await user.find(`.memo-card[data-slug="${slug}"]`)
  if (!card || !(await editThere(user, card))) return false
  if (!(await user.waitFor(TYPING_MS, hasWordsAtCaret, EDITORS, written)))
    throw new MisplacedWord(`"${written.join(' ')}" does not stand in the other window`)
  return true
}

async function editThere(user: User, card: Sight): Promise<boolean> {
  const isOpen = await user.isThere(`[data-slug="${card.slug}"] .editor-text`)
  if (!isOpen) return CARD_ACTS.edit.play(user, card)
  return user.beginWriting(await user.find(`[data-slug="${card.slug}"] .editor-text`))
}

// These run in the page.

/** Questions to the agent have none. */
const canHavePictures = () => !!document.activeElement?.closest('.editor')

/** The live memo in which the user writes. Another device may have deleted it. */
async function memoAtCaret(): Promise<string | undefined> {
  const card = document.activeElement?.closest('.editor')?.closest<HTMLElement>('.memo-card[data-slug]')
  const slug = card?.dataset.slug
  if (!slug) return undefined
  const opening = indexedDB.open('kovra')
  await new Promise((resolve) => (opening.onsuccess = resolve))
  const reading = opening.result.transaction('memos').objectStore('memos').index('slug').get(slug)
  await new Promise((resolve) => (reading.onsuccess = resolve))
  opening.result.close()
  return reading.result && !reading.result.deleted_at_long ? slug : undefined
}

const showsPicture = (number: number) =>
  [...document.querySelectorAll<HTMLImageElement>('.editor-image-sort-item img')].some(
    ({ naturalWidth }) => naturalWidth === 100 + number,
  )

/** It is a GIF, which nobody makes smaller, with a comment as long as its number. */
function putPictureIn(number: number, leastBytes: number, isPasted: boolean): void {
  const [width, height] = [100 + number, 10]
  const head = [...'GIF89a'].map((sign) => sign.charCodeAt(0))
  const screen = [width % 256, width >> 8, height, 0, 0x80, 0, 0, 0, 0, 0, 255, 255, 255]
  const frame = [0x2c, 0, 0, 0, 0, 1, 0, 1, 0, 0, 2, 2, 0x44, 1, 0, 0x3b]
  const comment = [0x21, 0xfe, number + 1, ...Array<number>(number + 1).fill(65), 0]
  const bytes = new Uint8Array([...head, ...screen, ...comment, ...frame])
  if (bytes.length !== leastBytes + number) throw new Error(`A picture has ${bytes.length} bytes`)
  const clipboardData = new DataTransfer()
  clipboardData.items.add(new File([bytes], 'screen.gif', { type: 'image/gif' }))
  const text = document.activeElement!
  if (isPasted)
    text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  else {
    const picker = text.closest('.editor')!.querySelector<HTMLInputElement>('input[type=file]')!
    picker.files = clipboardData.files
    picker.dispatchEvent(new Event('change'))
  }
}
