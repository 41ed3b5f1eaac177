/** What the steps of a response mean to the user: the family that names a step, and the avatar's state. */
import { hostOf } from '../protocol/loose'
import type { PulseName } from './pulses'

/** As much of a reasoning step or a tool call as tells what it is. */
export interface Activity {
  kind: 'reasoning' | 'tool'
  name?: string
  status: string
  resultCount?: number
  args?: Readonly<Record<string, unknown>> | null
}

type Activities<Step> = readonly (Step | null | undefined)[] | null | undefined

const FAMILIES = {
  prepare: ['skill_load', 'get_format_guide', 'get_tag_guide'],
  web: ['web_search', 'web_fetch'],
  memoSearch: [
    'memo_search',
    'memo_recommended',
    'tag_tree',
    'tag_search',
    'get_daily_review',
    'conversation_search',
  ],
  memoRead: ['memo_batch_get', 'image_understand', 'memo_image_understand'],
  memory: ['memory_search', 'memory_load', 'memory_scene_navigation', 'memory_scene_load'],
  write: ['memo_create', 'memo_update', 'tag_rename', 'memory_add', 'memory_update', 'memory_delete'],
}

type KnownFamily = keyof typeof FAMILIES
export type ToolFamily = KnownFamily | `tool:${string}`
export type DisplayFamily = KnownFamily | 'work'
export type ProgressState = 'default' | 'thinking' | 'searching' | 'operating' | 'speaking'

const SEARCHING = new Set([
  ...FAMILIES.memoSearch,
  ...FAMILIES.web,
  ...FAMILIES.memory,
  'memo_batch_get',
  'cron_list',
])
/** Looking at a picture is worded as reading, yet takes long enough to be shown as work. */
const OPERATING = new Set([
  ...FAMILIES.write,
  'cron_create',
  'cron_update',
  'cron_delete',
  'image_understand',
  'memo_image_understand',
])

const knownFamilyOf = ({ name = '' }: Pick<Activity, 'name'>): KnownFamily | undefined =>
  (Object.keys(FAMILIES) as KnownFamily[]).find((family) => FAMILIES[family].includes(name))

export const toolFamilyOf = (activity: Pick<Activity, 'name'>): ToolFamily =>
  knownFamilyOf(activity) ?? `tool:${activity.name || 'unknown'}`

export const displayFamilyOf = (activity: Pick<Activity, 'name'>): DisplayFamily =>
  knownFamilyOf(activity) ?? 'work'

function activityAvatarStateOf({
  kind,
  name = '',
}: Pick<Activity, 'kind' | 'name'>): 'thinking' | 'searching' | 'operating' {
  if (kind === 'reasoning') return 'thinking'
  return SEARCHING.has(name) ? 'searching' : OPERATING.has(name) ? 'operating' : 'thinking'
}

const existing = <Step>(activities: Activities<Step>): Step[] =>
  (activities ?? []).filter((activity): activity is Step => Boolean(activity))

const isRunning = ({ status }: Activity): boolean => status === 'in_progress'

export function currentActivityOf<Step extends Activity>(activities: Activities<Step>): Step | null {
  const steps = existing(activities)
  return steps.filter(isRunning).at(-1) ?? steps.at(-1) ?? null
}

/** A running step wins over text, and text over the step that has just ended. */
export function avatarStateOf(
  message: { status?: string; text?: string; activities?: Activities<Activity> } | null | undefined,
): ProgressState {
  if (message?.status !== 'in_progress') return 'default'
  const current = currentActivityOf(message.activities)
  if (current && isRunning(current)) return activityAvatarStateOf(current)
  if (message.text?.trim()) return 'speaking'
  return current ? activityAvatarStateOf(current) : 'thinking'
}

/** The step from a finished tool call to what runs now. */
export interface ActivityTransition<Step extends Activity = Activity> {
  current: Step
  prev: Step
  currentFamily: DisplayFamily | 'reasoning'
  isRepeatFamily: boolean
  /** What the finished call found, and the site that it read. */
  outcome: { family: DisplayFamily; count: number; host: string }
}

export function activityTransitionOf<Step extends Activity>(
  activities: Activities<Step>,
): ActivityTransition<Step> | null {
  const steps = existing(activities)
  const [prev, current] = [steps.at(-2), steps.at(-1)]
  if (!current || !isRunning(current) || prev?.status !== 'completed' || prev.kind === 'reasoning')
    return null
  const family = displayFamilyOf(prev)
  const currentFamily = current.kind === 'reasoning' ? 'reasoning' : displayFamilyOf(current)
  const outcome = { family, count: Number(prev.resultCount) || 0, host: hostOf(prev.args?.url) }
  return { current, prev, currentFamily, isRepeatFamily: family === currentFamily, outcome }
}

/** The avatar shakes its head at a search of memos that found nothing, and nods at every other step. */
export const pulseOf = ({ outcome }: Pick<ActivityTransition, 'outcome'>): PulseName =>
  outcome.family === 'memoSearch' && outcome.count <= 0 ? 'shake' : 'nod'
