/*
 * Gives names to the memo, related memo and tag tree requests that go straight to the service.
 * Imports and versions use the separate callMemoVersionsV2, the rest the ordinary verbs of the
 * ApiClient. Slugs, ids and versions are encoded by servicePath, so they may come from outside.
 */
import type { MemoImportTask } from '@common/import/task'
import type { Parameters } from '@common/service/signature'
import { servicePath } from '../api/addresses'
import type { ApiClient } from '../api/apiClient'
import type { ClientEnvironment } from '../environment'
import { escapeHtml } from '../text'

const SILENT = { silent: true }

/** What only the service can do with memos: everything else asks the local database. */
export function createMemoMiscApi({ get, post, put, callMemoVersionsV2 }: ApiClient) {
  return {
    // The file's own name is used when it has one; a bare Blob is sent as import.csv.
    createMemoImport: (file: Blob, name = file instanceof File ? file.name : 'import.csv') =>
      callMemoVersionsV2<MemoImportTask>(
        'POST',
        '/memo/imports',
        {},
        { silent: 'failures', file: { content: file, name } },
      ),
    getMemoImport: (id: string | number) =>
      callMemoVersionsV2<MemoImportTask>('GET', servicePath`/memo/imports/${id}`, {}, { silent: 'failures' }),

    getMemoRevisions: (slug: string) => get(servicePath`/memo/${slug}/revisions`),
    getMemoVersions: (slug: string) =>
      callMemoVersionsV2('GET', servicePath`/memo/${slug}/versions`, {}, SILENT),
    // Slug and version are encoded separately, so neither can spill into the other's segment.
    restoreMemoVersion: (slug: string, version: string | number) =>
      callMemoVersionsV2('POST', servicePath`/memo/${slug}/versions/${version}/restore`, {}, SILENT),
    fetchMemo: (slug: string) => get(servicePath`/memo/${slug}`),

    // Expects plain tag names: both are passed through escapeHtml here, so callers should not
    // escape them first.
    renameTagOnServer: (oldTag: string, newTag: string) =>
      post('/tag/rename', { old_tag: escapeHtml(oldTag), new_tag: escapeHtml(newTag) }),
    ignoreRecommendation: (parameters: Parameters) => post('/memo/recommend_ignore', parameters),
    updateFloatMemos: (parameters: Parameters) => put('/memo/float/update', parameters),
    listFloatMemos: () => get('/memo/float/list'),
  }
}

/** Memos that the service finds related to one. */
export function createRelatedMemosApi({ storage }: ClientEnvironment, { get, post }: ApiClient) {
  return {
    // The type is read from storage at each call, so a change there counts from the next request.
    // The 1 is used only when nothing is stored; a stored value is sent as the text it is.
    getRecommended: ({ slug, no_same_tag }: { slug: string; no_same_tag?: 0 | 1 }) =>
      get(servicePath`/memo/${slug}/recommended`, { type: storage.getItem('type') ?? 1, no_same_tag }),
    apply: (parameters?: Parameters) => post('/user_zivo/apply', parameters),
    getZivoStatus: (query?: Parameters) => get('/user_zivo/mine', query),
  }
}

/** The tree of tags as the service keeps it. */
export function createTagTreeApi({ get, post, put }: ApiClient) {
  return {
    fetchTagTree: () => get('/tag/tree'),
    saveTagTree: (parameters: Parameters) => post('/tag/tree', parameters),
    // A PUT despite the word delete in its path.
    deleteTagMemos: (parameters: Parameters) => put('/tag/memo/delete', parameters),
  }
}
