import { openLink } from '@web/services'
import { openThread } from '@web/shell/home'
import { memoSlugOf } from './messageTokens'

/** Takes a click in a message: a memo opens over the chat, any other address outside the client. */
export function followLink(event: MouseEvent): void {
  const link = (event.target as Element).closest('a')
  if (!link) return
  event.preventDefault()
  event.stopPropagation()
  const address = link.getAttribute('href') ?? ''
  const memoId = memoSlugOf(address)
  if (memoId) openThread(memoId, { type: 'quoted' })
  else openLink(address)
}
