/** The conversation that the user had open last, in any window. An empty id: they chose a new one. */
import { isText, parseJson } from '@common/checks'
import { pageStorage } from '@web/store'
import { recordOf } from '../protocol/loose'
import { currentUserId } from './agentInsightFollowup'

const key = () => `agent_last_session_${currentUserId()}`

export function readLastSession(): { id: string; channel: string } | null {
  const { id, channel } = recordOf(parseJson(pageStorage.get(key())))
  return isText(id) ? { id, channel: isText(channel) ? channel : '' } : null
}

export const writeLastSession = (id: string, channel: string): void =>
  pageStorage.set(key(), JSON.stringify({ id, channel }))
