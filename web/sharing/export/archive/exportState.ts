/** How the export into one file stands, for its tip and for the settings. */
import { defineStore } from 'pinia'
import { isRecord, oneOf } from '@common/checks'
import { asJson, asNumber, pageStorage, storedValue } from '@web/store'
import { EXPORT_FORMATS, type ExportFormat, type MemoExportRequest } from '../requests'

export interface ExportWish {
  format: ExportFormat
  request: MemoExportRequest
}

export type ExportStatus =
  | { kind: 'idle' | 'preparing' | 'reading' | 'interrupted' | 'complete' }
  | { kind: 'packing' | 'saving'; share: number }
  /** It has ended without being complete, and may be tried again. */
  | { kind: 'unfinished'; message: string }

export const useExportStore = defineStore('export', {
  state: () => ({
    status: { kind: 'idle' } as ExportStatus,
    /** An export has run since the page started. */
    hasBegun: false,
  }),
  getters: {
    isExporting: ({ status }) => ['preparing', 'reading', 'packing', 'saving'].includes(status.kind),
  },
})

const isWish = (value: unknown): value is ExportWish | null =>
  isRecord(value) && oneOf(...EXPORT_FORMATS)(value.format) && (!value.request || isRecord(value.request))

/** The export that has begun and is not complete, so that it can go on after a restart. */
export const pendingExport = {
  wish: storedValue(
    'exportRequest',
    asJson(isWish, () => null),
  ),
  progress: storedValue('exportProgress', asNumber(0)),
  total: storedValue('exportTotal', asNumber(0)),
  forget() {
    for (const { key } of [this.wish, this.progress, this.total]) pageStorage.remove(key)
  },
}
