/**
 * Transcripts of recordings. This service can't hear, so a recognition fails and says why: any text in its answer would
 * take the place of a memo. Tests script one with the subject "voice".
 */
import serviceTexts from '@common/texts/service'
import voiceTexts from '@common/texts/voiceService'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { listFiles } from '../files/files'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { takeScript } from '../simulation/ai'
import { readDocument, writeDocument } from '../storage/documents'
import { tidyTranscript } from './tidyTranscript'

const missing = ({ language }: AccountCall) => refuse(serviceTexts.texts.file.missing[language])

/** A recording has one task, the last, and lends it its id. */
function submit(call: AccountCall) {
  const { backend, fields, language, session } = call
  const [file] = listFiles(backend, session.account, [fields.integer('file_id') ?? 0])
  if (!file) return missing(call)
  const { text, error } = takeScript(backend, session.account, 'voice') ?? {}
  const task =
    text === undefined || error
      ? { status: 'failed', text: '', error_message: error ?? voiceTexts.texts.cannotHear[language] }
      : { status: 'completed', text }
  writeDocument(backend, session.account, `voice-task-${file.id}`, task)
  return { task_id: String(file.id) }
}

function storeTranscript(call: AccountCall) {
  const { backend, fields, path, session } = call
  const id = Number(path.id) || 0
  backend.database.run('UPDATE files SET content = ? WHERE account = ? AND id = ?', [
    fields.text('content'),
    session.account,
    id,
  ])
  return listFiles(backend, session.account, [id])[0] ?? missing(call)
}

export const voiceEndpoints: Endpoints = {
  account: {
    'POST /api/v1/voice/file/submit': submit,
    'GET /api/v1/voice/file/status/:task': (call) =>
      readDocument(call.backend, call.session.account, `voice-task-${call.path.task}`)?.value ??
      missing(call),
    'PUT /api/v1/file/:id/content': storeTranscript,
    ...behindAiSwitch({
      'POST /api/v1/recorded/polish': ({ fields }) => ({ output: tidyTranscript(fields.text('content')) }),
    }),
  },
}
