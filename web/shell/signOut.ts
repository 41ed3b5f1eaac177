import { DBUtil } from '@web/data'
import { messageBoxConfirm, mountOnBody, zIndexAbovePopups } from '@web/kit'
import { draftKeys, useRootStore } from '@web/store'
import BusyCover from './BusyCover.vue'
import { describeDrafts, resumeDraft } from './drafts'
import { translate } from './i18n'

/**
 * Asks before something that costs the user changes which the service does not have yet. The prominent
 * button waits for them; only the other one answers true.
 */
export async function mayLoseUnsyncedChanges(question: string): Promise<boolean> {
  if (!(await DBUtil.hasUnsyncedWork())) return true
  const answer = await messageBoxConfirm(question, {
    title: translate('components.logout.tips.title'),
    confirmButtonText: translate('components.logout.tips.cancel'),
    cancelButtonText: translate('components.logout.tips.confirm'),
    returnAction: true,
  })
  return answer === 'cancel'
}

/** True unless signing out would lose something, and the user would rather keep it. */
export async function maySignOut(): Promise<boolean> {
  if (!(await mayLoseUnsyncedChanges(translate('components.logout.tips.content')))) return false
  const unfinished = describeDrafts([...draftKeys(), ...(await DBUtil.draftsWithFiles())])
  if (!unfinished) return true
  const answer = await messageBoxConfirm(translate(unfinished.warning), {
    title: translate('components.logout.tips.title'),
    type: 'danger',
    confirmButtonText: translate('components.logout.tips.confirm'),
    cancelButtonText: translate('components.logout.tips.stay'),
    returnAction: true,
  })
  if (answer === 'cancel') resumeDraft(unfinished.key)
  return answer === 'confirm'
}

export async function signOut(): Promise<void> {
  if (!(await maySignOut())) return
  // The service may take seconds to hear of it, and what is written meanwhile would be gone.
  mountOnBody(BusyCover, { zIndex: zIndexAbovePopups() })
  await useRootStore().logout()
}
