// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { bytesOf, done, openScriptedChat, refusal, streamOf } from '../testing/scriptedAgent'
import { type Composer, useComposer } from './useComposer'
import { type AgentDraftTransfer, useTransfer } from './useTransfer'

const quote = { text: 'tea', responseId: 'r1', omission: { leading: false, trailing: true } }
/**
 * A hand-over that fills every part except the insight. Tests spread it and change single fields,
 * so each refusal has one cause. The owner is the user that the scripted chat is signed in as.
 */
const ARRIVING: AgentDraftTransfer = {
  draft: 'Which?',
  quote,
  owner: 'prod_1',
  sessionId: 'c1',
  insightId: '',
  memoUrls: ['https://memo.example/1'],
  image: { address: 'blob:picture', name: 'tea.png', type: 'image/png' },
}

/**
 * The composer is made in an effect scope of its own, since no component is there to own its
 * watchers. The second argument is constantly true, so these tests do not meet the answer that
 * asks for a retry.
 */
function openView() {
  const opened = openScriptedChat()
  opened.on('/sessions/c1', () => done({}))
  const composer = effectScope().run(useComposer)!
  return { ...opened, composer, ...useTransfer(composer, () => true) }
}

beforeEach(() => {
  // Just one object address can be read. Any other rejects, which imageFrom's caller turns into a
  // missing picture.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) =>
    address === 'blob:picture' ? new Response('tea') : Promise.reject(new TypeError('Load failed')),
  )
  // The copied picture gets the same address as the arriving one, so an export can be compared
  // with ARRIVING field by field.
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:picture')
  vi.spyOn(URL, 'revokeObjectURL').mockReturnValue()
})

test('what is handed over arrives whole, its memos in the draft', async () => {
  const { acceptTransfer, exportTransfer } = openView()
  expect(await acceptTransfer(ARRIVING)).toEqual({ ok: true })
  // Accepting writes the memo address behind the text and empties the queue, so a second hand-over
  // does not bring the same memo twice.
  expect(exportTransfer()).toEqual({
    ...ARRIVING,
    draft: 'Which? https://memo.example/1 ',
    memoUrls: [],
  })
})

test('a question about an insight takes that along', async () => {
  const { on, acceptTransfer, exportTransfer } = openView()
  on('/insight-context', () => done({ insight_id: '7' }))
  on('/initialization', () => done({ initialized: true }))
  // Without a conversation id the transfer starts a new conversation first and then ties it to
  // insight 7. The export has to show both: still no id, and the insight.
  const about = { sessionId: '', insightId: '7' }
  expect(await acceptTransfer({ ...ARRIVING, ...about })).toEqual({ ok: true })
  expect(exportTransfer()).toMatchObject(about)
})

// The first two rows and the other user are refused before anything loads. The queued microtask
// runs at the first await inside acceptTransfer, so that text is caught only by the second
// wouldLose check. The missing picture and conversation also show up after loading.
test.each<[string, Partial<AgentDraftTransfer>, (composer: Composer) => unknown]>([
  ['into another text', {}, ({ setDraft }) => setDraft('Mine')],
  ['into another quote', {}, ({ setDraft }) => setDraft('', { ...quote, text: 'coffee' })],
  ['into a text that is begun while it loads', {}, ({ setDraft }) => queueMicrotask(() => setDraft('Mine'))],
  ['of another user', { owner: 'prod_2' }, () => {}],
  ['of a picture that is gone', { image: { ...ARRIVING.image!, address: 'blob:gone' } }, () => {}],
  ['of a conversation that is gone', { sessionId: 'gone' }, () => {}],
])('a hand-over %s is refused, and changes nothing in the composer', async (_, changes, write) => {
  const { composer, acceptTransfer } = openView()
  write(composer)
  expect(await acceptTransfer({ ...ARRIVING, ...changes })).toEqual({ ok: false })
  // The draft is either what the row wrote or empty, never 'Which?'. The picture must be null even
  // where it loaded well and the conversation did not.
  expect([composer.draft.value, composer.pendingImage.value]).toEqual([
    expect.stringMatching(/^(Mine)?$/),
    null,
  ])
})

test('a window that only stood by writes nothing over the draft when it goes', () => {
  const { stored } = openScriptedChat()
  const standingBy = effectScope()
  // This composer exists before 'Newer' is written, so what it holds itself is older than the
  // stored draft when its scope stops.
  standingBy.run(useComposer)
  effectScope().run(useComposer)!.setDraft('Newer', quote)
  standingBy.stop()
  expect(stored.get('draft:agent_chat_draft_1')).toBe('Newer')
  expect(effectScope().run(useComposer)!.pendingQuote.value).toEqual(quote)
})

test('a prompt of another view that cannot be sent waits in the draft', async () => {
  const { chat, composer } = openView()
  composer.setDraft('Mine')
  chat.queuePrompt('昨日回声')
  await composer.consumeQueuedPrompt()
  // The prompt goes on a line of its own behind the user's text and does not replace it.
  expect(composer.draft.value).toBe('Mine\n昨日回声')
})

test('a message leaves the field at once, whatever is typed next; it comes back, and outlasts a crash, until it is taken', async () => {
  const { chat, composer, on, clock, stored } = openView()
  // The test keeps the request open until it calls this, which makes the time between sending and
  // answer observable.
  let answer = (_: Response) => {}
  on('/responses', () => new Promise<Response>((resolve) => (answer = resolve)))
  const draft = () => [composer.draft.value, stored.get('draft:agent_chat_draft_1') ?? '']
  composer.setDraft('tea', quote)
  void composer.sendPrompt()
  // Field and quote are empty as soon as sendPrompt returns its promise, while storage still holds
  // 'tea' in case the page dies before the service answers.
  expect([composer.pendingQuote.value, ...draft()]).toEqual([null, '', 'tea'])
  composer.draft.value = 'next'
  // Storage joins the message under way and the new text, in the order they were written. A
  // refusal then puts the same two lines back in the field, with the quote.
  expect(draft()).toEqual(['next', 'tea\nnext'])
  await clock.advance(0)
  answer(refusal(500, 'busy'))
  await clock.advance(0)
  expect([composer.pendingQuote.value, ...draft()]).toEqual([quote, 'tea\nnext', 'tea\nnext'])

  on('/responses', () => streamOf(bytesOf([['response.completed', {}]])))
  void composer.sendPrompt()
  composer.draft.value = 'last'
  await clock.advance(0)
  // Once the answer completes, the sent 'tea\nnext' leaves storage and just the text typed
  // meanwhile remains.
  expect([chat.sending, ...draft()]).toEqual([false, 'last', 'last'])
})

test('a message to a conversation that is still loading is sent once that is there', async () => {
  const { chat, composer, on, asked, clock } = openView()
  on('/responses', () => streamOf(bytesOf([['response.completed', {}]])))
  void chat.selectSession('c1')
  composer.setDraft('tea')
  void composer.sendPrompt()
  // The field empties though nothing has been sent yet. The request goes out after the
  // conversation has loaded, and carries its id.
  expect(composer.draft.value).toBe('')
  await clock.advance(0)
  expect(asked('/responses')[0]!.parameters).toMatchObject({ input: 'tea', conversation: { id: 'c1' } })

  void chat.selectSession('gone')
  composer.setDraft('coffee')
  await composer.sendPrompt()
  // The conversation fails to load, so the text is back in the draft and the count of requests
  // stays at the one from before.
  expect([composer.draft.value, asked('/responses').length]).toEqual(['coffee', 1])
})

// The last column lists the draft, the stored draft and the conversation to open next, in that
// order.
test.each([
  ['arrives, and its conversation opens with the chat', true, ['', undefined, 'c1']],
  ['is in the field again if the service refuses it', false, ['tea', 'tea', '']],
])('a question that is sent as the chat closes %s', async (_, isTaken, after) => {
  const { chat, composer, on, asked, clock, stored } = openView()
  let answer = (_: Response) => {}
  on('/responses', () => new Promise<Response>((resolve) => (answer = resolve)))
  const closeChat = chat.attachView()
  composer.setDraft('tea')
  void composer.sendPrompt()
  await clock.advance(0)
  // The view closes and another opens while the request is unanswered. The draft stays empty,
  // because it is not yet known whether the question arrived.
  closeChat()
  chat.attachView()
  expect(chat.draft).toBe('')
  const response = { id: 'r1', status: 'in_progress', conversation: { id: 'c1' } } as const
  answer(
    isTaken
      ? streamOf(bytesOf([['response.created', { response }]]), { staysOpen: true })
      : refusal(500, 'busy'),
  )
  await clock.advance(0)
  expect([chat.draft, stored.get('draft:agent_chat_draft_1'), chat.pendingSessionId]).toEqual(after)
  // Closing the view must not stop an answer that the service has begun.
  expect(asked('/responses/r1/cancel')).toEqual([])
})

test('another conversation takes a question while the one before is still on its way', async () => {
  const { chat, composer, on, asked, clock } = openView()
  // The first question never gets an answer, so the second can only go out if waiting is counted
  // for each conversation apart.
  on('/responses', () => new Promise<Response>(() => {}))
  composer.setDraft('tea')
  void composer.sendPrompt()
  await clock.advance(0)
  await chat.selectSession('c1')
  composer.setDraft('coffee')
  void composer.sendPrompt()
  await clock.advance(0)
  expect(asked('/responses').map(({ parameters }) => parameters.input)).toEqual(['tea', 'coffee'])
})

test('a question that another window sends takes only itself away from here', async () => {
  const { composer, openWindow, clock, stored } = openView()
  composer.setDraft('coffee')
  const other = openWindow()
  expect(other.draft).toBe('coffee')
  // The other window takes the text off the draft now and reports later whether the service
  // accepted it. Here it did, so the same text must vanish from this window too.
  const onOutcome = other.sendOff()
  onOutcome(true)
  await clock.advance(0)
  expect(composer.draft.value).toBe('')

  // Now the windows write different texts and this one writes last, so clearing the draft after
  // the other's message would lose words.
  composer.setDraft('tea')
  other.setDraft('coffee')
  composer.setDraft('tea, and when?')
  await clock.advance(0)
  // The service answers before this window hears that anything was sent.
  other.sendOff()(true)
  await clock.advance(0)
  expect([composer.draft.value, stored.get('draft:agent_chat_draft_1')]).toEqual([
    'tea, and when?',
    'tea, and when?',
  ])
})
