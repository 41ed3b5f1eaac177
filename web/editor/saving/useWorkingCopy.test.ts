// @vitest-environment jsdom
/** Two editors of one memo, on a real database. */
import type { Editor } from '@tiptap/core'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, effectScope, shallowRef } from 'vue'
import { DBUtil, type MemoRecord, usePageData } from '@web/data'
import { openDataLayer } from '@web/data/testing/dataLayer'
import { usePageServices } from '@web/services'
import { createPageStore, useRootStore, writeDraft } from '@web/store'
import { useAttachments } from '../attachments/useAttachments'
import { createEngine } from '../engine/createEngine'
import { storeSent } from './draftsOfDeleted'
import type { MemoSource } from './memoSource'
import { holdText } from './openEditors'
import { useSaving } from './useSaving'
import { useWorkingCopy } from './useWorkingCopy'

// Pictures go through unprepared, so the file that is added is the one that is stored; the rest of
// the module stays real.
vi.mock('../attachments/preparePicture', async (original) => ({
  ...(await original<object>()),
  preparePicture: async (file: File) => ({ file }),
}))

let memo: MemoRecord
/** Does as an import does: nothing else is written until it ends. */
let keepBusy: () => () => void

// Each test gets its own data layer, services and store, and one stored memo, "tea", that the
// editors share.
beforeEach(async () => {
  const layer = openDataLayer()
  const { services, database } = layer.context
  usePageServices(services)
  usePageData(layer)
  createApp({}).use(createPageStore(services.environment.storage))
  useRootStore().setIsOnLine(false)
  memo = (await DBUtil.addMemo({ content: '<p>tea</p>' }, true)) as MemoRecord
  keepBusy = () => {
    let isOver = false
    // The transaction covers every table for writing, so other writes have to wait. A transaction
    // ends by itself once no request is pending, which is why the loop goes on reading until the
    // returned function is called.
    void database.transaction('rw', database.tables, async () => {
      while (!isOver) await database.notes.get('none')
    })
    return () => void (isOver = true)
  }
})

/**
 * Builds one editor on the shared memo, without a component. Called twice, it gives two editors
 * with the same `draftKey`, which is what lets their drafts meet.
 */
function open() {
  const scope = effectScope()
  const { slug, id, content } = memo
  const props = { memo_slug: slug, memo_id: id, initContent: content, draftKey: `draft:edit:${slug}` }
  const editor = shallowRef<Editor>()
  const parts = scope.run(() => {
    const attachments = useAttachments()
    const copy = useWorkingCopy({ props, editor, attachments, onReset() {} })
    // An empty object will do: only the saving of new memos asks for the source, and these props
    // have a `memo_slug`.
    const memoSource = {} as MemoSource
    const saving = useSaving({
      ...{ props, editor, copy, attachments, memoSource },
      isMobile: () => false,
      onSaved() {},
    })
    return { attachments, copy, save: saving.onSubmit }
  })!
  const { copy, attachments } = parts
  // The order matters: `copy.open` decides the text before there is an engine, and `copy.begin`
  // needs the engine in `editor.value`, since restoring a draft shows it there.
  const engine = createEngine({ content: copy.open, onUpdate: ({ state }) => copy.change(state.doc) })
  engine.mount({ mount: document.createElement('div') })
  editor.value = engine
  copy.begin(engine)
  onTestFinished(() => {
    scope.stop()
    engine.destroy()
  })
  return {
    ...parts,
    // One less than the document's size is the end of the text inside its last paragraph. For
    // "tea" the size is 5, so text goes in at 4, and taking back one letter deletes from 3 to 4.
    type: (text: string) => void engine.commands.insertContentAt(engine.state.doc.content.size - 1, text),
    takeBack: (length: number) => {
      const end = engine.state.doc.content.size - 1
      engine.commands.deleteRange({ from: end - length, to: end })
    },
    shown: () => [engine.getText(), attachments.fileList.value.map(({ name }) => name).join()],
  }
}

/**
 * Real time, in which a draft is written and reaches the other editor.
 */
const written = () => new Promise((resolve) => setTimeout(resolve, 150))

/**
 * Looks up the first two ids and drops what isn't there. A copy made by mistake would show as a
 * second row.
 */
async function stored() {
  const memos = await Promise.all([1, 2].map((id) => DBUtil.findMemo(id, null)))
  return memos.flatMap((each) => (each ? [[each.content, each.files?.map(({ name }) => name).join()]] : []))
}

test('what is written and saved in one editor while the other still saves follows it', async () => {
  const [one, other] = [open(), open()]
  one.type(' and')
  await written()
  const end = keepBusy()
  const isSaved = one.save()
  await written()
  // The first save is still waiting for the database here, so " cake" is written on top of a text
  // that isn't stored yet.
  other.type(' cake')
  await written()
  const isOtherSaved = other.save()
  end()
  await Promise.all([isSaved, isOtherSaved])
  await written()
  expect([one.shown(), other.shown()]).toEqual(Array(2).fill(['tea and cake', '']))
  expect(await stored()).toEqual([['<p>tea and cake</p>', '']])
})

test('what another device writes after one editor has saved is no conflict for the other one', async () => {
  const [one, other] = [open(), open()]
  one.type(' and')
  await written()
  await one.save()
  await written()
  // Changes the memo past both editors. The other one must already take "tea and" for its
  // original, although it was not the one that saved.
  await DBUtil.editMemo({ memo_id: memo.id, content: '<p>green tea and</p>' })
  await written()
  other.type(' cake')
  await other.save()
  expect(await stored()).toEqual([['<p>green tea and cake</p>', '']])
})

test('a picture that the database had no time for stays in its editor while the other one saves, and goes into the memo once', async () => {
  const [one, other] = [open(), open()]
  one.type(' and cake')
  await written()
  const end = keepBusy()
  const isSaved = one.save()
  // The picture arrives while no write gets through, so the draft can't hold it yet when the first
  // editor's save goes on.
  await other.attachments.addFiles([new File(['cake'], 'cake.png', { type: 'image/png' })])
  await written()
  end()
  await isSaved
  await expect.poll(one.shown).toEqual(['tea and cake', 'cake.png'])
  // Both save the same picture; a second copy would make the names "cake.png,cake.png".
  for (const editor of [other, one]) await editor.save()
  expect(await stored()).toEqual([['<p>tea and cake</p>', 'cake.png']])
})

test('letters that are taken back in the other editor stay away', async () => {
  const [one, other] = [open(), open()]
  one.type('s')
  await written()
  other.takeBack(1)
  await written()
  await written()
  expect([one.shown(), other.shown()]).toEqual(Array(2).fill(['tea', '']))
  // With the "s" gone the text equals the original again, so neither editor has anything unsaved.
  expect([one.copy.hasDraft.value, other.copy.hasDraft.value]).toEqual([false, false])
})

test('a draft that is discarded in one editor leaves the other one only what was last written there', async () => {
  const [one, other] = [open(), open()]
  for (const writer of [one, other]) {
    writer.type(' and')
    await written()
    // The same editor discards in both rounds. First the other one wrote " and" itself and keeps
    // "tea and"; then the words came from here, and it goes back to "tea".
    other.copy.draft.giveUp()
    await written()
    expect(one.shown()).toEqual([writer === one ? 'tea and' : 'tea', ''])
    // Four letters take " and" away, so the second round starts from "tea"; 0 deletes nothing.
    one.takeBack(writer === one ? 4 : 0)
    await written()
  }
})

test('a memo that was sent in a window is a memo where that one closes while the next one begins', async () => {
  writeDraft({ place: 'draft:new:a', id: 'a', begunAt: 1, text: '<p>cake</p>', sentAt: 2 })
  const close = holdText('a')
  const isStored = storeSent('draft:new')
  // Gives the storing time to meet the text while it is still held, before `close` lets go of it.
  await written()
  close()
  await isStored
  expect((await stored()).map(([text]) => text)).toEqual(['<p>tea</p>', '<p>cake</p>'])
})
