import { expect, test } from 'vitest'
import { openDataLayer } from './testing/dataLayer'

test('the log keeps the latest thousand entries and gives them as lines, newest first', async () => {
  const { DBUtil, context } = openDataLayer()
  for (let entry = 0; entry < 1100; entry++)
    await DBUtil.addWebLog({ message: `${entry}`, created_at_long: entry })
  expect(await context.database.webLogs.count()).toBe(1000)
  expect((await DBUtil.getWebLogs(undefined, 150)).map(({ message }) => message)).toHaveLength(51)
  const [newest = ''] = (await DBUtil.exportWebLogsAsText()).split('\n')
  expect(newest).toMatch(/^\[2026-03-10T.+Z\] \[error\] \[console\] 1099$/)
})

test('one entry does not fill the disk', async () => {
  const { DBUtil } = openDataLayer()
  await DBUtil.addWebLog({ message: 'x'.repeat(5_000_000) })
  expect((await DBUtil.exportWebLogsAsText()).length).toBeLessThan(20_000)
})

test('a token that somebody logs is not kept', async () => {
  const { DBUtil } = openDataLayer()
  await DBUtil.addWebLog({ message: 'refused: {"refresh_token":"given"}' })
  expect(await DBUtil.exportWebLogsAsText()).not.toContain('given')
})
