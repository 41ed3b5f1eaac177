/** The pictures of earlier turns. They need the user's token, so each is fetched, once, and kept while the view lives. */
import { onScopeDispose, shallowReactive } from 'vue'
import { agentResponsesApi } from '../protocol/agentResponsesApi'

export interface MessageImage {
  status: 'loading' | 'ready' | 'unavailable'
  url?: string
  /** Known before it is drawn: a picture that began with no height would move the conversation twice. */
  size?: { width: number; height: number }
}

async function fetchImage(address: string): Promise<MessageImage> {
  const picture = new Image()
  try {
    picture.src = URL.createObjectURL(await agentResponsesApi.fetchAgentFileContent(address))
    await picture.decode()
    return { status: 'ready', url: picture.src, size: { width: picture.width, height: picture.height } }
  } catch {
    URL.revokeObjectURL(picture.src)
    return { status: 'unavailable' }
  }
}

export function useHistoryImages() {
  const images = shallowReactive(new Map<string, MessageImage>())
  let isGone = false

  async function load(key: string, address: string): Promise<void> {
    const image = await fetchImage(address)
    if (!isGone) images.set(key, image)
    else if (image.url) URL.revokeObjectURL(image.url)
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
