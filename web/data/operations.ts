/**
 * The operations that views find on `DBUtil`. Each takes the context first and answers a promise; a
 * view calls it without the context. Inside the data layer they import each other directly.
 */
import type { DataContext } from './context'
import { refreshFiles } from './files/refreshFiles'
import { uploadFile } from './files/uploadFile'
import { draftsWithFiles, getDraft, saveDraftFiles } from './drafts'
import { cacheVideo, getCachedVideo } from './files/videoCache'
import * as history from './history'
import { addMemo } from './memos/addMemo'
import { addMemoReference } from './memos/addMemoReference'
import { updateMemoCreatedAt } from './memos/createdAt'
import { deleteMemo, restoreMemo, restoreMemos } from './memos/deleteMemo'
import * as directChanges from './memos/directChanges'
import { editMemo, findMemo } from './memos/editMemo'
import type { ImportOptions } from './memos/importMemos'
import { getPinnedMemoSlugs, pinMemo, unpinMemo, updateMemoPinByMemo } from './memos/pinMemo'
import { clearRecycle, forceDeleteMemo } from './memos/purge'
import { getPendingActions, getTotalActionCount, hasUnsyncedWork } from './memos/queue'
import { reorderPins } from './memos/reorderPins'
import { replaceMemoText } from './memos/replaceText'
import {
  applyRestoredMemo,
  refetchMemoAfterRestoreFail,
  restoreLocalHistoryDraft,
} from './memos/restoredVersions'
import { reading } from './queries/operations'
import { getLastSyncTime, hasFirstLoadEnded } from './sync/cursors'
import { currentTagPath } from './tags/renamedTags'
import * as tagChanges from './tags/tagChanges'
import { cancelMemoVideoUpload, getKeptVideo, keepVideo, uploadMemoVideo } from './videos/keptVideos'
import * as webLogs from './webLogs'
import * as zipCache from './zipCache'

type Duplicates = typeof import('./queries/duplicates')

/** Loaded with the first call: no page needs these to start. */
const rarelyUsed = {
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
  ...directChanges,
  ...history,
  ...webLogs,
  ...rarelyUsed,
  ...zipCache,
  addMemo,
  addMemoReference,
  applyRestoredMemo,
  cacheVideo,
  cancelMemoVideoUpload,
  clearRecycle,
  currentTagPath,
  deleteMemo,
  draftsWithFiles,
  editMemo,
  findMemo,
  forceDeleteMemo,
  getDraft,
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
  refetchMemoAfterRestoreFail,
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
