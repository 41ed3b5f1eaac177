/*
 * Checks the quoting of execLine: plain paths and %u stay bare, a dollar sign gets two backslashes
 * and a percent sign is doubled.
 */
import { expect, test } from 'vitest'
import { execLine } from './desktopEntries'

test.each([
  [['/usr/bin/node', '/opt/kovra/start.mjs', '%u'], '/usr/bin/node /opt/kovra/start.mjs %u'],
  [['/home/ana maria/node'], '"/home/ana maria/node"'],
  [['/home/$ana/100%'], String.raw`"/home/\\$ana/100%%"`],
])('the command %j is written so that the desktop starts just that', (command, line) => {
  expect(execLine(command)).toBe(line)
})
