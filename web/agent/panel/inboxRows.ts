import type { AgentSession } from '../protocol/records'
import { stripAgentQuoteTitle } from '../store/quotes'
import type { SessionGroup } from '../store/unread'

const GROUP_LIMIT = 3
const ITEMS_PER_GROUP = 2
const TRAILING_TIME = /(?<!\s)\s+\d{4}-\d{2}-\d{2}[ T]\d{2}:\d{2}(:\d{2})?(\.\d+)?(Z|[+-]\d{2}:?\d{2})?\s*$/

export const chatSessionTitle = ({ title }: Pick<AgentSession, 'title'>): string =>
  stripAgentQuoteTitle(title ?? '')

/** The service ends a reminder's title with the time of its run, which the inbox tells by its groups. */
export const cronSessionTitle = (session: Pick<AgentSession, 'title'>): string =>
  chatSessionTitle(session).replace(TRAILING_TIME, '') || chatSessionTitle(session)

/** The few reminders that show before the user asks for more. */
export const newestReminders = (groups: readonly SessionGroup[]): SessionGroup[] =>
  groups
    .slice(0, GROUP_LIMIT)
    .map((group) => ({ ...group, sessions: group.sessions.slice(0, ITEMS_PER_GROUP) }))

export const hasOlderReminders = (groups: readonly SessionGroup[]): boolean =>
  groups.length > GROUP_LIMIT || groups.some(({ sessions }) => sessions.length > ITEMS_PER_GROUP)
