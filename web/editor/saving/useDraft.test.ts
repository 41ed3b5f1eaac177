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

beforeEach(() => {
  vi.useFakeTimers()
  kept = undefined
  const window = new SimulatedBrowser().openWindow()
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
  page = effectScope()
  return page.run(() => {
    const text = ref<string | null>(null)
    const files = ref<MemoFile[]>([])
    const draft = useDraft({ key: KEY, isNewMemo: true, text: () => text.value, files: () => files.value })
    const write = (html: string) => {
      text.value = html
      draft.change()
    }
    return { ...draft, write, files }
  })!
}

test('the next memo is kept too when the last one was sent right after a key', async () => {
  const editor = open()
  editor.write('<p>first</p>')
  editor.deleteDraft()
  editor.write('<p>second</p>')
  await vi.runAllTimersAsync()
  expect(pageStorage.get(KEY)).toBe('<p>second</p>')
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
  kept = { key: KEY, files: [], storedId: editor.name()!.id }
  editor.deleteDraft()
  editor.write('<p>call B</p>')
  await vi.runAllTimersAsync()
  expect(await isStored()).toBe(false)

  // The client was killed: what it wrote last did not reach the disk.
  for (const [key, text] of disk) pageStorage.set(key, text)
  expect(await isStored()).toBe(true)
})
