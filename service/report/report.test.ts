import { afterEach, beforeEach, expect, test } from 'vitest'
import type { AnnualReportData } from '@common/service/annualReport'
import { startTestService, type TestService } from '../../tests/support/service'
import type { ControlMemo } from '../control/memos'
import { textOf } from '../words'

let service: TestService
beforeEach(async () => void (service = await startTestService({ folder: null, port: null, trialIn: 'zh' })))
afterEach(() => service.close())

async function ask(email: string, what = 'detail') {
  const { access_token } = await service.signIn(email)
  return (await service.call<AnnualReportData>('GET', `/api/v1/annual_report/${what}`, {}, access_token)).data
}
async function writer(email: string, time_zone: string, memos: ControlMemo[]) {
  await service.addAccount({ email, time_zone })
  await service.addMemos(email, memos)
  return email
}
const june = (count: number, text: (index: number) => string): ControlMemo[] =>
  Array.from({ length: count }, (_, index) => ({
    content: `<p>${text(index)}</p>`,
    created_at: `2025-06-${10 + (index % 5)}T12:00:00Z`,
  }))

test.each([
  ['America/New_York', '-05:00'],
  ['Asia/Shanghai', '+08:00'],
])(
  'the year begins and ends on the clocks of %s, and deleted memos are no part of it',
  async (zone, offset) => {
    const email = await writer('ana@example.com', zone, [
      ...june(450, () => 'abc'),
      { content: '<p>too early</p>', created_at: `2024-12-31T23:59:59${offset}` },
      { content: '<p>first</p>', created_at: `2025-01-01T00:00:00${offset}` },
      { content: '<p>last</p>', created_at: `2025-12-31T23:59:59${offset}` },
      { content: '<p>too late</p>', created_at: `2026-01-01T00:00:00${offset}` },
      { content: '<p>deleted</p>', created_at: `2025-03-01T00:00:00${offset}`, deleted_at: true },
    ])
    const report = await ask(email)
    expect(report).toMatchObject({
      memo_count: 452,
      total_chars: 450 * 3 + 9,
      days_since_register: 1,
      first_memo: { content: '<p>first</p>', created_at: '2025-01-01 00:00:00' },
    })
    expect(report.report_data.surprises.map(({ highlight }) => highlight)).toEqual([
      '6 月 10 日，90 条笔记',
      // In summer time.
      zone === 'Asia/Shanghai' ? '20 点到 21 点' : '8 点到 9 点',
      '连续 5 天',
      '安静了 199 天',
      '5 字',
    ])
  },
)

test('it takes thirty memos, and follows the memos when they change', async () => {
  const email = await writer(
    'ana@example.com',
    'UTC',
    june(29, () => 'abc'),
  )
  expect(await ask(email)).toEqual({ status: 'not_eligible', days_since_register: 1 })
  for (const memo_count of [30, 31]) {
    await service.addMemos(
      email,
      june(1, () => 'abc'),
    )
    expect((await ask(email, 'status')).status).toBe('eligible')
    expect(await ask(email)).toMatchObject({ status: 'completed', memo_count })
  }
})

test('quotes are the writer’s own, and who writes differently gets another report', async () => {
  const { email } = service.trialAccount!
  const texts = (await service.memos(email)).map(({ content }) => textOf(content)).join('\n')
  const own = (await ask(email)).report_data
  expect(own.quotes).toHaveLength(5)
  for (const { content } of own.quotes) expect(texts).toContain(content)
  expect(own.persona.evidences.at(-1)).toContain('模拟')

  const long = (index: number) =>
    `I feel happy about my &lt;b&gt;budget ${index}. ${'So it goes on. '.repeat(10)}`
  const other = (await ask(await writer('ben@example.com', 'UTC', june(30, long)))).report_data
  expect([own.persona.code, other.persona.code]).toEqual([expect.stringMatching(/SF$/), 'IELD'])
  expect(other.themes.map(({ name, status }) => `${name} ${status}`)).toEqual([
    '财富智慧 30 条笔记',
    '觉察自我 30 条笔记',
  ])
  expect(own.themes.map(({ name }) => name)).toContain('关照身体')
  expect(other.themes[0]!.insight).not.toContain('<b>')
})
