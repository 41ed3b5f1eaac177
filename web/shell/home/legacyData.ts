import type { TextStorage } from '@web/services'

/** Removes what versions of long ago left in the storage. Nothing reads it. */
export function cleanupLegacyData(storage: TextStorage, now: number): void {
  storage.removeItem('kovra')
  if (!storage.getItem('deleteMemoSlugs') || storage.getItem('deleteMemoSlugsAt')) return
  storage.removeItem('deleteMemoSlugs')
  storage.setItem('deleteMemoSlugsAt', String(now))
}
