/** Has the service write a memo's text anew from its recording. The text that goes stays in the memo's history. */
import { isRecord, isText } from '@common/checks'
import { escapeText } from '@common/memos/markup'
import { DBUtil, isLocalSlug, type MemoFile, type MemoRecord } from '@web/data'
import { ApiClient, environment, servicePath } from '@web/services'
import { wait } from '@web/services/timers'

const POLL_EVERY_MS = 2000
/**
 * With 2000 ms before each poll, 100 polls wait 200 seconds, plus the time of the requests, before
 * 'timeout'.
 */
const MOST_POLLS = 100
const POLISH_TIMEOUT_MS = 120_000

type Named = Pick<MemoRecord, 'id' | 'slug'>
/**
 * The message is mostly a short code such as 'busy', but may be the service's own error text.
 */
type VoiceResult = { ok: true; memo: MemoRecord } | { ok: false; message: string }

const failure = (message: string): VoiceResult => ({ ok: false, message })

/** Two cards may show one recording: its request runs once. */
function oneAtATime(run: (memo: Named, file: MemoFile) => Promise<VoiceResult>) {
  // Each wrapped function has its own set, so transcribing and polishing don't block each other. A
  // second call for the same file is turned away with 'busy', not queued.
  const running = new Set<number>()
  return async (memo: Named, file: MemoFile): Promise<VoiceResult> => {
    if (isLocalSlug(memo.slug)) return failure('offline')
    if (running.has(file.id)) return failure('busy')
    running.add(file.id)
    // Also runs when the work throws; otherwise the file would stay 'busy' for as long as the page
    // lives.
    return run(memo, file).finally(() => running.delete(file.id))
  }
}

/**
 * The text is escaped because it goes into markup. A failed edit comes back as an Error value, not
 * as an exception, and is told apart by its name.
 */
async function replaceText({ id, slug }: Named, text: string, file?: Pick<MemoFile, 'id' | 'content'>) {
  const memo = await DBUtil.replaceMemoText({ id, slug }, `<p>${escapeText(text)}</p>`, file)
  if (!(memo instanceof Error)) return { ok: true, memo } as const
  return failure(memo.name === 'MemoNotFound' ? 'memo_not_found' : 'edit_failed')
}

/**
 * Gives the transcript as a plain string and a failure as an object; the caller tells them apart
 * with isText.
 */
async function awaitTranscript(task: string | number): Promise<string | VoiceResult> {
  for (let poll = 0; poll < MOST_POLLS; poll++) {
    await wait(environment.clock, POLL_EVERY_MS)
    const answer = await ApiClient.get<{ status?: string; text?: string; error_message?: string } | null>(
      servicePath`/voice/file/status/${task}`,
      {},
      { silent: 'failures' },
    )
    // A poll that fails leaves the status undefined, so it only uses up one turn and the loop goes
    // on.
    const { status, text, error_message } = (answer.kind === 'done' && answer.data) || {}
    if (status?.toLowerCase() === 'completed') return text?.trim() ? text : failure('empty')
    if (status?.toLowerCase() === 'failed') return failure(error_message || 'failed')
  }
  return failure('timeout')
}

/**
 * The transcript is stored with the file first and put into the memo afterwards. If storing fails,
 * the memo keeps its old text.
 */
export const retranscribeVoiceFile = oneAtATime(async (memo, { id, url }) => {
  if (!url) return failure('invalid')
  const submitted = await ApiClient.post<{ task_id?: string; taskId?: string } | null>(
    '/voice/file/submit',
    { file_url: url, file_id: String(id) },
    { isForm: true },
  )
  const task = submitted.kind === 'done' && (submitted.data?.task_id ?? submitted.data?.taskId)
  if (!task) return failure('submit_failed')
  const content = await awaitTranscript(task)
  if (!isText(content)) return content
  const stored = await ApiClient.put(servicePath`/file/${id}/content`, { content }, { isForm: true })
  if (stored.kind !== 'done') return failure('put_file_failed')
  // Fields from the service override the content sent, but the id comes last and so stays that of
  // this file.
  return replaceText(memo, content, { content, ...(isRecord(stored.data) ? stored.data : {}), id })
})

export const polishVoiceTranscript = oneAtATime(async (memo, file) => {
  const content = file.content?.trim()
  if (!content) return failure('no_content')
  const options = { isForm: true, timeout: POLISH_TIMEOUT_MS }
  const answer = await ApiClient.post('/recorded/polish/', { content, prompt: '' }, options)
  if (answer.kind !== 'done') return failure('polish_failed')
  const fields = isRecord(answer.data) ? answer.data : {}
  // The first field with more than blanks wins: { output: ' ', text: 'Hello' } gives 'Hello'.
  const text = [fields.output, fields.text, fields.content, fields.result]
    .filter(isText)
    .find((one) => one.trim())
  return text ? replaceText(memo, text.trim()) : failure('empty')
})
