// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { watchEffect } from 'vue'
import { createServices, usePageServices } from '@web/services'
import { SimulatedBrowser, createScriptedHost, createTestPage } from '../testing'
import { copyPlainText } from './clipboard'
import { useMarkdown } from './markdown'
import { registerInboundHandler } from './phoneApp'
import { getFullUrl, getThumbnailUrl } from './pictures'

const host = createScriptedHost('desktop')
beforeEach(() =>
  usePageServices(createServices(new SimulatedBrowser().openWindow({ host }), createTestPage())),
)

test('Markdown keeps harmless HTML and loses what acts by itself', () => {
  const { renderMarkdown } = useMarkdown({ removeBold: true })
  expect(renderMarkdown('**Tea** <mark>now</mark>\nhttps://a.example **cut')).toBe(
    '<p><strong>Tea</strong> <mark>now</mark><br>\n<a href="https://a.example">https://a.example</a> cut</p>\n',
  )
  expect(renderMarkdown('<img src=x onerror="alert(1)"><script>alert(1)</script>')).not.toMatch(/alert/)
  expect(renderMarkdown(undefined)).toBe('')
})

test.each([
  ['an address that is whole only without its stars', '<a href="java**script:alert(1)">x</a>', '<a>x</a>'],
  ['a form', '<form action="/x"><input type="password"><button>Go</button></form>', 'Go'],
  [
    'looks',
    '<style>*{color:red}</style><b style="position:fixed" class="sheet ref">x</b>',
    '<b class="ref">x</b>',
  ],
])('Markdown loses %s', (_, text, kept) => {
  const html = useMarkdown({ removeBold: true, classes: /^ref$/ }).renderMarkdown(text)
  expect(html.replace(/<\/?p>|\n/g, '')).toBe(kept)
})

test.each([
  ['![my notes](https://elsewhere/x.png?d=1)', '<a href="https://elsewhere/x.png?d=1">my notes</a>'],
  ['![](//elsewhere/x.png)', '<a href="//elsewhere/x.png">//elsewhere/x.png</a>'],
  ['[![tea](http://elsewhere/x.png)](http://a.example)', '<a href="http://a.example">tea</a>'],
  [
    '<img src="https://elsewhere/x.png" srcset="https://elsewhere/y.png">',
    '<a href="https://elsewhere/x.png">https://elsewhere/x.png</a>',
  ],
  ['![tea](http://127.0.0.1:1/files/tea.png)', '<img src="http://127.0.0.1:1/files/tea.png" alt="tea">'],
  [
    '<img srcset="https://elsewhere/x.png" src="data:image/png;base64,AA==">',
    '<img src="data:image/png;base64,AA==">',
  ],
  [
    '<svg><image href="https://elsewhere/x.png"></image><path fill="url(https://elsewhere/x.svg)"></path></svg>',
    '<svg><path></path></svg>',
  ],
  [
    'a<video poster="https://elsewhere/x.png" src="https://elsewhere/x.mp4"></video><audio src="https://elsewhere/x"></audio>',
    'a',
  ],
  ['<table background="https://elsewhere/x.png"></table>', '<table></table>'],
  ['[trap](#/mine?env=test)', '<a>trap</a>'],
])('Markdown asks nobody but the service for a picture: %s', (text, shown) => {
  expect(
    useMarkdown()
      .renderMarkdown(text)
      .replace(/<\/?p>|\n/g, ''),
  ).toBe(shown)
})

test.each([
  ['**结论：**水温要低', '<strong>结论：</strong>水温要低'],
  ['他说**“要低”**然后走了', '他说<strong>“要低”</strong>然后走了'],
  [
    '水温**（85°C）**要低，**茶**、**水**',
    '水温<strong>（85°C）</strong>要低，<strong>茶</strong>、<strong>水</strong>',
  ],
  ['温度~~：90~~，85', '温度<s>：90</s>，85'],
  ['2 ** 3 ** 水', '2 ** 3 ** 水'],
  ['snake_case_名', 'snake_case_名'],
])('%s is bold where it is meant', (text, shown) => {
  expect(useMarkdown({ typographer: false }).renderMarkdown(text)).toBe(`<p>${shown}</p>\n`)
})

test('a picture comes from the host’s copy, the service, or the file that was picked', async () => {
  const address = 'https://files.example/tea.png'
  const thumbnail_url = `${address}?Expires=1`
  expect(getThumbnailUrl({ url: 'full', thumbnail_url })).toBe(thumbnail_url)
  const picture = { shortUrl: address, sourceUrl: thumbnail_url, localPath: '/my cache/tea.webp', size: 1 }
  Object.assign(host.shared.imageCache, { [address]: picture })
  expect(getThumbnailUrl({ url: 'full', thumbnail_url })).toBe('item:////my%20cache/tea.webp')

  URL.createObjectURL = vi.fn(() => 'blob:1')
  const file = new Blob(['picked'])
  expect([getFullUrl({ file }), getFullUrl({ file })]).toEqual(['blob:1', 'blob:1'])
  expect(URL.createObjectURL).toHaveBeenCalledOnce()
  // Views show it as soon as it is known that there is no small one.
  const shown: string[] = []
  watchEffect(() => void shown.push(getThumbnailUrl({ file })))
  await vi.waitFor(() => expect(shown).toEqual(['', 'blob:1']))
})

test('a text is copied where the clipboard refuses, and nothing stays on the page', async () => {
  let copied = ''
  document.execCommand = () => {
    copied = document.querySelector('textarea')!.value
    return true
  }
  await copyPlainText('茶')
  expect([copied, document.querySelector('textarea')]).toEqual(['茶', null])
  document.execCommand = () => false
  await expect(copyPlainText('茶')).rejects.toThrow('execCommand copy failed')
})

test('the phone app reaches every handler, though one of them fails', () => {
  const heard: unknown[] = []
  const failing = () => {
    throw new Error('broken')
  }
  const endings = [failing, (content: unknown) => heard.push(content)].map((handler) =>
    registerInboundHandler('my_feedback_inject_log', handler),
  )
  const { nativeBridgeWebDispatch } = window as unknown as { nativeBridgeWebDispatch(message: unknown): void }
  nativeBridgeWebDispatch('{"action":"my_feedback_inject_log","content":{"text":"a"}}')
  nativeBridgeWebDispatch('not JSON')
  endings.forEach((end) => end())
  nativeBridgeWebDispatch({ action: 'my_feedback_inject_log', content: 'late' })
  expect(heard).toEqual([{ text: 'a' }])
})
