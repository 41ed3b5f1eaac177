import { expect, test } from 'vitest'
import { parseAppLink } from './parseAppLink'

const parse = (text: string) => parseAppLink(text, ['app.kovra.example'])

test.each([
  ['VBScript:run()', 'blocked', ''],
  ['kovra://wxLaunchMiniProgramReq?a=1', 'miniprogram', ''],
  ['kovra://notifications', 'notifications', '/notifications'],
  ['kovra://agent?session_id=7', 'agent_chat', 'kovra://agent'],
  ['kovra://./agent?cron_execution_id=7', 'agent_cron', 'kovra://agent'],
  ['kovra://agent?cron_execution_id=7&conversation_id=8', 'agent_chat', 'kovra://agent'],
  ['kovra://agents', 'unknown_kovra', '/agents'],
  ['kovra://labs/agent-chat/', 'labs', '/labs/agent-chat'],
  ['kovra://./index.html?source=stat', 'mine_source', '/mine'],
  ['kovra://./index.html/#/mine?source=stat', 'mine_source', '/mine'],
  ['https://other.example/mine?source=stat', 'mine_source', '/mine'],
  ['https://app.kovra.example/2025-annual-report?x', 'annual_report', '/2025-annual-report'],
  ['/cognitive-map', 'cognitive_map', '/cognitive-map'],
  ['/import_desc/', 'spa', '/import_desc'],
  ['https://APP.kovra.example/help', 'kovra_http', '/help'],
  ['https://other.example/help', 'external', '/help'],
  ['/help', 'relative', '/help'],
  ['help', 'unknown', '/help'],
  ['mailto:ana@example.org', 'unknown', 'ana@example.org'],
])('%s is a link of the kind %s', (text, kind, path) => {
  expect(parse(text)).toMatchObject({ kind, path })
})

test('parameters are taken from the route first, then from before it; empty ones count for nothing', () => {
  expect(parse('https://x.example/?source=a&day=1&type=#/mine?source=b')?.query).toEqual({
    source: 'b',
    day: '1',
  })
})

test('a link names its memo, or the address that it shows', () => {
  expect(parse('kovra://notify?memo_slug=&memo_id=M1')?.slug).toBe('M1')
  expect(parse('kovra://notify')?.slug).toBe('')
  expect(parse('kovra://webview?url=https%3A%2F%2Fa.example%2F%3Fb%3D1')?.innerUrl).toBe(
    'https://a.example/?b=1',
  )
  expect(parse('//a.example/b')?.httpUrl).toBe('https://a.example/b')
  expect(parse('  ')).toBeNull()
})
