/** How others ask for an export, and hear of its end. */
import type { MemoChoice } from '@web/data'
import { messageBoxConfirm } from '@web/kit'
import { eventBus } from '@web/services'
import { translate } from '@web/shell/i18n'

export type MemoExportRequest = MemoChoice

export const EXPORT_FORMATS = ['html', 'md', 'txt', 'pdf'] as const
export type ExportFormat = (typeof EXPORT_FORMATS)[number]

declare module '@web/services/eventBus' {
  interface BusEvents {
    'memo-export': MemoExportRequest | void
    'memo-export-full': void
    'memo-export-md': void
    'memo-export-txt': void
    'memo-export-pdf': void
  }
}

/** Exports the memos of a list, once the user has agreed. */
export async function confirmExport(request: MemoExportRequest): Promise<void> {
  const say = (key: string) => translate(`export.confirm.${key}`)
  const isAgreed = await messageBoxConfirm(say('title'), {
    title: say('tip'),
    type: 'warning',
    confirmButtonText: say('confirm'),
    cancelButtonText: say('cancel'),
  })
  if (isAgreed) eventBus.emit('memo-export', request)
}
