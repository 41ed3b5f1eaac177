/**
 * The operations that views find on `DBUtil`. Each takes the context first and answers a promise; a
 * view calls it without the context. Inside the data layer they import each other directly.
 */
import type { DataContext } from './context'
import { refreshFiles } from './files/refreshFiles'
import { uploadFile } from './files/uploadFile'
import { draftsWithFiles, endDraft, getDraftFiles, getDrafts, saveDraftFiles } from './drafts'
import { cacheVideo, getCachedVideo } from './files/videoCache'
import * as history from './history'
import { addMemo } from './memos/addMemo'
import { addMemoReference } from './memos/addMemoReference'
import { announceMemos } from './memos/announce'
import { updateMemoCreatedAt } from './memos/createdAt'
import { deleteMemo, restoreMemo, restoreMemos } from './memos/deleteMemo'
import { editMemo, findMemo } from './memos/editMemo'
import type { ImportOptions } from './memos/importMemos'
import { getPinnedMemoSlugs, pinMemo, unpinMemo, updateMemoPinByMemo } from './memos/pinMemo'
import { clearRecycle, forceDeleteMemo } from './memos/purge'
import { getPendingActions, getTotalActionCount, hasUnsyncedWork } from './memos/queue'
import { reorderPins } from './memos/reorderPins'
import { replaceMemoText, restoreLocalHistoryDraft } from './memos/replaceText'
import { reading } from './queries/operations'
import { getLastSyncTime, hasFirstLoadEnded } from './sync/cursors'
import { currentTagPath } from './tags/renamedTags'
import * as tagChanges from './tags/tagChanges'
import { cancelMemoVideoUpload, getKeptVideo, keepVideo, uploadMemoVideo } from './videos/keptVideos'
import * as webLogs from './webLogs'

type Duplicates = typeof import('./queries/duplicates')

type Operations<Name extends string> = Record<Name, (...given: never[]) => Promise<unknown>>

/** Operations of a file that is loaded with their first call. */
const loaded = <Name extends string, Module extends Operations<Name>>(
  load: () => Promise<Module>,
  ...names: Name[]
): Pick<Module, Name> => {
  const operations = names.map((name) => [name, async (...given: never[]) => (await load())[name](...given)])
  return Object.fromEntries(operations) as Pick<Module, Name>
}

/** No page needs these to start. */
const rarelyUsed = {
  ...loaded(() => import('./memos/restoredVersions'), 'applyRestoredMemo', 'refetchMemoAfterRestoreFail'),
  ...loaded(() => import('./zipCache'), 'saveZipCache', 'getZipCache', 'deleteZipCache'),
  ...loaded(() => import('./sync/bringMemos'), 'bringMemos'),
  addMemosBatchForImport: async (context: DataContext, memos: readonly unknown[], options?: ImportOptions) =>
    (await import('./memos/importMemos')).addMemosBatchForImport(context, memos, options),
  getDuplicatedMemos: async (context: DataContext, comparesDates?: boolean) =>
    (await import('./queries/duplicates')).getDuplicatedMemos(context, comparesDates),
  checkDuplicatedMemos: async (...given: Parameters<Duplicates['checkDuplicatedMemos']>) =>
    (await import('./queries/duplicates')).checkDuplicatedMemos(...given),
  findTwins: async (...given: Parameters<Duplicates['findTwins']>) =>
    (await import('./queries/duplicates')).findTwins(...given),
  exportData: async (context: DataContext) => (await import('./wholeDatabase')).exportData(context),
  importData: async (context: DataContext, text: string) =>
    (await import('./wholeDatabase')).importData(context, text),
  getAllTags: async (context: DataContext) => (await import('./tags/tagForest')).getAllTags(context),
}

export const operations = {
  ...reading,
  ...tagChanges,
  ...history,
  ...webLogs,
  ...rarelyUsed,
  addMemo,
  addMemoReference,
  announceMemos,
  cacheVideo,
  cancelMemoVideoUpload,
  clearRecycle,
  currentTagPath,
  deleteMemo,
  draftsWithFiles,
  editMemo,
  endDraft,
  findMemo,
  forceDeleteMemo,
  getDraftFiles,
  getDrafts,
  getCachedVideo,
  getKeptVideo,
  getLastSyncTime,
  getPendingActions,
  getPinnedMemoSlugs,
  getTotalActionCount,
  hasFirstLoadEnded,
  hasUnsyncedWork,
  keepVideo,
  pinMemo,
  refreshFiles,
  reorderPins,
  replaceMemoText,
  restoreLocalHistoryDraft,
  restoreMemo,
  restoreMemos,
  saveDraftFiles,
  unpinMemo,
  updateMemoCreatedAt,
  updateMemoPinByMemo,
  uploadFile,
  uploadMemoVideo,
}
