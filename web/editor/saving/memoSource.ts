/**
 * Tells whether a new memo was written or only pasted. Typing first and pasting afterwards counts as pasted,
 * changing what was pasted as written.
 */

/** A text this long that came faster than anybody types was pasted, dictated by a program, and so on. */
const LEAST_PASTED_LENGTH = 50
const FASTEST_TYPING_PER_SECOND = 30

export function createMemoSource(now: () => number) {
  const beginning = () => ({ startedAt: 0, isPasted: false, isTyped: false, isChangedAfterPaste: false })
  let state = beginning()
  const begin = () => (state.startedAt ||= now())

  return {
    reset: () => void (state = beginning()),
    /** The document holds text. */
    begin,
    markPasteCaptured() {
      state.isPasted = true
      begin()
    },
    markManualEdit() {
      state.isTyped = true
      state.isChangedAfterPaste ||= state.isPasted
      begin()
    },
    getMemoFrom(length: number): 'human' | 'paste' {
      if (state.isPasted) return state.isChangedAfterPaste ? 'human' : 'paste'
      if (state.isTyped || length < LEAST_PASTED_LENGTH) return 'human'
      const seconds = (now() - state.startedAt) / 1000
      return state.startedAt && seconds && length / seconds > FASTEST_TYPING_PER_SECOND ? 'paste' : 'human'
    },
  }
}

export type MemoSource = ReturnType<typeof createMemoSource>

/** The page's events by which a manual edit shows. The engine takes some keys before they become input. */
export const manualEditEvents = ({ markManualEdit }: MemoSource) => ({
  compositionend: markManualEdit,
  input(_view: unknown, event: Event) {
    if (!/^insertFromPaste/.test((event as InputEvent).inputType)) markManualEdit()
  },
  keydown(_view: unknown, { key, ctrlKey, metaKey, altKey }: KeyboardEvent) {
    const isEdit = key.length === 1 || key === 'Enter' || key === 'Backspace' || key === 'Delete'
    if (isEdit && !ctrlKey && !metaKey && !altKey) markManualEdit()
  },
})
