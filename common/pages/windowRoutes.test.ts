import { expect, test } from 'vitest'
import { isSecondaryWindowUrl, isStandaloneUrl } from './windowRoutes'

test.each([
  ['kovra://./index.html#/mine', 'main'],
  ['kovra://./index.html#/mine?tag=annual-report', 'main'],
  ['kovra://./?source=/labs/#/mine', 'main'],
  ['kovra://./index.html#/2025-annual-report', 'standalone'],
  ['kovra://./index.html#/labs/restore?x=1', 'standalone'],
  ['kovra://./index.html/#/tray', 'window'],
  ['kovra://./index.html/#/pin_window/abc', 'window'],
  ['kovra://./index.html/#/agent_window?x=/labs/', 'window'],
])('%s shows a page of the kind "%s"', (address, kind) => {
  expect({ standalone: isStandaloneUrl(address), window: isSecondaryWindowUrl(address) }).toEqual({
    standalone: kind === 'standalone',
    window: kind === 'window',
  })
})
