import { createApp } from 'vue'
import { expect, test } from 'vitest'
import { SimulatedBrowser } from '@web/services/testing'
import { createPageStore, pageStorage } from '@web/store'
import { editOfMemo } from './beginnings'

test('an edit that goes on with a draft takes the place of the text that the draft was begun from', () => {
  createApp({}).use(createPageStore(new SimulatedBrowser().openWindow().storage))
  const memo = { slug: 'a', content: '<p>new</p>', files: [] } as never
  pageStorage.set('draft:edit:a', '<p>begun</p>')
  pageStorage.set('unsent:base:draft:edit:a', '<p>old</p>')
  expect(editOfMemo(memo, { goesOn: true })).toMatchObject({
    initContent: '<p>begun</p>',
    originalContent: '<p>old</p>',
  })
})
