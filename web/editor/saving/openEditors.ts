import { environment } from '@web/services'

/** The editors of this window, so that whoever leads to an unfinished text finds the one that holds it already. */
const editors = new Map<string, () => Promise<boolean>>()

/** Names the editor that keeps its text under the key. Answers how to forget it. */
export function registerEditor(key: string, show: () => Promise<boolean>): () => void {
  editors.set(key, show)
  return () => void (editors.get(key) === show && editors.delete(key))
}

/** Puts the caret into the editor that holds the unfinished text. False where none is in sight. */
export const showEditorOf = async (key: string): Promise<boolean> => (await editors.get(key)?.()) ?? false

const lockOf = (key: string) => `editing:${key}`

/** Tells the other windows, until the answered function is called, that the text is being written in a window of its own. */
export function holdInOwnWindow(key: string): () => void {
  let end = () => {}
  const isOver = new Promise<void>((resolve) => (end = resolve))
  void environment.locks?.hold(lockOf(key), () => isOver)
  return end
}

export async function isInOwnWindow(key: string): Promise<boolean> {
  const { locks } = environment
  return !!locks && !(await locks.hold(lockOf(key), async () => true, { ifFree: true }))
}
