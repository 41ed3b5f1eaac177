import type { Editor } from '@tiptap/core'

/** Some input methods still change the text when they say that a word is complete. */
export const AFTER_COMPOSITION_MS = 30
/** Should the end of a word go unheard, nothing waits for it for ever. */
const LONGEST_WAIT_MS = 10_000

/** Waits for the word that an input method is putting together: another text would break it off and keep its letters. */
export async function whenComposed(engine: Editor): Promise<void> {
  if (engine.isDestroyed || !engine.view.composing) return
  const { dom } = engine.view
  await new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(limit)
      dom.removeEventListener('compositionend', end)
      engine.off('destroy', end)
      setTimeout(resolve, AFTER_COMPOSITION_MS)
    }
    const limit = setTimeout(end, LONGEST_WAIT_MS)
    dom.addEventListener('compositionend', end)
    engine.on('destroy', end)
  })
}

/** When the last word was complete. The engine's types leave it out. */
interface EngineInput {
  compositionEndedAt: number
}

/**
 * The engine ignores Enter for a moment after a composed word: it can't tell whether that key chose the word. Whoever
 * knows that it didn't says so here, before the engine hears of the key.
 */
export function letEnterFollowWord({ view }: Editor): void {
  const { input } = view as unknown as { input: EngineInput }
  input.compositionEndedAt = 0
}
