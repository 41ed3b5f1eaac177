// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest'
import { createApp } from 'vue'
import { DBUtil, usePageData } from '@web/data'
import { memo, openDataLayer } from '@web/data/testing/dataLayer'
import { press, settle } from '@web/kit/testing/mount'
import { usePageServices } from '@web/services'
import { createPageStore, pageStorage } from '@web/store'
import { draftOf, useInPlaceEdit } from './useInPlaceEdit'

// All of these are set up from one newly opened layer. The app is never mounted; it only gives the
// store something to be installed on.
beforeEach(() => {
  const layer = openDataLayer()
  usePageServices(layer.context.services)
  usePageData(layer)
  createApp({}).use(createPageStore(layer.context.services.environment.storage))
})

test('a draft takes the place of the text that it was begun from, not of what came since', async () => {
  // Three different texts, so that the result shows which one was taken: the memo now says `new`,
  // the draft `begun`, and the text that the draft was begun from `old`.
  const edited = memo('<p>new</p>')
  pageStorage.set(`draft:edit:${edited.slug}`, '<p>begun</p>')
  pageStorage.set(`unsent:base:draft:edit:${edited.slug}`, '<p>old</p>')
  const { begin, editing } = useInPlaceEdit((key) => key)
  // Not awaited here: `begin` finishes only once the question about the draft is answered, and the
  // click for that comes below.
  const continued = begin(edited, undefined, false)
  await settle()
  const buttons = [...document.querySelectorAll('button')]
  buttons.findLast(({ textContent }) => textContent?.includes('draftConfirmOk'))!.click()
  await continued
  expect(editing.value).toMatchObject({ initContent: '<p>begun</p>', originalContent: '<p>old</p>' })
})

test('only who says so discards the draft of an earlier edit, and even then it stays in the history', async () => {
  const edited = memo('<p>old</p>')
  pageStorage.set(`draft:edit:${edited.slug}`, '<p>begun</p>')
  const { begin, editing } = useInPlaceEdit((key) => key)

  const closed = begin(edited, undefined, false)
  await settle()
  await press('Escape')
  // Escape is no answer, so no editing begins and the draft stays stored.
  expect([await closed, editing.value, draftOf(edited)]).toEqual([false, null, '<p>begun</p>'])

  const discarded = begin(edited, undefined, false)
  await settle()
  const buttons = [...document.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent?.includes('draftConfirmCancel'))!.click()
  // The elements are evaluated from left to right, so `editing` and the draft are read only after
  // `begin` has finished.
  expect([await discarded, editing.value?.initContent, draftOf(edited)]).toEqual([true, '<p>old</p>', null])
  expect(await DBUtil.getHistoryBySlug(edited.slug)).toMatchObject([{ content: '<p>begun</p>' }])
})
