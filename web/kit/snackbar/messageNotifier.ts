import { type SnackbarOptions, type SnackbarType, snackbarService } from './snackbarService'

/** One cause often fails many requests at once: the same words are shown once in this time. */
const REPEATED_AFTER_MS = 3000

const recent = new Set<string>()

export const messageNotifier = {
  showMessage(
    text: string,
    type: SnackbarType = 'success',
    options: Omit<SnackbarOptions, 'message' | 'type'> = {},
  ) {
    if (recent.has(text)) return
    recent.add(text)
    setTimeout(() => recent.delete(text), REPEATED_AFTER_MS)
    console.log(`[${type}] ${text}`)
    snackbarService[type === 'error' ? 'error' : 'success'](text, options)
  },
}
