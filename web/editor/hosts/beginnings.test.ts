// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest'
import { createApp, effectScope, shallowRef } from 'vue'
import { draftOf } from '@web/content/text/memoDrafts'
import { DBUtil, type MemoRecord, usePageData } from '@web/data'
import { openDataLayer } from '@web/data/testing/dataLayer'
import { press, settle } from '@web/kit/testing/mount'
import { usePageServices } from '@web/services'
import { createTranslations, usePageTranslations } from '@web/shell/i18n'
import { createPageStore, pageStorage } from '@web/store'
import { useAttachments } from '../attachments/useAttachments'
import type { KoEditorProps } from '../editorProps'
import { useWorkingCopy } from '../saving/useWorkingCopy'
import { beginEdit } from './beginnings'

let edited: MemoRecord

beforeEach(async () => {
  const layer = openDataLayer()
  usePageServices(layer.context.services)
  usePageData(layer)
  createApp({}).use(createPageStore(layer.context.services.environment.storage))
  usePageTranslations(await createTranslations('zh'))
  edited = (await DBUtil.addMemo({ content: '<p>old</p>' })) as MemoRecord
  pageStorage.set(`draft:edit:${edited.slug}`, '<p>begun</p>')
  pageStorage.set(`unsent:base:draft:edit:${edited.slug}`, '<p>old</p>')
})

/** Another device writes to the memo while the question stands. */
async function answer(button: string) {
  const begun = beginEdit(edited)
  await settle()
  await DBUtil.editMemo({ memo_id: edited.id, content: '<p>new</p>' })
  const buttons = [...document.querySelectorAll('button')]
  buttons.findLast(({ textContent }) => textContent?.includes(button))!.click()
  return begun
}

const openEditor = (props: KoEditorProps | null) =>
  effectScope().run(() => {
    const parts = { editor: shallowRef(), attachments: useAttachments(), onReset: () => {} }
    const copy = useWorkingCopy({ props: props!, ...parts })
    return { shown: copy.open(), replaces: copy.original.text }
  })

test('a draft takes the place of the text that it was begun from, not of what came since', async () => {
  expect(openEditor(await answer('恢复编辑'))).toEqual({ shown: '<p>begun</p>', replaces: '<p>old</p>' })
})

test('a discarded draft stays in the history, and the edit begins with the memo as it is by then', async () => {
  expect(openEditor(await answer('丢弃草稿'))).toEqual({ shown: '<p>new</p>', replaces: '<p>new</p>' })
  expect(draftOf(edited)).toBeNull()
  expect(await DBUtil.getHistoryBySlug(edited.slug)).toMatchObject([{ content: '<p>begun</p>' }])
})

test('whoever only closes the question has decided nothing', async () => {
  const closed = beginEdit(edited)
  await settle()
  await press('Escape')
  expect([await closed, draftOf(edited)]).toEqual([null, '<p>begun</p>'])
})
