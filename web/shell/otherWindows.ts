import { isRecord, parseJson } from '@common/checks'
import { authSession, type TextStorage } from '@web/services'
import { leavePageOfAccount, pageStorage, removeLateKeys, useRootStore } from '@web/store'
import { tellHostOfLeaving } from './host/leaving'

const userIn = (stored: string | null): unknown => {
  const record = parseJson(stored)
  return isRecord(record) ? record.id : undefined
}

/**
 * All windows share one account. When another window signs out, or signs somebody else in, this page
 * starts anew: it must neither show the former user's memos nor write them into the next one's storage.
 */
export function leaveWithOtherWindows(storage: TextStorage): void {
  storage.onOtherWindowChange((key) => {
    if (key !== 'me' && key !== null) return
    const { me } = useRootStore()
    // A late answer to this page may have brought the record back after another window has signed out.
    const user = authSession.hasSession() ? userIn(pageStorage.get('me')) : undefined
    if (user === me?.id) return
    pageStorage.seal()
    if (user === undefined) removeLateKeys()
    tellHostOfLeaving()
    // Loaded again as it is, the page would lead the next user to the tag or search of this one.
    if (!me || !leavePageOfAccount()) location.reload()
  })
}
