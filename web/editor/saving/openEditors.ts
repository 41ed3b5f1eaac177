import { environment, eventBus } from '@web/services'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** An editor has let go of a text: it closed, or the text is stored. */
    'text-left': void
  }
}

/** The editors of this window, so that whoever leads to an unfinished text finds the one that holds it already. */
const editors = new Map<string, () => Promise<boolean>>()

/** Names the editor that keeps its text under the key. Answers how to forget it. */
export function registerEditor(key: string, show: () => Promise<boolean>): () => void {
  editors.set(key, show)
  return () => void (editors.get(key) === show && editors.delete(key))
}

/** Puts the caret into the editor that holds the unfinished text. False where none is in sight. */
export const showEditorOf = async (key: string): Promise<boolean> => (await editors.get(key)?.()) ?? false

const lockOf = (name: string) => `editing:${name}`

/**
 * Tells all windows, until the answered function is called, that an editor shows this text. It is named by its key, or by
 * the id of its draft.
 */
export function holdText(name: string): () => void {
  let end = () => {}
  const isOver = new Promise<void>((resolve) => (end = resolve))
  void environment.locks?.hold(lockOf(name), () => isOver).then(() => eventBus.emit('text-left'))
  return end
}

/** The same, where no editor shows the text; else it answers null. */
export const holdTextIfFree = (name: string): Promise<(() => void) | null> =>
  new Promise((resolve, reject) => {
    const { locks } = environment
    if (!locks) return resolve(() => {})
    const hold = () => new Promise<true>((end) => resolve(() => end(true)))
    locks.hold(lockOf(name), hold, { ifFree: true }).then((held) => held ?? resolve(null), reject)
  })

/** Waits until no editor holds the text, and keeps it from them during the step. */
export const whenTextIsFree = async (name: string, step: () => Promise<void>): Promise<unknown> =>
  environment.locks ? environment.locks.hold(lockOf(name), step) : step()

/** Whether an editor shows the text, in whatever window. */
export async function isTextShown(name: string): Promise<boolean> {
  const free = await holdTextIfFree(name)
  free?.()
  return !free
}

/** Only the window of a single memo holds its text by the key. */
export const isInOwnWindow = isTextShown
