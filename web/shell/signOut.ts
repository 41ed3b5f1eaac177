import { messageBoxConfirm } from '@web/kit'
import { hasDrafts, useRootStore } from '@web/store'
import { translate } from './i18n'

/** Signs the user out, unless that would lose something and they would rather keep it. */
export async function signOut(): Promise<void> {
  const mayLoseDraft =
    !hasDrafts() ||
    (await messageBoxConfirm(translate('components.logout.tips.draft'), {
      title: translate('components.logout.tips.title'),
      type: 'danger',
      confirmButtonText: translate('components.logout.tips.confirm'),
      cancelButtonText: translate('components.logout.tips.stay'),
    }))
  if (mayLoseDraft) await useRootStore().logout()
}
