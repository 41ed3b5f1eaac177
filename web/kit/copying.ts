import { readonly, shallowRef } from 'vue'
import { copyPlainText, useTimer } from '@web/services'
import { snackbarService } from './snackbar/snackbarService'
import { kitText } from './texts'

export interface CopyTexts {
  /** Null where the view shows the success itself. */
  success?: string | null
  failure?: string
}

/**
 * Copies a text, or waits for a copy that has begun, and tells the user how it went. Call it right in the click:
 * the web view refuses later.
 */
export async function copyWithFeedback(what: string | Promise<unknown>, texts: CopyTexts = {}) {
  const { success = kitText('kit.copied'), failure = kitText('kit.copyFailed') } = texts
  try {
    await (typeof what === 'string' ? copyPlainText(what) : what)
  } catch {
    snackbarService.error(failure)
    return false
  }
  if (success) snackbarService.success(success)
  return true
}

/** For buttons that say "copied" for a moment. `copied` is the mark of the one that does so now. */
export function useCopied<Mark = true>(shownMs = 2000) {
  const copied = shallowRef<Mark | null>(null)
  const timer = useTimer()

  async function copy(text: string, mark = true as Mark, texts: CopyTexts = {}) {
    if (!(await copyWithFeedback(text, { success: null, ...texts }))) return false
    copied.value = mark
    timer.start(() => (copied.value = null), shownMs)
    return true
  }
  return { copied: readonly(copied), copy }
}
