/**
 * Chooses the line in which the agent says what it is doing. A hash picks it, never chance: the same step of the
 * same answer always says the same, however often it is drawn.
 */
import { activityTransitionOf, currentActivityOf, displayFamilyOf } from '../avatar/activities'
import type { AgentActivity } from '../messages/message'
import { hostOf, trimmed } from '../protocol/loose'
import { RUNNING_VOICES, VOICE_LINES } from './voiceLines'

type Values = Record<string, string | number | undefined>
type Lines = readonly string[] | undefined
type Translate = (key: string, values: Record<string, number>) => string

export const RUNNING_VOICE_STEP_MS = 10_000
const LONGEST_OUTCOME = 12
const LONGEST_COMPOSED_LINE = 26

/** FNV-1a. */
function voiceHash(text: string): number {
  let hash = 2166136261
  for (let place = 0; place < text.length; place++) hash = Math.imul(hash ^ text.charCodeAt(place), 16777619)
  return hash >>> 0
}

/** Null when a placeholder has no value. */
function fillVoiceTemplate(line: string, values: Values = {}): { text: string; varCount: number } | null {
  const filled: string[] = []
  const text = line
    .replace(/\{\s*(\w+)\s*\}/g, (_, name: string) => filled[filled.push(trimmed(values[name])) - 1]!)
    .trim()
  return text && !filled.includes('') ? { text, varCount: filled.length } : null
}

/** Lines that can name what the agent is looking for come before all others. */
function pickVoiceLineWithin(lines: Lines, seed: string, values: Values, longest: number, ordinal = 0) {
  const usable = (lines ?? [])
    .flatMap((line) => fillVoiceTemplate(line, values) ?? [])
    .filter(({ text }) => text.length <= longest)
  const most = Math.max(...usable.map(({ varCount }) => varCount))
  const best = usable.filter(({ varCount }) => varCount === most)
  return best[(voiceHash(seed) + ordinal) % best.length]?.text
}

const pickVoiceLine = (lines: Lines, seed: string, values: Values = {}, ordinal = 0) =>
  pickVoiceLineWithin(lines, seed, values, Infinity, ordinal)

const voiceCountClass = (count = 0) =>
  count <= 0 ? 'zero' : count === 1 ? 'one' : count < 10 ? 'few' : 'many'

function shortened(value: unknown, longest = 24): string {
  const text = trimmed(Array.isArray(value) ? value.join(' ') : value).replace(/\s+/g, ' ')
  return text.length > longest ? `${text.slice(0, longest)}…` : text
}

const activityVoiceVars = ({ args = {} }: AgentActivity): Values => ({
  keywords: shortened(args.keywords),
  query: shortened(args.query),
  tag: shortened(trimmed(args.tag || args.prefix).replace(/^#/, '')),
  host: shortened(hostOf(args.url), 40),
})

const familyOf = (activity: AgentActivity) =>
  activity.kind === 'reasoning' ? 'reasoning' : displayFamilyOf(activity)

const voiceStatusOf = (status: string) =>
  status === 'in_progress' ? 'running' : status === 'completed' ? 'completed' : 'stopped'

/** Steps of one kind share a seed and count on, so that two in a row say different things. */
function placeInFamily(activity: AgentActivity, activities: readonly AgentActivity[]) {
  const family = familyOf(activity)
  const kin = activities.filter((other) => familyOf(other) === family)
  return { family, head: (kin[0] ?? activity).id, ordinal: Math.max(0, kin.indexOf(activity)) }
}

const typingVoiceLine = (seed: string) => pickVoiceLine(VOICE_LINES.typing, `${seed}:typing`)

function activityVoiceLine(activity: AgentActivity, activities: readonly AgentActivity[]) {
  const { family, head, ordinal } = placeInFamily(activity, activities)
  const { resultCount: count } = activity
  const status = voiceStatusOf(activity.status)
  const key = `activities.${family}.${status}`
  const lines = VOICE_LINES[`${key}.${voiceCountClass(count)}`] ?? VOICE_LINES[key]
  return pickVoiceLine(
    lines,
    `${head}:${family}:${status}`,
    { ...activityVoiceVars(activity), count: count || undefined },
    ordinal,
  )
}

function processVoiceLine(status: string, seed: string, step: number) {
  const text = `${seed}:process:${status}`
  if (status !== 'running') return pickVoiceLine(VOICE_LINES[`process.${status}`], text)
  const set = RUNNING_VOICES[voiceHash(text) % RUNNING_VOICES.length]!
  return set[Math.min(step, set.length - 1)]
}

/** Only a short line that begins with "I" and has no closing particle can follow a comma. */
const canFollowOutcome = (line: string) =>
  line.startsWith('我') && line.length <= 13 && !/[哈啦吧呗嘞]$/.test(line)

/** What the last step found and what comes next, in one line. */
function composeTransitionLine(activities: readonly AgentActivity[]) {
  const step = activityTransitionOf(activities)
  if (!step) return undefined
  const {
    current,
    isRepeatFamily,
    outcome: { family: before, count, host },
  } = step
  const outcomes =
    VOICE_LINES[`compose.outcome.${before}.${count > 0 ? 'some' : 'zero'}`] ??
    VOICE_LINES[`compose.outcome.${before}.any`]
  const outcome = pickVoiceLineWithin(
    outcomes,
    `${current.id}:compose:outcome`,
    { count: count || undefined, host },
    LONGEST_OUTCOME,
  )
  if (!outcome) return undefined

  const { family, head, ordinal } = placeInFamily(current, activities)
  const room = LONGEST_COMPOSED_LINE - outcome.length - 1
  const pick = (lines: Lines, kind: string) =>
    pickVoiceLineWithin(lines, `${head}:${kind}`, activityVoiceVars(current), room, ordinal)
  const action =
    (isRepeatFamily && pick(VOICE_LINES[`compose.again.${family}`], 'again')) ||
    pick(VOICE_LINES[`activities.${family}.running`]?.filter(canFollowOutcome), 'action')
  return action && `${outcome}，${action}`
}

function plainLabel(activity: AgentActivity, t: Translate): string {
  const [family, status, count] = [familyOf(activity), voiceStatusOf(activity.status), activity.resultCount]
  const isCounted = status === 'completed' && count > 0 && (family === 'memoSearch' || family === 'memoRead')
  return t(`agentChatPage.activities.${status}.${family}${isCounted ? 'WithCount' : ''}`, { count })
}

export interface Progress {
  status: string
  activities: readonly AgentActivity[]
  seed: string
  textStarted: boolean
  /** How many times ten seconds the answer has been running. */
  step: number
}

/** The line beside the avatar. Only simplified Chinese has a voice; the other languages name the step plainly. */
export function narrationOf(
  { status, activities, seed, textStarted, step }: Progress,
  hasVoice: boolean,
  t: Translate,
): string {
  const voiceStatus = voiceStatusOf(status)
  const current = voiceStatus === 'running' ? currentActivityOf(activities) : null
  if (voiceStatus === 'running' && textStarted && current?.status !== 'in_progress')
    return (hasVoice && typingVoiceLine(seed)) || ''
  if (current)
    return (
      (hasVoice && (composeTransitionLine(activities) || activityVoiceLine(current, activities))) ||
      plainLabel(current, t)
    )
  return (
    (hasVoice && processVoiceLine(voiceStatus, seed, step)) || t(`agentChatPage.process.${voiceStatus}`, {})
  )
}
