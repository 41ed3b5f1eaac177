// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { getAgentMessageSegments } from '../messages/segments'
import { bytesOf, done, type Frame, openScriptedChat, refusal, streamOf } from '../testing/scriptedAgent'
import type { AgentChatStore } from './agentChatStore'

const running = { id: 'r1', status: 'in_progress', conversation: { id: 'c1' } } as const
const CREATED: Frame = ['response.created', { response: running }]
const said = (delta: string): Frame => ['response.output_text.delta', { delta }]
/** Its last frame holds no text: the message has only what the frames before it brought. */
const ANSWER: Frame[] = [
  CREATED,
  said('我去翻翻'),
  ['response.output_item.added', { item: { id: 'a1', type: 'function_call', name: 'memo_search' } }],
  [
    'response.output_item.done',
    { item: { id: 'a1', type: 'function_call_output', output: '{"data":{"memos":[1,2]}}' } },
  ],
  ['response.intermediate_text.done', { text: '我去翻翻。' }],
  said('有两条'),
  said('🍵'),
  ['response.completed', {}],
]
/**
 * One list for each message, one text for each segment. The answer falls in two at the tool call.
 * Its first part has a full stop because the `intermediate_text.done` frame replaces the streamed
 * text, and the last two deltas join into `有两条🍵`.
 */
const WHOLE = [['茶'], ['我去翻翻。', '有两条🍵']]
const OPEN = { staysOpen: true }

const shown = (chat: AgentChatStore) => chat.messages.map(getAgentMessageSegments)

// The cup takes four bytes in UTF-8, so some cuts fall inside a character, others inside a frame
// or before the answer has named itself.
test('an answer that is cut at any byte ends in the text of an uncut one', async () => {
  const bytes = bytesOf(ANSWER)
  const { chat, on, asked, clock } = openScriptedChat()
  // A service may send the last frame that the client has once more.
  on('/responses/r1', ({ parameters: { stream, starting_after } }) =>
    stream ? streamOf(bytesOf(ANSWER, Math.max(0, Number(starting_after) - 1))) : 'nothing',
  )
  for (let cut = 0; cut <= bytes.length; cut++) {
    const before = asked('/responses').length
    // The first request of a round gets the cut stream. A second one, which the client needs when
    // the cut came too early for it to learn the id, gets everything. The count is compared with
    // `before` because the log of requests grows over the rounds.
    on('/responses', () => streamOf(asked('/responses').length === before + 1 ? bytes.slice(0, cut) : bytes))
    chat.reset()
    const isTaken = chat.sendMessage('茶')
    await clock.advance(1000)
    expect([cut, await isTaken, chat.sending, chat.errorCode, shown(chat)]).toEqual([
      cut,
      true,
      false,
      '',
      WHOLE,
    ])
    const requestIds = asked('/responses')
      .slice(before)
      .map(({ headers }) => headers['x-client-request-id'])
    // However often a question is sent, it keeps its request id, so a repeat can be told from a
    // new question.
    expect(new Set(requestIds).size).toBe(1)
  }
  expect(chat.messages[1]!.activities).toMatchObject([
    { kind: 'reasoning' },
    { resultCount: 2, status: 'completed' },
  ])
  expect(chat.readLastSession()).toEqual({ id: 'c1', channel: 'api' })
}, 120_000)

test.each([
  ['names its position', { sequence_number: 6 }, '6'],
  ['names none', {}, '0'],
])(
  'an answer that is opened again goes on exactly, when its history %s',
  async (_, position, startingAfter) => {
    const { chat, on, asked, clock } = openScriptedChat()
    on('/responses', () => streamOf(bytesOf(ANSWER.slice(0, 2)), OPEN))
    await chat.sendMessage('茶')
    // Leaves the conversation while its answer is still running, so that it has to be opened again
    // from the history.
    await chat.selectSession('')
    // The history holds the text of the first six frames. With position 6 the stream goes on at
    // `🍵`, the seventh. With none it starts at 0 and brings everything again, and the text must
    // still not double.
    const output = [
      { type: 'output_text', text: '我去翻翻。', sequence_number: 5 },
      { type: 'output_text', text: '有两条' },
    ]
    on('/sessions/c1', () =>
      done({ active_response_id: 'r1', responses: [{ ...running, ...position, input_text: '茶', output }] }),
    )
    on('/responses/r1', ({ parameters }) => streamOf(bytesOf(ANSWER, Number(parameters.starting_after))))
    await chat.selectSession('c1')
    await clock.advance(0)
    expect(asked('/responses/r1')[0]!.parameters.starting_after).toBe(startingAfter)
    expect([chat.sending, shown(chat)]).toEqual([false, WHOLE])
  },
)

/**
 * The stream begins the answer and then closes. Unless a frame given here ends the answer, the
 * client has to ask what became of it.
 */
const ended =
  (...frames: Frame[]) =>
  () =>
    streamOf(bytesOf([CREATED, ...frames]))
const stored = (status: string) => () => Response.json({ ...running, status, output_text: '好' })

// A row holds the reply to the question, the reply to a later read of the answer, then the
// expected status and error code. An undefined status means that the question was not taken and
// leaves no message.
test.each([
  [
    'a final snapshot',
    ended(['response.final', { response: { ...running, status: 'completed' } }]),
    null,
    'completed',
    '',
  ],
  ['a failure', ended(['response.failed', {}]), null, 'failed', ''],
  [
    'an error frame',
    ended(['error', { error: { code: 'quota_exceeded' } } as Frame[1]]),
    stored('failed'),
    'failed',
    'quota_exceeded',
  ],
  ['a response that is gone', ended(), () => refusal(404, 'not_found'), 'failed', 'not_found'],
  ['a stream that never comes again', ended(), stored('completed'), 'completed', ''],
  ['a refusal', () => refusal(429, 'quota_exceeded'), null, undefined, 'quota_exceeded'],
  ['no connection', () => 'nothing' as const, null, undefined, 'network_error'],
  ['streams that stay empty', () => streamOf(bytesOf([])), null, undefined, 'network_error'],
])(
  'after %s the user can send again, and nothing more is asked',
  async (_, create, read, status, errorCode) => {
    const { chat, on, asked, clock } = openScriptedChat()
    on('/responses', create)
    if (read) on('/responses/r1', read)
    const isTaken = chat.sendMessage('茶')
    // Ten minutes leave room for the retries, so the low count of requests below shows that the
    // client has given up.
    await clock.advance(600_000)
    expect([await isTaken, chat.messages.length]).toEqual(status ? [true, 2] : [false, 0])
    expect([chat.sending, chat.messages[1]?.status, chat.errorCode]).toEqual([false, status, errorCode])
    expect(asked('/responses').length + asked('/responses/r1').length).toBeLessThan(6)
  },
)

test('a position that the service has lost is asked about at growing intervals, until the answer is over', async () => {
  const { chat, on, asked, clock } = openScriptedChat()
  let status = 'in_progress'
  on('/responses', ended())
  // Only the request for a stream is refused; a plain read gives the state of the answer. `status`
  // is read at each request, so changing it later ends the answer.
  on('/responses/r1', ({ parameters }) =>
    parameters.stream ? refusal(409, 'stream_position_unavailable') : stored(status)(),
  )
  await chat.sendMessage('茶')
  await clock.advance(32_000)
  expect([chat.sending, asked('/responses/r1').length]).toEqual([true, 8])
  status = 'completed'
  await clock.advance(8000)
  expect([chat.sending, shown(chat)]).toEqual([false, [['茶'], ['好']]])
})

test('a stop before the answer is named acts at once; the answer is cancelled when it begins, and stands in no way', async () => {
  const { chat, on, asked, clock } = openScriptedChat()
  // Holds the reply back until the test calls `begin`, so the stop comes while the answer has no
  // id.
  let begin = (_: Response) => {}
  on('/responses', () => new Promise<Response>((resolve) => (begin = resolve)))
  const isTaken = chat.sendMessage('茶')
  await clock.advance(0)
  void chat.stopResponse()
  expect([await isTaken, chat.sending, chat.messages]).toEqual([false, false, []])

  // The stopped answer still counts as active at the service, so the next question is refused
  // once.
  const answers = [() => refusal(409, 'active_response_conflict'), () => streamOf(bytesOf(ANSWER))]
  on('/responses', () => answers.shift()!())
  void chat.sendMessage('茶')
  await clock.advance(0)
  expect([chat.sending, asked('/responses').length]).toEqual([true, 2])
  begin(
    streamOf(
      bytesOf([['response.created', { response_id: 'r0', response: { ...running, id: 'r0' } }]]),
      OPEN,
    ),
  )
  await clock.advance(0)
  expect(asked('/responses/r0/cancel')).toHaveLength(1)
  // The clock has not moved since, so it is the cancelling of `r0`, not the passing of time, that
  // lets the waiting question through.
  expect([chat.sending, chat.errorCode, shown(chat)]).toEqual([false, '', WHOLE])
})

test('a failed answer can be asked for again, with what the question held', async () => {
  const { chat, on, asked, clock } = openScriptedChat()
  on('/sessions/c1', () =>
    done({
      responses: [
        {
          id: 'r0',
          status: 'failed',
          input_text: '茶',
          input_files: [{ file_id: 'f1', content_url: '/f1' }],
        },
      ],
    }),
  )
  on('/responses', () => streamOf(bytesOf(ANSWER)))
  await chat.selectSession('c1')
  await chat.askAgain(chat.messages.at(-1)!)
  await clock.advance(0)
  expect(JSON.stringify(asked('/responses')[0]!.parameters)).toMatch(/茶.*"f1".*c1/)
  expect(shown(chat).slice(2)).toEqual(WHOLE)
})

test('a conversation that was deleted elsewhere makes room for a new one', async () => {
  const { chat, on, asked, clock } = openScriptedChat()
  on('/sessions/c1', () => done({ responses: [{ id: 'r0', output_text: '好' }] }))
  await chat.selectSession('c1')
  on('/responses', () => refusal(404, 'not_found'))
  expect(await chat.sendMessage('茶')).toBe(false)
  expect([chat.errorCode, chat.currentConversationId, chat.messages]).toEqual(['not_found', '', []])
  on('/responses', () => streamOf(bytesOf(ANSWER)))
  expect(await chat.sendMessage('茶')).toBe(true)
  await clock.advance(0)
  // The second request must name no conversation, or it would go to the deleted one again.
  expect(asked('/responses')[1]!.parameters).not.toHaveProperty('conversation')
})

test('a turn that meets a running answer is taken back, says why until that is over, and picks it up', async () => {
  const { chat, on, clock } = openScriptedChat()
  on('/sessions/c1', () => done({}))
  await chat.selectSession('c1')
  on('/responses', () => refusal(409, 'active_response_conflict'))
  // From here on the history shows a turn that was asked elsewhere, which is why `茶` and not `too
  // early` stands in the end.
  on('/sessions/c1', () => done({ active_response_id: 'r1', responses: [{ ...running, input_text: '茶' }] }))
  // The first stream lacks the last frame, so the answer stays open and the error stands. The next
  // one sends the frames from the start, which must not double the text.
  on('/responses/r1', ({ parameters }) =>
    streamOf(bytesOf(parameters.starting_after === '0' ? ANSWER.slice(0, -1) : ANSWER)),
  )
  expect(await chat.sendMessage('too early')).toBe(false)
  await clock.advance(0)
  expect(chat.errorCode).toBe('active_response_conflict')
  await clock.advance(1000)
  expect([chat.errorCode, shown(chat)]).toEqual(['', WHOLE])
})

test('nothing of one conversation or user shows in another', async () => {
  const { chat, on, clock, signIn } = openScriptedChat()
  on('/responses', () => streamOf(bytesOf(ANSWER)))
  on('/sessions/c1', () => done({ responses: [{ id: 'r1', output_text: 'of c1' }] }))
  on('/sessions/c2', () => done({ responses: [{ id: 'r2', output_text: 'of c2' }] }))
  // None of the three is awaited, so they overlap, and only the conversation chosen last may show.
  void chat.sendMessage('茶')
  void chat.selectSession('c1')
  void chat.selectSession('c2')
  await clock.advance(10_000)
  expect(shown(chat)).toEqual([['of c2']])

  chat.queuePrompt('mine')
  chat.setMessageVote(chat.messages[0]!, 'like')
  // Kept by hand, since the list is empty once the other user is in, and the vote is looked up by
  // this message.
  const answer = chat.messages[0]!
  void chat.selectSession('c1')
  signIn(2)
  await clock.advance(0)
  expect([shown(chat), chat.pendingPrompt, chat.getMessageVote(answer), chat.readLastSession()]).toEqual([
    [],
    '',
    '',
    null,
  ])
})

test('a quote keeps its omissions over a restart, and goes with its conversation', async () => {
  const { chat, on, clock, openWindow, stored: disk } = openScriptedChat()
  // The text of the message holds the quoted words but not that something was left out before
  // them, so the omission can come only from the record on the device.
  const quote = { text: '两条', responseId: 'r0', omission: { leading: true, trailing: false } }
  const text = '[引用: 两条]\n哪两条'
  on('/responses', () => streamOf(bytesOf(ANSWER)))
  await chat.sendMessage(text, { quote, quoteBody: '哪两条' })
  await clock.advance(0)
  on('/sessions/c1', () => done({ responses: [{ id: 'r1', input_text: text }] }))
  const restarted = openWindow()
  await restarted.selectSession('c1')
  expect(restarted.messages[0]!.quoteRecord?.quote).toEqual(quote)
  await restarted.deleteSession('c1')
  expect([...disk.keys()].filter((key) => key.startsWith('agent_chat_'))).toEqual([])
})

test('older turns come once each, and a cursor that repeats ends the paging', async () => {
  const { chat, on } = openScriptedChat()
  const turn = (id: string) => ({ id, input_text: id })
  // Both pages claim that there is more before the same cursor. Without a check for the repeat,
  // paging would go on without end.
  const pagination = { has_more_before: true, before_cursor: 'same' }
  on('/sessions/c1', ({ parameters }) =>
    done({ pagination, responses: parameters.before ? [turn('r1'), turn('r2')] : [turn('r2')] }),
  )
  await chat.selectSession('c1')
  // The first call adds `r1` and drops `r2`, which is there already. Its page names the cursor
  // that was just used, so the second call has nothing to load.
  expect([await chat.loadOlderMessages(), await chat.loadOlderMessages()]).toEqual([true, false])
  expect(shown(chat)).toEqual([['r1'], ['r2']])
})
