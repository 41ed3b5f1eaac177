import { isStandaloneUrl, isSecondaryWindowUrl } from '@common/pages/windowRoutes'
import type { User } from '@common/service/answer'
import { DBUtil } from '@web/data'
import { authSession, eventBus } from '@web/services'
import { removeAccountKeys, removeCachedKeys } from '../accountStorage'
import { resetModules } from '../moduleReset'
import { pageStorage } from '../pageStorage'
import type { RootState } from './state'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** The account leaves this page. Who keeps something of it outside the store removes it at once. */
    'account-leaving': User | null
  }
}

export interface LeavingOptions {
  /** The address to open afterwards, in place of the client's start. */
  redirectTo?: string
  /**
   * The user did not choose to leave: memos that are not synced yet, and drafts, stay for their owner.
   * The data layer keeps them from everybody else.
   */
  keepsWork?: boolean
}

/** The page to load once the account has left; null when this page stays as it is. */
export function pageAfterSignOut(address: string, redirectTo?: string): string | null {
  if (/annual[-_]report/.test(address) && isStandaloneUrl(address)) return null
  if (redirectTo) return redirectTo
  // A small window that loaded the start page would become a second main page, with a sync of its own.
  // What a link has put into its query would count anew, now that nobody is signed in.
  return isSecondaryWindowUrl(address) ? address.replace(/\?[^#]*/g, '') : address.split(/[?#]/, 1)[0]!
}

/** Loads a page anew, also where its address differs from this one's by the part after "#" alone. */
function loadPage(address: string): void {
  const isThisPage = address.split('#')[0] === location.href.split('#')[0]
  if (!isThisPage || !address.includes('#')) return location.replace(address)
  location.replace(address)
  location.reload()
}

/** Leaves an address that tells what the former user looked at. Answers false where this page stays. */
export function leavePageOfAccount(redirectTo?: string): boolean {
  const next = pageAfterSignOut(location.href, redirectTo)
  if (next !== null) loadPage(next)
  return next !== null
}

export function signOutPart(state: RootState) {
  /** Takes the account out of this page and this device. */
  async function removeMe({ redirectTo, keepsWork = false }: LeavingOptions = {}) {
    if (pageStorage.isSealed) return
    const { me } = state
    authSession.clearSession('remove-me')
    eventBus.emit('account-leaving', me)
    pageStorage.seal()

    if (!keepsWork)
      await DBUtil.clearDB().catch((error: unknown) => {
        // What is left belongs to the former owner, and the data layer shows it to nobody else.
        console.error('[store.removeMe] the local database was not cleared', error)
      })
    // Other windows load themselves anew as soon as these are gone. In a browser, with kovra closed, another program may
    // answer them then, and could read all that is still here.
    removeAccountKeys({ keepDrafts: keepsWork })
    resetModules()
    if (!leavePageOfAccount(redirectTo))
      console.info('[store.removeMe] on annual report page, skip window.location redirect')
  }

  return {
    removeMe,
    async logout() {
      await authSession.logoutRemote()
      await removeMe()
    },
    /** Starts afresh, as after an installation. Memos and drafts stay for their owner. */
    async clearCache() {
      removeCachedKeys()
      await removeMe({ keepsWork: true })
    },
  }
}
