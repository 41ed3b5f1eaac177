/** The offer after a new memo stays away once it has been ignored five times, until the user opens an insight. */
import { asNumber, storedValue, useRootStore } from '@web/store'

const MOST_IGNORED = 5

const ignored = () => storedValue(`insight_snackbar_ignored_shows_${useRootStore().me?.id}`, asNumber(0))

export const canShowInsightSnackbar = (): boolean => ignored().read() < MOST_IGNORED
export const countInsightSnackbarShow = (): void => ignored().write(ignored().read() + 1)
export const resetInsightSnackbarCount = (): void => ignored().write(0)
