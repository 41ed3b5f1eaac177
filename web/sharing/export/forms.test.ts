// @vitest-environment jsdom
import MarkdownIt from 'markdown-it'
import { expect, test } from 'vitest'
import { getMemoUrl } from '@common/pages/memoAddress'
import { localId } from '@web/data'
import { markdownForm, textForm } from './archive/textForms'
import { attachmentOf, exportFileName } from './attachments'
import type { ExportedMemo } from './memoSource'
import { htmlForm } from './page/exportPage'

const TIME = '2024-03-05 08:09:10'
const memo = (content: string, more: Partial<ExportedMemo> = {}): ExportedMemo => ({
  slug: 'a1',
  content,
  tags: [],
  created_at_long: 0,
  created_at: TIME,
  edited_at_long: 0,
  attachments: [],
  ...more,
})

/**
 * Joins the two halves of the frame around the blocks and reads the result with DOMParser, which
 * runs no scripts. The user name is markup as well, so counting the script elements also covers
 * its escaping.
 */
function pageOf(...memos: ExportedMemo[]) {
  const summary = { userName: '<script>x()</script>', date: '2025-1-7', total: 2, months: [], tags: [] }
  const [head, tail] = htmlForm.frame(summary)
  return new DOMParser().parseFromString(head + memos.map(htmlForm.block).join('') + tail, 'text/html')
}

test.each([
  '</div></div><div class="memo"><div class="time">x</div></div>',
  '<p>a</p><script>x()</script><img src=x onerror="x()"><a href="java\nscript:x()">b</a>',
  '<ul><li><div><object><li>a</li></object></div></li></ul><div class="files"><img src="../../secret"></div>',
  '<ul><li><div><form><li>a</li></form></div></li></ul>after',
  '<p><strong>never closed',
  '<table><tr><td>a',
  '<!-- a',
  '<textarea>a',
  '<plaintext>a',
  '<select><option>a',
  '<p>a</p><style>.memo{display:none}</style><p style="position:fixed" name="querySelector">b</p>',
])('%s stays in its block and runs nothing', (content) => {
  // The second memo is the witness: an element that the first leaves open, or closes once too
  // often, would swallow it or move it out of the list.
  const page = pageOf(memo(content), memo('<p>next</p>'))
  const blocks = [...page.querySelectorAll('.memo')]
  expect(blocks.map(({ parentElement }) => parentElement!.className)).toEqual(['memos', 'memos'])
  for (const block of blocks)
    expect([...block.childNodes].map((child) => (child as Element).className)).toEqual([
      'time',
      'content',
      'files',
    ])
  expect(blocks[1]!.querySelector('.content')!.innerHTML).toBe('<p>next</p>')
  // The one script is the page's own; another from the content or the user name would raise the
  // count.
  expect(page.querySelectorAll('script')).toHaveLength(1)
  expect(blocks[0]!.querySelector('.content')!.innerHTML).not.toMatch(/onerror|script:|style|class=|name=/)
})

test('in the open page addresses are links, and one of a memo leads to where it stands', () => {
  // No memo here has the slug "gone", so its address stays plain text, as do the obsidian: and
  // javascript: ones.
  const slugs = ['b2', 'gone']
  const [toMemo, toNone] = slugs.map(getMemoUrl)
  const text = `<p>${toMemo} ${toNone} www.a.b/Tea_(drink)#x, mailto:a@b.c, obsidian://x javascript:x()</p>`
  const page = pageOf(memo(text), memo('<p>next</p>', { slug: 'b2' }))
  expect(page.querySelector('.content')!.innerHTML).toBe(text)
  const opened = document.body.appendChild(document.createElement('iframe')).contentDocument!
  // Written into the document of a frame, the page runs its script, which the parsed copy never
  // did. So links turn up here, while the stored content above is still plain text.
  opened.write(page.documentElement.outerHTML)
  const [content] = opened.querySelectorAll('.content')
  expect(content!.textContent).toBe(page.querySelector('.content')!.textContent)
  const links = Array.from(content!.querySelectorAll('a'), (link) => link.getAttribute('href')!)
  expect(links).toEqual(['#memo-b2', 'https://www.a.b/Tea_(drink)#x', 'mailto:a@b.c'])
  expect(opened.querySelector(links[0]!)!.textContent).toContain('next')
})

test('the page names each attachment so that it is found again', () => {
  const attachments = [
    { id: 1, name: 'a', type: 'recorded', path: 'f/50% #1.m4a', content: 'a<b' },
    { id: 2, name: 'b', type: 'image', path: 'f/图' },
  ].map(attachmentOf)
  const files = pageOf(memo('', { attachments })).querySelector('.files')!
  const sources = [...files.querySelectorAll('[src]')].map((one) => one.getAttribute('src')!)
  // Pictures come before recordings, whatever their order in the memo. "%", the space and "#" are
  // encoded, or a browser would read them as an escape or a fragment; the picture without an
  // extension gets ".jpg".
  expect(sources).toEqual(['f/图.jpg', 'f/50%25%20%231.m4a'])
  expect(files.querySelector('.audio-player .audio-player__content')!.textContent).toBe('a<b')
})

// Empty folder names are dropped, and a dot in a folder's name is no extension. A path that
// climbs, holds a scheme or ends in ".html" gives way to the id with the extension of the name:
// "../../b.png" becomes "7.png".
test.each([
  [{ path: '/a//b.png' }, 'a/b.png'],
  [{ path: 'v1.2/b' }, 'v1.2/b.jpg'],
  [{ name: 'photo' }, '7.jpg'],
  [{ path: '../../b.png' }, '7.png'],
  [{ path: 'a\\..\\b.png' }, '7.png'],
  [{ path: 'javascript:x()' }, '7.png'],
  [{ path: 'Ana的笔记.html' }, '7.png'],
  [{ id: localId(0.5) }, expect.stringMatching(/^unsynced\/\w{10}\.png$/)],
])('the file %j is stored as %s', (file, name) =>
  expect(exportFileName({ id: 7, name: 'x.png', ...file })).toEqual(name),
)

const RICH =
  '<p>#读书/笔记 a&lt;b 中文</p><p></p><ol start="3"><li><p>one</p><ul><li><p><strong>two</strong></p></li></ul></li><li><p>three</p></li></ol>'

test('Markdown and text keep date, tags, lists and signs', () => {
  // The list goes on from its start number, 3, and the inner one is indented by three spaces, the
  // width of "3. ". The empty paragraph survives as extra blank lines.
  expect(markdownForm.block(memo(RICH))).toBe(
    `\n## ${TIME}\n\n#读书/笔记 a<b 中文\n\n\n\n3. one\n   - **two**\n4. three\n`,
  )
  expect(textForm.block(memo(RICH))).toContain(
    `${TIME}\n\n#读书/笔记 a<b 中文\n\n3. one\n   - two\n4. three\n`,
  )
})

test.each([
  '# no heading',
  '1. no list',
  '- no list',
  '---',
  '&gt; no quote',
  '&lt;div',
  'a&lt;b and c&gt;d &lt;script&gt;',
  '2*3*4 _x_ a_b_c `y` [z](w) \\* &amp;amp;',
  '<strong>你好，</strong>世界 <u>u</u> <mark>m</mark>',
  '见<a href="https://a.b/_c_(*d*)#x">https://a.b/_c_(*d*)#x</a>。*e* <a href="https://a.b/">https://a.b</a>',
])('the line %s reads the same once its Markdown is drawn', (line) => {
  // A round trip: signs left unescaped would come back as a heading, list or emphasis. Raw HTML is
  // allowed because underlining and marking have no sign in plain Markdown, so their tags must
  // pass through.
  const drawn = new MarkdownIt({ html: true }).render(markdownForm.block(memo(`<p>${line}</p>`)))
  expect(drawn).toBe(`<h2>${TIME}</h2>\n<p>${line}</p>\n`)
})
