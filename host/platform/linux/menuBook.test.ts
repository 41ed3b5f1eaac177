/*
 * Writes one menu twice and then chooses by the keys of the first writing, to see that MenuBook
 * runs the matching new items.
 */
import { expect, test } from 'vitest'
import { MenuBook } from './menuBook'

test('an item chosen while its menu is written anew runs, unless it is gone or disabled by then', () => {
  const book = new MenuBook()
  const chosen: string[] = []
  const item = (label: string, mark: string, isEnabled = true) => ({
    label,
    isEnabled,
    choose: () => void chosen.push(mark),
  })
  const [shown] = book.write('application', [
    { label: 'File', items: ['Sync', 'Same', 'Same', 'Lock', 'Agent'].map((label) => item(label, 'old')) },
  ])
  book.write('tray', [item('Sync', 'tray')])
  book.write('application', [
    {
      label: 'File',
      items: [
        item('New', 'new'),
        item('Sync', 'sync'),
        item('Same', 'first'),
        item('Same', 'second'),
        item('Lock', 'lock', false),
      ],
    },
  ])
  // The two items named Same are matched in their order. Lock is disabled by now and Agent gone,
  // so neither runs, and the tray's Sync isn't mistaken for this one.
  for (const { key } of shown!.entries) book.choose(key, false)
  expect(chosen).toEqual(['sync', 'first', 'second'])
})
