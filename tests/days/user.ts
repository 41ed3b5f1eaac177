/**
 * A user at the pages: sees what can be seen, clicks what can be clicked, and types with real keys. What they do with
 * that stands in `acts/`, by subject.
 */
import { until } from '../support/processes'
import type { Diary } from './diary'
import type { Device, UserPage } from './engine'
import { picturesIn, wordsIn } from './words'

/** A word did not appear where it was typed. Nobody goes on after that. */
export class MisplacedWord extends Error {}

/** Something in the page that a click would reach. */
export interface Sight {
  x: number
  y: number
  text: string
  /** The memo that it belongs to. */
  slug: string | null
}

export interface SearchOptions {
  /** The whole text. What has one is scrolled into sight. */
  text?: string
  /** Which one of those that match, counted from the top, and from there again where there are fewer. */
  place?: number
  patience?: number
}

export const EDITORS = '.editor-text, .agent-composer-input'
/** How long a user waits for what they have asked for. */
export const PATIENCE_MS = 5000
/** How long they look for what is there or isn't. */
export const LOOK_MS = 700
/** How long a word may take until it stands there, on a busy machine. */
export const TYPING_MS = 20_000
const POLL_MS = 60

export class User {
  /** The words that stand in the editor in which the user believes to write; null when they write nowhere. */
  written: string[] | null = null
  /** The memo whose editor was opened last. */
  edited: string | null = null

  constructor(
    readonly device: Device,
    readonly diary: Diary,
    /** Those that stand in live memos now. */
    private readonly liveWords: () => Promise<string[]>,
  ) {}

  get page(): UserPage {
    return this.device.page
  }

  // --- Looking

  /** Asks the page until the answer is true-ish; null when it never is. A page that is just loading says nothing. */
  async waitFor<Args extends readonly unknown[], Answer>(
    patience: number,
    script: (...args: Args) => Answer,
    ...args: Args
  ): Promise<NonNullable<Awaited<Answer>> | null> {
    const ask = () => this.page.run(script, ...args).catch(() => null)
    return until('something in the page', ask, patience, POLL_MS).catch(() => null)
  }

  /** What matches and would be hit by a click, once there is something. */
  find(
    selector: string,
    { text, place = 0, patience = PATIENCE_MS }: SearchOptions = {},
  ): Promise<Sight | null> {
    return this.waitFor(patience, lookFor, selector, text ?? null, place)
  }

  isThere = (selector: string) =>
    this.page.run((selector) => document.querySelector(selector) !== null, selector)

  /** The texts of all that matches, in sight or not. */
  texts = (selector: string) =>
    this.page.run(
      (selector) => [...document.querySelectorAll<HTMLElement>(selector)].map(({ innerText }) => innerText),
      selector,
    )

  async click(sight: Sight | null): Promise<boolean> {
    if (sight) await this.page.click(sight.x, sight.y)
    return !!sight
  }

  /** Clicks what matches, once it is there. */
  async press(selector: string, options?: SearchOptions): Promise<boolean> {
    return this.click(await this.find(selector, options))
  }

  seesMemos = async () =>
    !!(await this.waitFor(TYPING_MS, () => document.querySelector('.memo-card') !== null))

  // --- Writing

  async beginWriting(editor: Sight | null): Promise<boolean> {
    return (await this.click(editor)) && this.goOnWriting()
  }

  /** Waits for the caret and puts it behind the text, so that no word is written into another. */
  async goOnWriting(isElsewhere = false): Promise<boolean> {
    const found = await this.waitFor(PATIENCE_MS, lookAtCaret, EDITORS, isElsewhere)
    if (!found) return false
    await this.page.press('Control+End')
    this.written = wordsIn(found.text)
    return true
  }

  /** What stands in the editor that has the caret. */
  textAtCaret = () => this.page.run(lookAtCaret, EDITORS, false)

  async type(word: string): Promise<boolean> {
    if (!this.written && !(await this.beginWriting(await this.find(EDITORS)))) return false
    const written = this.written!
    // Nobody goes on writing in what has left the window.
    if (!(await this.waitFor(TYPING_MS, isCaretInSight)))
      throw new MisplacedWord(`The editor with "${written.join(' ')}" has left the window, or lost the caret`)
    this.diary.typed.add(word)
    const expected = [...written, word]
    await this.page.type(` ${word}`)
    if (!(await this.waitFor(TYPING_MS, hasWordsAtCaret, EDITORS, expected))) {
      const text = (await this.textAtCaret())?.text
      const place = text === undefined ? 'in no editor' : `in an editor with "${text.trim()}"`
      throw new MisplacedWord(
        `${word} was typed behind "${written.join(' ')}", and the caret stands ${place}`,
      )
    }
    this.written = expected
    return true
  }

  /** Sends what stands in the editor that has the caret. */
  async send(): Promise<boolean> {
    const editor = await this.textAtCaret()
    await this.page.press('Control+Enter')
    this.written = null
    return !!editor
  }

  // --- Giving up

  /** What is live is not given up, even where a card in the recycle bin says so. */
  async erase(words: readonly string[]): Promise<void> {
    const live = await this.liveWords()
    this.diary.erase(words.filter((word) => !live.includes(word)))
  }

  /** The words of unfinished texts about a memo, and all pictures that it has. */
  async wordsBegunAbout(slug: string): Promise<string[]> {
    const { texts, files } = await this.page.run(begunAbout, slug)
    return [...wordsIn(texts), ...picturesIn(files)]
  }
}

// These run in the page.

async function lookFor(selector: string, text: string | null, place: number): Promise<Sight | null> {
  const look = () => {
    const found: { element: HTMLElement; x: number; y: number }[] = []
    for (const element of document.querySelectorAll<HTMLElement>(selector)) {
      if (text !== null && element.innerText.trim() !== text) continue
      if (text !== null) element.scrollIntoView({ block: 'nearest' })
      const { left, top, width, height } = element.getBoundingClientRect()
      const x = left + Math.min(width / 2, 300)
      const y = Math.max(top, 0) + Math.min(height, 40) / 2
      if (element.contains(document.elementFromPoint(x, y))) found.push({ element, x, y })
    }
    return found[place % found.length]
  }
  const before = look()
  if (!before) return null
  // Nobody hits what still moves.
  await new Promise((resolve) => setTimeout(resolve, 30))
  const now = look()
  if (now?.element !== before.element || now.x !== before.x || now.y !== before.y) return null
  const slug = now.element.closest<HTMLElement>('[data-slug]')?.dataset.slug ?? null
  return { x: now.x, y: now.y, text: now.element.innerText, slug }
}

function lookAtCaret(editors: string, isElsewhere: boolean): { text: string; isAboveList: boolean } | null {
  const editor = document.activeElement?.closest<HTMLElement>(editors)
  if (!editor) return null
  const isAboveList = !!editor.closest('.memo-list-editor')
  return isElsewhere && isAboveList ? null : { text: editor.innerText, isAboveList }
}

export function hasWordsAtCaret(editors: string, words: readonly string[]): boolean {
  const text = document.activeElement?.closest<HTMLElement>(editors)?.innerText
  return text !== undefined && words.every((word) => text.includes(word))
}

function isCaretInSight(): boolean {
  const editor = document.activeElement
  if (!editor || editor === document.body) return false
  const { top, bottom } = editor.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}

/** The files of a memo, and all of the drafts about it. */
async function begunAbout(slug: string): Promise<{ texts: string; files: { size?: number }[] }> {
  const opening = indexedDB.open('kovra')
  await new Promise((resolve) => (opening.onsuccess = resolve))
  const reading = opening.result.transaction(['memos', 'drafts'])
  const memos = reading.objectStore('memos').index('slug').getAll(slug)
  const drafts = reading.objectStore('drafts').getAll()
  await new Promise((resolve) => (reading.oncomplete = resolve))
  opening.result.close()
  // A draft from before the service knew the memo has the name that the memo had then.
  const names = [slug, ...memos.result.flatMap(({ fake_slug }) => fake_slug ?? [])]
  const isAbout = (place = '') => names.some((name) => place.includes(`:${name}`))
  const texts = Object.entries(localStorage).flatMap(([place, text]) => (isAbout(place) ? text : []))
  const own = drafts.result.filter(({ of }: { of?: string }) => isAbout(of))
  return { texts: texts.join(' '), files: [...memos.result, ...own].flatMap(({ files }) => files ?? []) }
}

/** A picture is as many points wider than a hundred as its file has further bytes. */
export const picturesInEditors = (leastBytes: number) =>
  [...document.querySelectorAll<HTMLImageElement>('.editor-image-sort-item img')]
    .filter(({ naturalWidth }) => naturalWidth >= 100)
    .map(({ naturalWidth }) => ({ size: naturalWidth - 100 + leastBytes }))
