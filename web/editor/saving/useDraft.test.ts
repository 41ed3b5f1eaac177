// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope, type EffectScope, ref } from 'vue'
import { type DataLayer, type DraftRecord, type MemoFile, usePageData } from '@web/data'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createPageStore, pageStorage } from '@web/store'
import { useDraft } from './useDraft'

const KEY = 'draft:new'
const tea: MemoFile = { id: 0, name: 'tea.png', type: 'image/png' }

/** What the database holds. */
let kept: DraftRecord | undefined
let page: EffectScope
/** The storage as another window has it. */
let other: ReturnType<SimulatedBrowser['openWindow']>['storage']

beforeEach(() => {
  vi.useFakeTimers()
  kept = undefined
  const browser = new SimulatedBrowser()
  const window = browser.openWindow()
  other = browser.openWindow().storage
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
  const DBUtil = {
    getDraft: async () => kept,
    saveDraftFiles: async (key: string, files: MemoFile[]) => void (kept = { ...kept, key, files }),
  }
  usePageData({ DBUtil } as unknown as DataLayer)
})
afterEach(() => {
  page.stop()
  vi.useRealTimers()
})

/** An editor of new memos. */
function open() {
  page?.stop()
  return openBeside()
}
function openBeside(isNewMemo = true, more: Partial<Parameters<typeof useDraft>[0]> = {}) {
  page = effectScope()
  return page.run(() => {
    const text = ref<string | null>(null)
    const files = ref<MemoFile[]>([])
    const draft = useDraft({ key: KEY, isNewMemo, text: () => text.value, files: () => files.value, ...more })
    const write = (html: string) => {
      text.value = html
      draft.change()
    }
    return { ...draft, write, files }
  })!
}

/** What a new editor finds of texts that were sent. */
async function unsent(): Promise<string[] | undefined> {
  let texts: string[] | undefined
  open().restore(({ takeUnsent }) => (texts = takeUnsent()))
  await vi.runAllTimersAsync()
  return texts
}

test('a text that was sent is kept apart from the next one until it is a memo', async () => {
  const editor = open()
  // Too quick for a draft: it was pasted.
  const [first, second] = ['<p>first</p>', '<p>second</p>'].map((html) => {
    editor.write(html)
    const sent = editor.send(html)
    vi.setSystemTime(Date.now() + 1)
    return sent
  })
  editor.write('<p>next</p>')
  await vi.runAllTimersAsync()
  expect(pageStorage.get(KEY)).toBe('<p>next</p>')
  second!.end()
  const onDisk = new Map(pageStorage.keys().map((key) => [key, pageStorage.get(key)]))
  expect(await unsent()).toEqual(['<p>first</p>'])
  expect(await unsent()).toEqual([])

  // Killed right after it was stored.
  for (const [key, text] of onDisk) pageStorage.set(key, text)
  kept = { key: KEY, files: [], storedIds: ['another', first!.name!.id] }
  expect(await unsent()).toEqual([])
})

test('two tabs that are written in keep both texts', async () => {
  const texts = async (write: (html: string) => void, html: string) => {
    write(html)
    await vi.runAllTimersAsync()
  }
  const [one, other] = [openBeside(), openBeside()]
  await texts(one.write, '<p>half</p>')
  await texts(other.write, '<p>x</p>')
  await texts(one.write, '<p>half a thought</p>')
  await texts(other.write, '<p>xy</p>')
  expect(pageStorage.get(KEY)).toBe('<p>xy</p>')
  one.send('<p>half a thought</p>').end()
  expect(await unsent()).toEqual(['<p>xy</p>'])
})

test('of two editors of one memo, each keeps what is unsaved in it', async () => {
  const [one, other] = [openBeside(false), openBeside(false)]
  one.write('<p>half a thought</p>')
  await vi.runAllTimersAsync()
  other.write('<p>saved</p>')
  await vi.runAllTimersAsync()
  other.deleteDraft()
  await other.flush()
  expect(pageStorage.get(KEY)).toBeNull()
  await one.flush()
  expect(pageStorage.get(KEY)).toBe('<p>half a thought</p>')
})

test('an edit is written on in another window, and both know that text', async () => {
  const shown: string[] = []
  const isStored = vi.fn(async () => true)
  const editor = openBeside(false, { onWrittenElsewhere: (html) => shown.push(html), isStored })
  editor.write('<p>half</p>')
  await vi.runAllTimersAsync()
  other.setItem(KEY, '<p>half a thought</p>')
  await vi.runAllTimersAsync()
  expect(shown).toEqual(['<p>half a thought</p>'])
  expect(pageStorage.get(KEY)).toBe('<p>half a thought</p>')
  other.removeItem(KEY)
  await vi.runAllTimersAsync()
  expect([isStored.mock.calls.length, pageStorage.get(KEY)]).toEqual([1, null])
})

test('a draft that the host has handed to its editor is no text of another tab', async () => {
  pageStorage.set(KEY, '<p>half</p>')
  const editor = open()
  editor.read()
  editor.write('<p>half a thought</p>')
  await vi.runAllTimersAsync()
  expect(pageStorage.keys().filter((key) => key.startsWith(KEY))).toEqual([KEY])
})

test('files come back, beside those that were picked meanwhile', async () => {
  const first = open()
  first.files.value = [tea]
  await vi.runAllTimersAsync()
  const editor = open()
  editor.restore(({ files }) => editor.files.value.push(...files))
  editor.files.value = [{ ...tea, name: 'cake.png' }]
  await vi.runAllTimersAsync()
  expect(kept?.files.map(({ name }) => name)).toEqual(['cake.png', 'tea.png'])
})

test('only the very text that became a memo counts as stored', async () => {
  const isStored = async () => {
    const seen = vi.fn()
    const editor = open()
    editor.read()
    editor.restore(seen)
    await vi.runAllTimersAsync()
    return seen.mock.calls[0]?.[0].isStored
  }
  const editor = open()
  editor.write('<p>call B</p>')
  await vi.runAllTimersAsync()
  const disk = new Map(pageStorage.keys().map((key) => [key, pageStorage.get(key)]))
  editor.write('<p>call Ben</p>')
  await vi.runAllTimersAsync()
  const sent = editor.send('<p>call Ben</p>')
  kept = { key: KEY, files: [], storedIds: [sent.name!.id] }
  sent.end()
  editor.write('<p>call B</p>')
  await vi.runAllTimersAsync()
  expect(await isStored()).toBe(false)

  // The client was killed: what it wrote last did not reach the disk.
  for (const [key, text] of disk) pageStorage.set(key, text)
  expect(await isStored()).toBe(true)
})
