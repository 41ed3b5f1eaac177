import { mountOnBody, withStyles } from '@web/kit'
import { ApiClient, dataOf } from '@web/services'
import { useRootStore, type UserSetting } from '@web/store'

const AI_AGREEMENT = 1013

let loadingSettings: Promise<unknown> | undefined

/** An account without any setting looks like one whose settings have not arrived yet. */
export async function ensureUserSettings(): Promise<void> {
  const root = useRootStore()
  if (root.user_settings.length > 0) return
  await (loadingSettings ??= root.loadUserSettings().finally(() => (loadingSettings = undefined)))
}

async function askUser(): Promise<boolean> {
  const { default: AiAgreementDialog } = await withStyles(import('./AiAgreementDialog.vue'))
  return new Promise((resolve) => {
    const dialog = mountOnBody(AiAgreementDialog, {
      onConfirm: () => resolve(true),
      onCancel: () => resolve(false),
      onClosed: () => dialog.remove(),
    })
  })
}

async function askAndSave(): Promise<boolean> {
  try {
    if (!(await askUser())) return false
    const saved = await ApiClient.post<UserSetting>('/user_setting/', { type: AI_AGREEMENT, value: '1' })
    useRootStore().setUserSetting(dataOf(saved))
    return true
  } catch (error) {
    console.error('Failed to confirm AI agreement', error)
    return false
  }
}

let pending: Promise<boolean> | undefined

/** True once the service has the user's consent. All who ask at the same time share one dialog. */
export async function ensureAiAgreement(): Promise<boolean> {
  if (pending) return pending
  await ensureUserSettings()
  if (useRootStore().aiAgreementConfirmed) return true
  return (pending ??= askAndSave().finally(() => (pending = undefined)))
}
