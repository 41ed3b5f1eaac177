import type { ApiClient } from '../api/apiClient'
import type { ClientEnvironment } from '../environment'
import { createMemoMiscApi, createRelatedMemosApi, createTagTreeApi } from './memos'

/** The service's endpoints under names of their own, for whoever needs no more than to ask. */
export function createEndpoints(environment: ClientEnvironment, ApiClient: ApiClient) {
  return {
    relatedMemosApi: createRelatedMemosApi(environment, ApiClient),
    memoMiscApi: createMemoMiscApi(ApiClient),
    tagTreeApi: createTagTreeApi(ApiClient),
  }
}

export type Endpoints = ReturnType<typeof createEndpoints>
