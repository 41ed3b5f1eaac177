// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { SimulatedBrowser } from '@web/services/testing'
import { createPageStore, pageStorage } from '@web/store'
import { useAttachments } from '../attachments/useAttachments'
import { useDraft } from './useDraft'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the next memo is kept too when the last one was sent right after a key', () => {
  createApp({}).use(createPageStore(new SimulatedBrowser().openWindow().storage))
  effectScope().run(() => {
    const draft = useDraft('draft:new', true, useAttachments())
    draft.write(() => '<p>first</p>')
    draft.deleteDraft()
    draft.write(() => '<p>second</p>')
  })
  vi.runAllTimers()
  expect(pageStorage.get('draft:new')).toBe('<p>second</p>')
})
