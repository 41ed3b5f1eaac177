// @vitest-environment jsdom
import { expect, onTestFinished, test } from 'vitest'
import { createEngine } from '../engine/createEngine'
import { documentHtml } from '../engine/markup'
import { showText } from './useWorkingCopy'

test.each([
  ['tea', 'tea and cake', 'tea and cake', 'another window writes on'],
  ['tea</p><p>jam', 'jam', 'jam', 'or takes something away'],
  ['tea', 'tea and cake', 'tea and cake at five', 'and what was typed here stays behind it', 'tea at five'],
  ['tea', 'tea</p><p>cake', 'green tea</p><p>cake', 'or before it', 'green tea'],
  ['tea', 'green tea', 'cake</p><p>green tea', 'or below a new line', 'cake</p><p>tea'],
  ['tea cake jam', 'tea jam', 'tea jam at five', 'also where words went', 'tea cake jam at five'],
])('%s becomes %s: %s', (before, there, expected, _, own = before) => {
  const engine = createEngine({ content: () => `<p>${own}</p>` })
  onTestFinished(() => engine.destroy())
  engine.mount({ mount: document.body.appendChild(document.createElement('div')) })
  showText(engine, `<p>${there}</p>`, own === before ? undefined : `<p>${before}</p>`)
  expect(documentHtml(engine.state.doc)).toBe(`<p>${expected}</p>`)
})

test('a new item of a numbered list leaves what is being written in a later one', () => {
  const listOf = (...items: string[]) => `<ol>${items.map((item) => `<li><p>${item}</p></li>`).join('')}</ol>`
  const engine = createEngine({ content: () => listOf('tea', 'jam, eggs') })
  onTestFinished(() => engine.destroy())
  engine.mount({ mount: document.body.appendChild(document.createElement('div')) })
  showText(engine, listOf('tea', 'cake', 'jam'), listOf('tea', 'jam'))
  const numbered = [...documentHtml(engine.state.doc).matchAll(/marker="(\d)\."><p>([^<]*)/g)]
  expect(numbered.map(([, marker, item]) => `${marker} ${item}`)).toEqual(['1 tea', '2 cake', '3 jam, eggs'])
})
