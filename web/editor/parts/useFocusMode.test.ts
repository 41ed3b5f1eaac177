// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { createApp, effectScope, nextTick, ref } from 'vue'
import { SimulatedBrowser } from '@web/services/testing'
import { createPageStore, useAppStore, useRootStore } from '@web/store'
import { useFocusMode } from './useFocusMode'

test('nothing stays dimmed once the focused editor is gone', async () => {
  createApp({}).use(createPageStore(new SimulatedBrowser().openWindow().storage))
  const root = useRootStore()
  useAppStore().zenMode = true
  const isFocused = ref(false)
  const editor = effectScope()
  editor.run(() => useFocusMode('aB3', isFocused))
  isFocused.value = true
  await nextTick()
  expect(root.focused).toBe(true)
  editor.stop()
  expect(root.focused).toBe(false)
})
