/** Which conversations the user has not read. A mark names the answer that was read, so a newer one undoes it. */
import dayjs from 'dayjs'
import type { AgentSession } from '../protocol/records'

/** For each conversation, the signature that it had when it was read or looked at. */
export type Marks = Record<string, unknown>

export interface SessionGroup {
  /** Both are the day, "YYYY-MM-DD". */
  key: string
  title: string
  sessions: AgentSession[]
}

const sessionTime = ({ updated_at, created_at }: AgentSession): number =>
  dayjs(updated_at || created_at || 0).valueOf() || 0

export const lastResponseOf = (session: AgentSession): string =>
  session.last_response_id || session.response_id || ''

const sessionReadSignature = (session: AgentSession): string =>
  lastResponseOf(session) ? `response:${lastResponseOf(session)}` : `time:${sessionTime(session)}`

/** Older versions wrote the time, a colon and the answer. */
function isOlderMark(mark: unknown, session: AgentSession): boolean {
  const [, time, response] = /^(\d+):(.*)$/.exec(String(mark)) ?? []
  return response === lastResponseOf(session) && (response !== '' || Number(time) === sessionTime(session))
}

export function isSessionUnread(session: AgentSession, read: Marks): boolean {
  const mark = read[session.conversation_id]
  if (mark === sessionReadSignature(session) || isOlderMark(mark, session)) return false
  return session.unread ?? session.channel === 'cron'
}

export const isSessionUnseen = (session: AgentSession, read: Marks, seen: Marks = {}): boolean =>
  isSessionUnread(session, read) && seen[session.conversation_id] !== sessionReadSignature(session)

export const signaturesOf = (sessions: readonly AgentSession[]): Marks =>
  Object.fromEntries(sessions.map((session) => [session.conversation_id, sessionReadSignature(session)]))

export const newestFirst = (sessions: readonly AgentSession[]): AgentSession[] =>
  [...sessions].sort((a, b) => sessionTime(b) - sessionTime(a))

export const findNewUnreadSessions = (
  sessions: readonly AgentSession[],
  seen: Marks,
  baseline: number,
  read: Marks,
  visibleId: string,
): AgentSession[] =>
  newestFirst(sessions).filter(
    (session) =>
      session.conversation_id !== visibleId &&
      sessionTime(session) > baseline &&
      isSessionUnseen(session, read, seen),
  )

export function groupByDay(sessions: readonly AgentSession[]): SessionGroup[] {
  const groups: SessionGroup[] = []
  for (const session of newestFirst(sessions)) {
    const day = dayjs(sessionTime(session)).format('YYYY-MM-DD')
    if (groups.at(-1)?.key !== day) groups.push({ key: day, title: day, sessions: [] })
    groups.at(-1)!.sessions.push(session)
  }
  return groups
}
