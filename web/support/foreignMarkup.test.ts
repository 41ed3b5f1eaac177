// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { formatContent } from './foreignMarkup'

/**
 * The text defaults to the address, as in links made from bare addresses.
 */
const link = (address: string, text = address) => `<a href="${address}">${text}</a>`

// User rows expect typed markup to appear escaped, support rows expect it kept but stripped of
// scripts and handlers. The fourth row makes sure that an address inside a link is not linked
// twice.
test.each([
  ['user', 'a<b and <script>', 'a&lt;b and &lt;script&gt;'],
  ['user', '见https://a.example/x，再\nnext', `见${link('https://a.example/x')}，再<br>next`],
  ['support', 'https://a.example/<b>!</b>', `${link('https://a.example/')}<b>!</b>`],
  ['support', link('https://a.example/'), link('https://a.example/')],
  ['support', '<p class="sheet" onclick="x()">a<script>x()</script></p>', '<p>a</p>'],
  ['support', link('javascript:x()', 'a'), '<a>a</a>'],
])('a message of the %s: %j', (role, content, shown) => {
  expect(formatContent({ role, content })).toBe(shown)
})
