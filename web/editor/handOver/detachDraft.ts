/** Hands an unsent memo to the quick-note window, beside which the user can go on with other work. */
import type { MemoFile } from '@web/data'
import { boundsOnScreen, host } from '@web/services'

const isPlain = (value: unknown) => value === null || typeof value !== 'object'

/** Answers whether the other window has taken the text. Until then the editor keeps it. */
export async function detachDraft(
  content: string,
  files: readonly MemoFile[],
  /** Its files are in the database: they may not be uploaded yet. */
  draftId: string | undefined,
  editor: Element,
): Promise<boolean> {
  const named = files.map((file) =>
    Object.fromEntries(Object.entries(file).filter(([, value]) => isPlain(value))),
  )
  try {
    const anchor = await boundsOnScreen(editor)
    return await host.request('editor:detach-draft', {
      content,
      files: named,
      draftKey: draftId,
      anchor,
    })
  } catch {
    return false
  }
}
