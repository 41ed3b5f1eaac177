import { messageBoxConfirm } from '@web/kit'
import { eventBus } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'

/** An account that came from Sign in with Apple has no password to unlock with: it is offered to set one. */
export async function showBindAccountPrompt(): Promise<void> {
  const isAgreed = await messageBoxConfirm(translate('components.alert.bindAccount.content'), {
    title: translate('components.alert.bindAccount.title'),
    confirmButtonText: translate('components.alert.bindAccount.confirm'),
  })
  if (isAgreed) eventBus.emit('modify-account-dialog-toggle', true)
}

export async function attemptLock(): Promise<void> {
  const root = useRootStore()
  if (root.isApplePrivateEmail) await showBindAccountPrompt()
  else root.setLock(1)
}
