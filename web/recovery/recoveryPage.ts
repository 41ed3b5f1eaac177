/** Offers a way out after several failed starts. It stands alone: a fault of the client must not reach it. */
import { languageOf } from '@common/texts/define'
import recoveryTexts from '@common/texts/recovery'
import { openHostBridge } from '@web/services/hostBridge'
import './recoveryPage.css'

type TextName = keyof typeof recoveryTexts.texts

const language = languageOf(navigator.language) ?? 'en'
const t = (name: TextName): string => recoveryTexts.texts[name][language]
const element = <Kind extends HTMLElement>(id: string): Kind => document.getElementById(id) as Kind

document.documentElement.lang = language
element('title').textContent = t('title')
element('damaged').textContent = t('damaged')
element('about-backup').textContent = t('aboutBackup')
element('about-retry').textContent = t('aboutRetry')
const backup = element<HTMLButtonElement>('backup')
const retry = element<HTMLButtonElement>('retry')
const status = element('status')
backup.textContent = t('backup')
retry.textContent = t('retry')

function setBusy(isBusy: boolean, text: string): void {
  backup.disabled = retry.disabled = isBusy
  status.textContent = text
}

const host = openHostBridge()

if (host.kind === 'browser') setBusy(true, t('unavailable'))
else {
  host.send('boot-recovery:ready')

  backup.addEventListener('click', async () => {
    setBusy(true, t('backingUp'))
    const result = await host.request('boot-recovery:backup-and-wipe').catch(() => ({ ok: false }) as const)
    if (result.ok) return
    // Once something is deleted, the data in use is not "still there".
    const { error = '', isDataIntact = false } = 'error' in result ? result : {}
    setBusy(false, isDataIntact ? `${t('backupFailed')} ${error}` : error || t('retryFailed'))
  })

  retry.addEventListener('click', async () => {
    setBusy(true, '')
    const result = await host.request('boot-recovery:retry').catch(() => ({ ok: false }))
    if (!result.ok) setBusy(false, t('retryFailed'))
  })
}
