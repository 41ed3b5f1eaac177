/*
 * Checks how a list of steps becomes an avatar state, a tool family and a pulse. Two small
 * builders make running and finished calls, and the tests pass these to the functions as plain
 * data, with no page or clock.
 */
import { expect, test } from 'vitest'
import {
  activityTransitionOf,
  avatarStateOf,
  displayFamilyOf,
  pulseOf,
  toolFamilyOf,
  type Activity,
} from './activities'

const running = (name: string): Activity => ({ kind: 'tool', name, status: 'in_progress' })
const done = (name: string, more: Partial<Activity> = {}): Activity => ({
  ...running(name),
  status: 'completed',
  ...more,
})

// The blank text ' ' counts as no text, and the null after a step is skipped. 'constructor' is a
// name that every plain object inherits, so a lookup by object key would wrongly find it.
test.each([
  ['nothing has begun', '', [], 'thinking'],
  ['text flows between steps', 'So', [done('memo_search')], 'speaking'],
  ['a step runs after text', 'So', [running('web_fetch'), done('memo_create')], 'searching'],
  ['the last step has ended', ' ', [done('image_understand'), null], 'operating'],
  ['an unknown tool runs', '', [running('constructor')], 'thinking'],
])('the avatar of an answer when %s', (_, text, activities, state) => {
  expect(avatarStateOf({ status: 'in_progress', text, activities })).toBe(state)
  expect(avatarStateOf({ status: 'completed', text, activities })).toBe('default')
})

test('a tool without a family is shown as work', () => {
  expect([toolFamilyOf({ name: 'cron_list' }), toolFamilyOf({})]).toEqual(['tool:cron_list', 'tool:unknown'])
  expect(displayFamilyOf({ name: 'cron_list' })).toBe('work')
})

test('the step from a finished call tells what that found', () => {
  // The finished search carries no resultCount, which is read as 0.
  const inVain = activityTransitionOf([done('memo_search'), running('memo_batch_get')])!
  expect(inVain).toMatchObject({ currentFamily: 'memoRead', outcome: { family: 'memoSearch', count: 0 } })
  expect(pulseOf(inVain)).toBe('shake')

  const read = (url: string) =>
    activityTransitionOf([done('web_fetch', { args: { url } }), running('web_search')])!
  expect(read('https://news.example/a')).toMatchObject({
    isRepeatFamily: true,
    outcome: { host: 'news.example' },
  })
  // An unreadable address gives an empty host. A count of 0 shakes the head only after a memo
  // search, so a fetch still nods.
  expect([read('no address').outcome.host, pulseOf(read(''))]).toEqual(['', 'nod'])
  expect(activityTransitionOf([done('', { kind: 'reasoning' }), running('memo_search')])).toBeNull()
})
