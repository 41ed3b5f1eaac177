/*
 * Checks which segments a reader sees, for an answer that is streamed and for one rebuilt from
 * history. The first test takes a single answer through streamed text, a confirmed segment and the
 * final snapshot. The table rebuilds one stored response per row and compares the segments message
 * by message.
 */
import { expect, test } from 'vitest'
import type { AgentResponse } from '../protocol/records'
import { createAnswer, mergeSnapshotIntoMessage, rebuildSessionMessages } from './assembly'
import { applyIntermediateTextDone, getAgentMessageSegments } from './segments'

test('words behind a confirmed segment begin the next, and a stored answer without the segment keeps it', () => {
  const answer = { ...createAnswer('r1'), text: 'Let me look. Two' }
  applyIntermediateTextDone(answer, 'Let me look.', { responseId: 'r1', sequenceNumber: 12 })
  expect(answer).toMatchObject({ text: 'Let me look.\n\n Two', interimSegmentIds: ['msg_r1_12'] })
  // 'Two' is still being written, so it does not count as a segment yet.
  expect(getAgentMessageSegments(answer)).toEqual(['Let me look.'])
  // The stored text lacks 'Let me look.', so the merge puts it in front. The result is longer than
  // the streamed text and may replace it.
  mergeSnapshotIntoMessage(answer, { status: 'completed', output_text: 'Two memos.' }, true)
  expect(getAgentMessageSegments(answer)).toEqual(['Let me look.', 'Two memos.'])
})

test.each<[string, AgentResponse, string[][]]>([
  [
    'segments',
    {
      output: [
        { id: 'msg_r1_3', text: 'A' },
        { type: 'message', content: [{ text: 'B' }] },
      ],
    },
    [['Q'], ['A', 'B']],
  ],
  ['a scheduled run', { metadata: { channel: 'cron' }, output_text: 'B' }, [['B']]],
  ['a hidden turn', { input_hidden: 'true', output_text: 'B' }, [['B']]],
  ['an answer without a word', {}, [['Q']]],
  ['a failure without a word', { status: 'failed' }, [['Q'], []]],
  ['a stopped answer', { status: 'canceled', output_text: 'half' }, [['Q'], []]],
])('the history shows %s', (_, response, shown) => {
  // Each inner list is one message. [['Q'], []] is a question with a wordless answer, while
  // [['Q']] has no answer message at all.
  const messages = rebuildSessionMessages([{ id: 'r1', input_text: 'Q', ...response }], [], '', 'c1')
  expect(messages.map(getAgentMessageSegments)).toEqual(shown)
})
