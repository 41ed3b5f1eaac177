// @vitest-environment jsdom
import { expect, onTestFinished, test } from 'vitest'
import { createEngine } from '../engine/createEngine'
import { documentHtml } from '../engine/markup'
import { canStandBeside, showText } from './useWorkingCopy'

test.each([
  ['tea', 'tea and cake', 'tea and cake', 'another window writes on'],
  ['tea</p><p>jam', 'jam', 'jam', 'or takes something away'],
  ['tea', 'tea and cake', 'tea and cake at five', 'and what was typed here stays behind it', 'tea at five'],
  ['tea', 'tea</p><p>cake', 'green tea</p><p>cake', 'or before it', 'green tea'],
  ['tea cake jam', 'tea jam', 'tea jam at five', 'also where words went', 'tea cake jam at five'],
])('%s becomes %s: %s', (before, there, expected, _, own = before) => {
  const engine = createEngine({ content: () => `<p>${own}</p>` })
  onTestFinished(() => engine.destroy())
  engine.mount({ mount: document.body.appendChild(document.createElement('div')) })
  showText(engine, `<p>${there}</p>`, own === before ? undefined : `<p>${before}</p>`)
  expect(documentHtml(engine.state.doc)).toBe(`<p>${expected}</p>`)
})

test.each([
  ['milk', 'milk, oat milk', 'milk, eggs', true, 'both add a word'],
  ['milk', 'milk</p><p>oat milk', 'milk</p><p>eggs', true, 'or a line'],
  ['milk and eggs', 'oat milk and eggs', 'milk and ten eggs', true, 'each changes another word'],
  ['milk', 'oat milk', 'cream', false, 'both change one'],
  ['milk', 'cream', 'milk, eggs', false, 'one goes on behind a word that the other changes'],
  ['milk', 'milk, eggs', 'milk, eggs, jam', false, 'another window has stored what was written here'],
  ['milk', 'milk, eggs', 'milk, egg', false, 'also words that are taken back again'],
])('"%s" becomes "%s", and "%s" in the editor. Both can stand: %s, %s', (before, there, own, expected) => {
  const engine = createEngine({ content: () => `<p>${own}</p>` })
  onTestFinished(() => engine.destroy())
  expect(canStandBeside(engine, `<p>${there}</p>`, `<p>${before}</p>`)).toBe(expected)
})
