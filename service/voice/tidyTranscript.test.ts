/*
 * Checks that fillers and repeated words go, but fillers alone stay as spoken.
 */
import { expect, test } from 'vitest'
import { tidyTranscript } from './tidyTranscript'

test.each([
  ['嗯，那个，明天呃去看那个展览', '明天去看那个展览。'],
  ['um, I I think  the the plum is ripe', 'I think the plum is ripe.'],
  ['嗯', '嗯'],
])('%s becomes %s', (spoken, written) => expect(tidyTranscript(spoken)).toBe(written))
