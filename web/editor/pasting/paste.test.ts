// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createEngine } from '../engine/createEngine'
import { paste } from './paste'

const PICTURE = new File([], 'a.png')
vi.mock('@web/content/media/takeFiles', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  takeMedia: async () => [PICTURE],
}))

test.each([
  ['a picture of a page arrives as a file', '<meta charset="utf-8"><img src="https://a.b/c.png">', 1],
  [
    'cells with a picture of them arrive as text',
    '<style>td { color: red }</style><table><td>milk</td></table>',
    0,
  ],
])('%s', async (_, html, count) => {
  usePageServices(createServices(new SimulatedBrowser().openWindow(), createTestPage()))
  const engine = createEngine({ content: () => '' })
  onTestFinished(() => engine.destroy())
  const clipboardData = { files: [PICTURE], getData: (type: string) => (type === 'text/html' ? html : '') }
  const target = { addFiles: vi.fn(), onText: vi.fn(), onTooLong: vi.fn() }
  paste(engine, { clipboardData } as unknown as ClipboardEvent, target)
  await Promise.resolve()
  expect([target.addFiles.mock.calls.length, target.onText.mock.calls.length]).toEqual([count, 1 - count])
})
