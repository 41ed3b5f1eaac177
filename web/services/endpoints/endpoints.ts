import type { ApiClient } from '../api/apiClient'
import type { ClientEnvironment } from '../environment'
import type { AuthSession } from '../session/authSession'
import { createAgentApi } from './agent'
import { createAgentResponsesApi } from './agentResponses'
import { createInsightV2Api } from './insights'
import { createInsightTaskApi } from './insightTasks'
import { createMemoMiscApi, createRelatedMemosApi, createTagTreeApi } from './memos'

/** The service's endpoints under names of their own, for whoever needs no more than to ask. */
export function createEndpoints(
  environment: ClientEnvironment,
  ApiClient: ApiClient,
  authSession: AuthSession,
) {
  return {
    agentApi: createAgentApi(ApiClient),
    agentResponsesApi: createAgentResponsesApi(environment, ApiClient, authSession),
    relatedMemosApi: createRelatedMemosApi(environment, ApiClient),
    memoMiscApi: createMemoMiscApi(ApiClient),
    tagTreeApi: createTagTreeApi(ApiClient),
    insightV2Api: createInsightV2Api(ApiClient),
    insightTaskApi: createInsightTaskApi(ApiClient),
  }
}

export type Endpoints = ReturnType<typeof createEndpoints>
