/** The pictures of earlier turns. They need the user's token, so each is fetched, once, and kept while the view lives. */
import { onScopeDispose, shallowReactive } from 'vue'
import { agentResponsesApi } from '../protocol/agentResponsesApi'

export interface MessageImage {
  status: 'loading' | 'ready' | 'unavailable'
  url?: string
}

export function useHistoryImages() {
  const images = shallowReactive(new Map<string, MessageImage>())
  let isGone = false

  async function load(key: string, address: string): Promise<void> {
    const content = await agentResponsesApi.fetchAgentFileContent(address).catch(() => null)
    if (!isGone)
      images.set(
        key,
        content ? { status: 'ready', url: URL.createObjectURL(content) } : { status: 'unavailable' },
      )
  }

  onScopeDispose(() => {
    isGone = true
    for (const { url } of images.values()) if (url) URL.revokeObjectURL(url)
  })

  const asked = new Set<string>()
  return function imageOf({ fileId, contentUrl }: { fileId: string; contentUrl: string }): MessageImage {
    const key = fileId || contentUrl
    if (!asked.has(key)) void load(key, contentUrl)
    asked.add(key)
    return images.get(key) ?? { status: 'loading' }
  }
}
