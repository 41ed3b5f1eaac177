import { DBUtil } from '@web/data'
import { messageBoxConfirm } from '@web/kit'
import { hasDrafts, useRootStore } from '@web/store'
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
  return (
    !(hasDrafts() || (await DBUtil.hasDraftFiles())) ||
    (await messageBoxConfirm(translate('components.logout.tips.draft'), {
      title: translate('components.logout.tips.title'),
      type: 'danger',
      confirmButtonText: translate('components.logout.tips.confirm'),
      cancelButtonText: translate('components.logout.tips.stay'),
    }))
  )
}

export async function signOut(): Promise<void> {
  if (await maySignOut()) await useRootStore().logout()
}
