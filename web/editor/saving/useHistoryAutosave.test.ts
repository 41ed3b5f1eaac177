// @vitest-environment jsdom
import type { Editor } from '@tiptap/core'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { usePageData, type DataLayer } from '@web/data'
import { mount } from '@web/kit/testing/mount'
import { useHistoryAutosave } from './useHistoryAutosave'

// The mock hands back the plain text of a document, so the kept states can be compared with what
// was typed without a real editor.
vi.mock('../engine/markup', () => ({ documentHtml: ({ text }: { text: string }) => text }))

// The clock starts at 0, so minutes turn at exact multiples of 60000 ms.
beforeEach(() => void vi.useFakeTimers({ now: 0 }))
afterEach(() => void vi.useRealTimers())

test('each minute of writing keeps its last state alone', async () => {
  const states = new Map<number, string>()
  // An undefined `id` takes the next free number and adds a state; a known one overwrites its
  // state, which is how a minute keeps one entry.
  const insertHistory = async ({ id = states.size + 1, content }: { id?: number; content: string }) => {
    states.set(id, content)
    return id
  }
  usePageData({ DBUtil: { insertHistory } } as unknown as DataLayer)
  const docOf = (text: string) => ({ text, eq: (other: { text: string }) => other.text === text })
  const editor = { state: { doc: docOf('') }, view: { composing: false } }
  const { unmount } = await mount(
    {
      setup() {
        useHistoryAutosave()(editor as unknown as Editor, 'a')
        return () => null
      },
    },
    {},
  )
  for (let second = 0; second < 100; second++) {
    editor.state.doc = docOf(`${second}`)
    await vi.advanceTimersByTimeAsync(1000)
  }
  unmount()
  // The interval fires at even seconds: at 58 s it keeps '57', at 60 s a new minute begins, and at
  // 100 s '99' overwrites that one.
  expect([...states.values()]).toEqual(['57', '99'])
})
