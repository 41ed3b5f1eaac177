/**
 * Remembers that the service has ended the session, so that whoever finds the sign-in page in any window reads why. It
 * is kept like unsent work: a sign-out takes it along, and it is put aside when somebody else signs in.
 */
import { environment } from '@web/services'
import { pageStorage } from '@web/store'

const KEY = 'unsent:session_ended'

/** `pageStorage` takes nothing any more by then. */
export const noteEndedSession = (): void => environment.storage.setItem(KEY, '1')
export const hasSessionEnded = (): boolean => pageStorage.get(KEY) !== null
export const forgetEndedSession = (): void => pageStorage.remove(KEY)
