/** The editors of this window, so that whoever leads to an unfinished text finds the one that holds it already. */
const editors = new Map<string, () => Promise<boolean>>()

/** Names the editor that keeps its text under the key. Answers how to forget it. */
export function registerEditor(key: string, show: () => Promise<boolean>): () => void {
  editors.set(key, show)
  return () => void (editors.get(key) === show && editors.delete(key))
}

/** Puts the caret into the editor that holds the unfinished text. False where none is in sight. */
export const showEditorOf = async (key: string): Promise<boolean> => (await editors.get(key)?.()) ?? false
