// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope, type EffectScope, ref } from 'vue'
import { type DataLayer, type DraftFiles, type DraftName, usePageData } from '@web/data'
import { createServices, environment, eventBus, usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createPageStore, pageStorage } from '@web/store'
import { useDraft } from './useDraft'

const NEW = 'draft:new'
const EDIT = 'draft:edit:roses'
const tea = { id: 0, uid: 'tea', name: 'tea.png', type: 'image/png' }
const cake = { ...tea, uid: 'cake', name: 'cake.png' }

/** What the database holds. */
let rows: Map<string, DraftFiles & { of: string }>
let over: string[]
/** An import keeps the database from answering. */
let isBusy: boolean
let scopes: EffectScope[]

beforeEach(() => {
  vi.useFakeTimers()
  rows = new Map()
  over = []
  isBusy = false
  scopes = []
  const window = new SimulatedBrowser().openWindow({
    clock: { ...globalThis, now: () => Date.now() } as never,
  })
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
  const tell = () => eventBus.emit('drafts-changed')
  const DBUtil = {
    async getDrafts(key: string) {
      if (isBusy) await new Promise(() => {})
      return { over: [...over], files: new Map([...rows].filter(([, row]) => row.of === key)) }
    },
    async saveDraftFiles({ key, id }: DraftName, files: DraftFiles) {
      if (over.includes(id)) return
      rows.set(id, { ...files, of: key })
      tell()
    },
    async endDraft({ id }: DraftName) {
      over.push(id)
      rows.delete(id)
      tell()
    },
  }
  usePageData({ DBUtil } as unknown as DataLayer)
})
afterEach(() => {
  scopes.forEach((scope) => scope.stop())
  vi.useRealTimers()
})

/** With an empty local storage. All editors that were open are gone. */
function startClient() {
  scopes.forEach((scope) => scope.stop())
  const window = new SimulatedBrowser().openWindow()
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
}

/** An editor, with what it shows. */
function open(key = NEW) {
  const scope = effectScope()
  scopes.push(scope)
  return scope.run(() => {
    const text = ref<string | null>(null)
    const files = ref([] as (typeof tea)[])
    const onStored = vi.fn()
    const draft = useDraft({
      key,
      isNewMemo: key === NEW,
      text: () => text.value ?? (files.value.length ? '' : null),
      files: () => ({ files: files.value, removed: [] }),
      show: (shown) => (text.value = shown.text),
      showFiles: (shown) => (files.value = shown.files as (typeof tea)[]),
      addFiles: (added) => files.value.push(...(added.files as (typeof tea)[])),
      onStored,
      onOver() {
        text.value = null
        files.value = []
      },
    })
    text.value = draft.open()?.text ?? null
    void draft.restore()
    const write = async (html: string | null) => {
      text.value = html
      draft.change()
      await vi.advanceTimersByTimeAsync(200)
    }
    return { ...draft, text, files, onStored, write, close: () => scope.stop() }
  })!
}
type Editor = ReturnType<typeof open>

const shownIn = ({ text, files }: Editor) => [text.value, files.value.map(({ name }) => name).join()]

/** What the next editor finds. */
async function left(): Promise<string[]> {
  const editor = open()
  const shown = editor.text.value ?? []
  await vi.advanceTimersByTimeAsync(200)
  const taken = await editor.takeLeft()
  taken?.taken()
  await vi.advanceTimersByTimeAsync(200)
  editor.close()
  return [...(taken?.texts ?? []), shown].flat()
}

/** Afterwards local storage is as old as that, and the database is not. */
function cutPower(onDisk: Map<string, string | null>) {
  startClient()
  for (const [key, text] of onDisk) pageStorage.set(key, text)
}
const disk = () => new Map(pageStorage.keys().map((key) => [key, pageStorage.get(key)]))

test('a text that is being stored is no draft any more, and comes back where its window closed before the end', async () => {
  const editor = open()
  await editor.write('<p>tea</p>')
  const stored = editor.send('<p>tea</p>')
  // Too quick for a draft: it was pasted.
  editor.send('<p>cake</p>')
  const onDisk = disk()
  await editor.write('<p>next</p>')
  expect(await left()).toEqual(['<p>next</p>'])
  over.push(stored.name!.id)
  cutPower(onDisk)
  expect(await left()).toEqual(['<p>cake</p>'])
  expect(await left()).toEqual([])
})

test('two new memos that are begun in two editors stay two, each with its pictures', async () => {
  const [one, other] = [open(), open()]
  one.files.value = [tea]
  other.files.value = [cake]
  await one.write('<p>one</p>')
  await other.write('<p>other</p>')
  const sent = one.send('<p>one</p>')
  one.files.value = []
  over.push(sent.name!.id)
  sent.end('stored')
  await vi.advanceTimersByTimeAsync(200)
  expect(shownIn(other)).toEqual(['<p>other</p>', 'cake.png'])
  other.close()
  const next = open()
  await vi.advanceTimersByTimeAsync(200)
  expect(shownIn(next)).toEqual(['<p>other</p>', 'cake.png'])
})

test('editors of one memo show one text with its pictures, and none writes over what is newer in another', async () => {
  const [one, other] = [open(EDIT), open(EDIT)]
  await one.write('<p>half</p>')
  one.files.value = [tea]
  await vi.advanceTimersByTimeAsync(200)
  expect(shownIn(other)).toEqual(['<p>half</p>', 'tea.png'])
  // The upload ends while the user goes on in the other editor.
  one.files.value = [{ ...tea, id: 5 }]
  await vi.advanceTimersByTimeAsync(50)
  await other.write('<p>half a thought</p>')
  for (const editor of [one, other]) expect(shownIn(editor)).toEqual(['<p>half a thought</p>', 'tea.png'])
  expect(other.files.value[0]!.id).toBe(5)

  over.push(one.store()!.id)
  one.text.value = null
  one.files.value = []
  one.stored()
  await vi.advanceTimersByTimeAsync(200)
  expect([shownIn(other), [...disk().keys()]]).toEqual([[null, ''], []])
})

test('who opens an edit again while its former editor still stores it goes on over what that one has stored', async () => {
  const editor = open(EDIT)
  await editor.write('<p>half</p>')
  const { id } = editor.store()!
  editor.close()
  const next = open(EDIT)
  await next.write('<p>half a thought</p>')
  over.push(id)
  editor.stored()
  await next.catchUp()
  expect(next.onStored).toHaveBeenCalledWith('<p>half</p>')
})

test('what is written while an edit is being stored outlasts a power cut', async () => {
  const editor = open(EDIT)
  await editor.write('<p>half</p>')
  const name = editor.store()!
  const before = disk()
  await editor.write('<p>half a thought</p>')
  const after = disk()
  over.push(name.id)
  const kept = []
  for (const onDisk of [before, after]) {
    cutPower(onDisk)
    const next = open(EDIT)
    await vi.advanceTimersByTimeAsync(200)
    kept.push(next.text.value)
  }
  expect(kept).toEqual([null, '<p>half a thought</p>'])
})

test('what is written on, where the client was killed while an edit was being stored, keeps the pictures', async () => {
  const editor = open(EDIT)
  editor.files.value = [tea]
  await editor.write('<p>half</p>')
  editor.store()
  cutPower(disk())
  const next = open(EDIT)
  next.text.value = '<p>half a thought</p>'
  next.change()
  await next.flush()
  await vi.advanceTimersByTimeAsync(200)
  next.close()
  const last = open(EDIT)
  await vi.advanceTimersByTimeAsync(200)
  expect(shownIn(last)).toEqual(['<p>half a thought</p>', 'tea.png'])
})

test('words stay in their editor while local storage is full, and are kept once it has room', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const editor = open(EDIT)
  await editor.write('<p>half</p>')
  const full = vi.spyOn(environment.storage, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  for (const text of ['<p>half a</p>', '<p>half a thought</p>']) {
    await editor.write(text)
    expect(editor.text.value).toBe(text)
  }
  full.mockRestore()
  await editor.write('<p>half a thought more</p>')
  editor.close()
  expect(open(EDIT).text.value).toBe('<p>half a thought more</p>')
})

test('pictures come back that an earlier version has kept after this one had taken over others', async () => {
  rows.set(NEW, { files: [tea], of: NEW })
  over.push(NEW)
  expect((await open().takeLeft())?.files).toMatchObject([{ files: [tea] }])
})

test('pictures come back beside those that were picked meanwhile', async () => {
  const first = open()
  first.files.value = [tea]
  await vi.advanceTimersByTimeAsync(200)
  first.close()
  const editor = open()
  editor.files.value = [cake]
  await vi.advanceTimersByTimeAsync(200)
  expect([...rows.values()].map(({ files }) => files.map(({ name }) => name))).toEqual([
    ['cake.png', 'tea.png'],
  ])
})

test.each([
  ['pasted and sent at once', 0],
  ['written', 200],
])('a text that was %s does not wait for a busy database before it is stored', async (_how, milliseconds) => {
  isBusy = true
  for (const key of [NEW, EDIT]) {
    const editor = open(key)
    editor.text.value = '<p>tea</p>'
    editor.change()
    await vi.advanceTimersByTimeAsync(milliseconds)
    const stored = vi.fn()
    void editor.whenRestored().then(stored)
    await vi.advanceTimersByTimeAsync(0)
    expect(stored).toHaveBeenCalled()
  }
})

test('a file that comes after its editor was closed belongs to the draft, unless that was discarded', async () => {
  const editor = open(EDIT)
  await editor.write('<p>tea</p>')
  editor.close()
  editor.files.value = [cake]
  await editor.addLate()
  isBusy = true
  const send = vi.fn()
  void open(EDIT).whenRestored().then(send)
  await vi.advanceTimersByTimeAsync(200)
  expect(send).not.toHaveBeenCalled()

  pageStorage.remove(EDIT)
  rows.clear()
  await editor.addLate()
  expect([disk().size, rows.size]).toEqual([0, 0])
})
