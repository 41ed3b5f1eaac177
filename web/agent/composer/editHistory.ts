/** Undo for the composer. The web view's own forgets everything whenever the chips are drawn anew. */
import type { Edit } from './sourceText'

/** Typing without a longer pause is one step. */
const PAUSE_MS = 800
const MOST_STEPS = 200

export function createEditHistory(beginning: Edit) {
  let steps = [beginning]
  let place = 0
  let typedAt = 0

  return {
    record(edit: Edit, { isTyping = false } = {}): void {
      if (edit.text === steps[place]!.text) return
      const goesOn =
        isTyping && edit.text.length > steps[place]!.text.length && Date.now() - typedAt < PAUSE_MS
      steps = [...steps.slice(0, goesOn ? place : place + 1), edit].slice(-MOST_STEPS)
      place = steps.length - 1
      typedAt = isTyping ? Date.now() : 0
    },
    /** The state one step back or forward; nothing at either end. */
    step(by: -1 | 1): Edit | undefined {
      typedAt = 0
      return steps[place + by] && steps[(place += by)]
    },
  }
}
