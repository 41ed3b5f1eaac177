// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { durationBucket } from './analytics/measuring'
import { trackEvents } from './analytics/trackEvents'
import { blendColors, colorToHex, parseColor } from './page/colors'
import { useMarkdown } from './page/markdown'
import { cleanMarkdown, escapeMarkdown, hasMarkdownSyntax } from './page/markdownText'
import { createServices } from './services'
import { usePageServices } from './pageServices'
import { SimulatedBrowser, createTestPage } from './testing'
import { oneAtATime } from './timers'

test('durations have the names that usage events know', () => {
  const names = [2500, 61_000, 7_200_000, 5_000_000].map(durationBucket)
  expect(names).toEqual(['3s', '2m', '10m', '100m'])
})

test('an event has its fixed properties, and an error goes at once', () => {
  const services = createServices(new SimulatedBrowser().openWindow(), createTestPage())
  const track = vi.spyOn(services.eventTracker, 'track')
  usePageServices(services)
  trackEvents.search('tea', 3, { source: 'home' })
  trackEvents.error('sync', 'lost')
  expect(track.mock.calls).toEqual([
    ['search', { keyword: 'tea', result_count: 3, source: 'home' }],
    ['error', { error_type: 'sync', error_message: 'lost' }, true],
  ])
})

test('colours are read in every form, and lie over each other', () => {
  document.documentElement.style.setProperty('--ink', 'rgba(0, 0, 0, 0.5)')
  const read = ['#abc', 'rgb(255, 0, 51)', 'transparent'].map((text) => colorToHex(parseColor(text)))
  expect(read).toEqual(['#AABBCC', '#FF0033', '#000000'])
  expect(colorToHex(blendColors(parseColor('#fff'), parseColor('var(--ink)')))).toBe('#808080')
})

test('Markdown is told from text, and becomes one', () => {
  const text = '# Tea\n\n**Green** [tea](https://a.example) & `milk`'
  expect([hasMarkdownSyntax(text), hasMarkdownSyntax('tea, 2 cups')]).toEqual([true, false])
  expect(cleanMarkdown(text, { removeHeaders: true, removeLinks: true, removeBold: true })).toBe(
    'Tea\n\nGreen tea & `milk`',
  )
  expect(escapeMarkdown('a*b')).toBe('a\\*b')
  const { renderPlainText, extractSummary } = useMarkdown()
  expect(renderPlainText(text)).toBe('Tea\nGreen tea & milk')
  expect(extractSummary('x'.repeat(150))).toBe(`${'x'.repeat(100)}...`)
})

test('readings that are asked for while one is on its way become a single one after it', async () => {
  const answers: (() => void)[] = []
  const read = oneAtATime(() => new Promise<void>((resolve) => answers.push(resolve)))
  const first = read()
  for (let change = 0; change < 5; change++) void read()
  expect(answers).toHaveLength(1)
  answers[0]!()
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!()
  await first
  expect(answers).toHaveLength(2)
})

test('a reading that fails takes none with it that was asked for meanwhile', async () => {
  const reading = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error('busy')).mockResolvedValue()
  const read = oneAtATime(reading)
  await Promise.all([read(), read()])
  expect(reading).toHaveBeenCalledTimes(2)
  reading.mockRejectedValueOnce(new Error('full disk'))
  await expect(read()).rejects.toThrow('full disk')
})
