import { expect, test } from 'vitest'
import { readReport, statusOf } from './readReport'
import { bookOf, formatCharacters, getThemeEmoji, personaOf } from './reportTables'
import { statusButton } from './statusButton'

const [CLOSES, OPENS] = [1767672000000, 1767758400000]

test.each([
  ['eligible', CLOSES - 1, '预约我的年度洞察', 'reserve'],
  ['eligible', CLOSES, '2026/01/07 12:00 开启', undefined],
  ['eligible', OPENS, '开启我的年度洞察', 'start-insight'],
  ['reserved', OPENS - 1, '已预约，将于 2026/01/07 开启', undefined],
  ['reserved', OPENS, '生成中，预计等待 30 分钟', undefined],
  ['completed', 0, '开启我的年度洞察', 'start-insight'],
  ['not_eligible', OPENS, '继续记录', 'write'],
  ['unheard of', OPENS, '开启我的年度洞察', 'start-insight'],
])('"%s" at %i reads %s', (status, now, text, action) => {
  const button = statusButton(statusOf({ status }), now)
  expect([button.text, button.action]).toEqual([text, action])
})

test.each([
  [2999, '2999字', '飞鸟集'],
  [9999, '9999字', '道德经'],
  [10_000, '1.0万字', '小王子'],
  [300_000, '30.0万字', '追忆似水年华'],
])('%i characters are %s, as long as %s', (count, text, book) => {
  expect([Object.values(formatCharacters(count)).join(''), bookOf(count, 0)]).toEqual([text, book])
})

test('what a report lacks, or what the client does not know, stays empty', () => {
  expect(readReport({ status: 'generating' })).toBeNull()
  expect(readReport({ memo_count: '7', report_data: { quotes: 'none', themes: [null] } })).toMatchObject({
    memo_count: 0,
    first_memo: { content: '' },
    report_data: { quotes: [], themes: [{ name: '' }], persona: { code: '', evidences: [] } },
  })
  expect(personaOf('orlf').name).toBe('知识猎手')
  expect(personaOf('XR').dimensions.map(({ letter, label }) => letter + (label ?? ''))).toEqual([
    'X',
    'R理性',
    '',
    '',
  ])
  expect(getThemeEmoji('constructor')).toBe('📝')
})
