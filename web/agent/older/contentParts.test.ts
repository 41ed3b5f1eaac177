/*
 * Checks how a reply is cut into parts.
 */
import { expect, test } from 'vitest'
import { contentParts } from './contentParts'

test('items that follow each other are one list, and a mark without memos is its digits', () => {
  // A list item takes its whole line, so "[[1]]" stays plain there, while the break behind "black"
  // opens the next text.
  expect(contentParts('**Tea**\n- green [[1]]\n- black\nsee [[2]]', true)).toEqual([
    { kind: 'bold', text: 'Tea' },
    { kind: 'list', items: ['green [[1]]', 'black'] },
    { kind: 'text', text: '\nsee ' },
    { kind: 'reference', number: 2 },
  ])
  expect(contentParts('[[3]]', false)).toEqual([{ kind: 'text', text: '3' }])
})
