import { afterEach, expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { avatarStateOf } from '../avatar/activities'
import { createAnswer } from '../messages/assembly'
import type { AgentActivity } from '../messages/message'
import { useProcessDisplay } from './useProcessDisplay'
import { narrationOf, type Progress } from './voice'

const tool = (id: string, name: string, fields: Partial<AgentActivity> = {}): AgentActivity => ({
  id,
  name,
  kind: 'tool',
  status: 'in_progress',
  resultCount: 0,
  ...fields,
})
const found = tool('a1', 'memo_search', { status: 'completed', resultCount: 3 })

afterEach(() => void vi.useRealTimers())

test.each<[Partial<Progress>, string, string]>([
  [{}, '我品品', 'process.running'],
  [{ step: 9 }, '值得多品一会儿，还在品', 'process.running'],
  [{ textStarted: true }, '敲字中', ''],
  [{ status: 'completed' }, '齐活', 'process.completed'],
  [
    { activities: [tool('a1', 'memo_search', { args: { keywords: '产品规划' } })] },
    '我去你笔记里翻翻「产品规划」',
    'activities.running.memoSearch',
  ],
  [
    { activities: [found, tool('a2', 'memo_batch_get')] },
    '翻出来 3 条，我逐条读一遍',
    'activities.running.memoRead',
  ],
])('%j is narrated as %s', (changes, voice, plainKey) => {
  const progress = {
    status: 'in_progress',
    activities: [],
    seed: 'r1',
    textStarted: false,
    step: 0,
    ...changes,
  }
  const t = (key: string) => key.replace('agentChatPage.', '')
  expect([narrationOf(progress, true, t), narrationOf(progress, false, t)]).toEqual([voice, plainKey])
})

test('the avatar never shows the pause between two tools, and the narration keeps to a pace that can be read', async () => {
  vi.useFakeTimers()
  const message = reactive({ ...createAnswer('r1'), activities: [tool('a1', 'memo_search')] })
  const { displayed, label } = useProcessDisplay(() => message)
  const after = async (wait: number, change: object = {}) => {
    Object.assign(message, change)
    await nextTick()
    vi.advanceTimersByTime(wait)
    return [
      avatarStateOf(displayed.value),
      displayed.value!.activities.at(-1)!.status,
      label.value!.activities.length,
    ]
  }
  expect(await after(1100, { activities: [found] })).toEqual(['searching', 'in_progress', 1])
  expect(await after(0, { activities: [found, tool('a2', 'memo_create')] })).toEqual([
    'operating',
    'in_progress',
    1,
  ])
  expect(await after(3900)).toEqual(['operating', 'in_progress', 2])
  await after(0, { status: 'canceled' })
  expect([displayed.value!.status, label.value!.status]).toEqual(['canceled', 'canceled'])
})

test('what the agent is doing is told as soon as it stops writing', async () => {
  vi.useFakeTimers()
  const message = reactive(createAnswer('r1'))
  const { label } = useProcessDisplay(() => message)
  const told = async (change: object) => {
    Object.assign(message, change)
    await nextTick()
    vi.advanceTimersByTime(300)
    const { status, text, activities } = label.value!
    return narrationOf(
      { status, activities, seed: '', textStarted: text !== '', step: 0 },
      false,
      (key) => key,
    )
  }
  expect(await told({ text: 'Let me look.' })).toBe('')
  const search = { interimText: 'Let me look.', activities: [tool('a1', 'memo_search')] }
  expect(await told(search)).toMatch('running.memoSearch')
  expect(await told({ text: 'Let me look. Found', activities: [found] })).toBe('')
})
