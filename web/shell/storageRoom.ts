import { h } from 'vue'
import { Button, messageBoxAlert } from '@web/kit'
import { hasHelpSite, openHelpPage } from '@web/services'
import { translate } from './i18n'

async function isStorageFull(): Promise<boolean> {
  const { usage = 0, quota = Infinity } = (await navigator.storage?.estimate?.()) ?? {}
  return usage > quota
}

const MessageWithHelp = () =>
  h('div', [
    h('p', translate('koeditor.message.estimated_quota_not_available_content')),
    h(Button, { variant: 'text', onClick: () => openHelpPage('/basic/clear-cache.html') }, () =>
      translate('koeditor.message.estimated_quota_not_available_help'),
    ),
  ])

let isAsking = false

/** New memos may not fit any more. The user can make room and have the page look again. */
export async function warnWhenStorageIsFull(): Promise<void> {
  if (isAsking || !(await isStorageFull())) return
  isAsking = true
  const wantsReload = await messageBoxAlert(
    translate('koeditor.message.estimated_quota_not_available_content'),
    {
      title: translate('koeditor.message.estimated_quota_not_available_title'),
      messageComponent: hasHelpSite() ? MessageWithHelp : undefined,
      confirmButtonText: translate('koeditor.message.estimated_quota_not_available_confirm'),
    },
  )
  isAsking = false
  if (wantsReload) location.reload()
}
