/**
 * One user's way through all that the service does, for the tests that hold every endpoint to the same rules. It makes
 * a thing of every kind, and asks for each by its id. What it deletes is a spare, so that one of each kind stays.
 */
import { getMemoUrl } from '@common/pages/memoAddress'
import { REPORT_YEAR } from '@common/service/annualReport'
import type { Parameters } from '@common/service/signature'
import { SUPPORT_APP_ID } from '@common/service/support'
import { memosOnSubjects } from '../map/subjects'
import type { TestService } from '../support/service'
import type { Answer, Step } from './steps'

/**
 * The reset in `join` and the change in `keepAccount` both set this same value again, so it still
 * opens the account once the tour has ended.
 */
export const PASSWORD = 'secret-1'

export interface Tourist {
  /** Stands in all that they write, and in their address. */
  word: string
  id: number
  email: string
  /**
   * The access token of the login by email. The refresh that follows in `join` gives an answer
   * that is dropped, so this first token serves the whole tour.
   */
  token: string
}

/** `send` sends one step, and answers once the work that it started is done. */
export async function takeTour(
  service: TestService,
  word: string,
  send: (step: Step) => Promise<Answer>,
): Promise<Tourist> {
  // `ask` reads this object anew at each call, so setting `bearer` once after `join` signs in all
  // the later steps.
  const keys = { bearer: '' }
  // `rest` is spread last, so `keys` in it replace the usual ones as a whole. A step with `{ keys:
  // { policy, signature } }` carries no bearer at all.
  async function ask(route: string, values: Parameters = {}, rest: Partial<Step> = {}) {
    // The step gets a copy of the keys. If `send` holds on to it, setting `keys.bearer` later
    // doesn't change what it shows.
    const answer = await send({ route, values, keys: { ...keys }, ...rest })
    // Because a refusal throws here, the steps below can take fields out of the data without
    // looking at the verdict.
    if (answer.isRefusal) throw new Error(`The tour ends at ${route}: ${answer.verdict} ${answer.text}`)
    return answer.data as Answer['data']
  }
  // Each party is played once without a state. `join`, `keepAccount` and `connectPrograms` play
  // them again with one.
  for (const party of ['wechat', 'notion', 'huawei']) await service.playOutside({ party })
  const { email, token } = await join({ service, word, ask })
  // `join` passes its own keys for its signed-in steps, since this is set only when it has
  // returned. All the helpers below count on it.
  keys.bearer = token
  // The account is found by its final address, so this can't come before `join`. It comes before
  // the voice, insight and agent steps.
  await service.setAiPace(email, 0)

  const guide = { service, word, ask, email, token }
  const { id } = await keepAccount(guide)
  // The order from here on follows the data: the file ids go into the memos, the slugs into the
  // look back and the insight, and the insight's id into the talk with the agent.
  const files = await uploadFiles(guide)
  const slugs = await writeMemos(guide, files)
  await arrangeTags(guide)
  await lookBack(guide, slugs)
  // The argument is awaited first, so the insight is finished before the agent hears of it.
  await talkToAgent(guide, await gainInsight(guide, slugs))
  await connectPrograms(guide)
  await askForHelp(guide)
  return { word, id, email, token }
}

interface Guide {
  service: TestService
  word: string
  email: string
  token: string
  /** Answers the data. A refusal ends the tour. */
  ask(route: string, values?: Parameters, rest?: Partial<Step>): Promise<Answer['data']>
}

/**
 * The bytes are plain text, and only the type says that it is a PNG. The same kind of blob stands
 * in for video parts and screenshots too.
 */
const picture = (word: string) => new Blob([`a picture of a ${word}`], { type: 'image/png' })

/**
 * Registers under a first address with a Huawei binding, resets the password, logs in, and then
 * moves the account to its lasting address. Email and token are left out of the parameter because
 * they are what this makes.
 */
async function join({ service, word, ask }: Omit<Guide, 'email' | 'token'>) {
  // Asks for a new captcha at each call and gets its solution from the test service by the key.
  // The result has the field names of the request, so that it can be spread into the values.
  async function captcha() {
    const { code_key } = await ask('GET /api/v1/app/captcha')
    return { captcha_code_key: code_key, captcha_code: await service.captcha(code_key) }
  }
  const [first, email, password] = [`first.${word}@mail.example`, `${word}@mail.example`, PASSWORD]
  // The identity is the tourist's word, so two tours with different words come as two different
  // Huawei users.
  const { code } = await service.playOutside<{ code: string }>({
    party: 'huawei',
    state: 'authorised',
    identity: word,
  })
  const { binding_token } = await ask('POST /api/v2/huawei_account/login_by_code', { code })
  await ask('POST /api/v1/user/send_verify_code', { email: first, ...(await captcha()) })
  // The code can be read only after the step above has had it mailed. The reset and the change of
  // address below keep the same order.
  const verify_code = await service.mailedCode(first)
  const newcomer = { email: first, password, name: word, binding_token, registration_request_id: word }
  await ask('POST /api/v2/user/register', { ...newcomer, verify_code })
  await ask('POST /api/v1/password/send_verify_code1234', { email: first, ...(await captcha()) })
  // Sets the password to what it already was, so that the login below works with the same
  // constant.
  await ask('POST /api/v1/password/reset', {
    email: first,
    password,
    verify_code: await service.mailedCode(first),
  })
  // A code that is never used.
  await ask('POST /api/v1/password/send_verify_code1234', { email: first, ...(await captcha()) })
  const { auth } = await ask('POST /api/v2/user/login_by_email', {
    email: first,
    password,
    ...(await captcha()),
  })
  const { refresh_token, access_token: token } = auth as Record<'refresh_token' | 'access_token', string>
  await ask('POST /api/v2/auth/refresh', { refresh_token })

  // `keys.bearer` in `takeTour` isn't set until this function returns, so the token is handed over
  // step by step.
  const signedIn = { keys: { bearer: token } }
  // The first address gets a code that nobody spends. The second is the one that the account moves
  // to, and its code is read just below.
  for (const wished of [`unused.${email}`, email])
    await ask('POST /api/v1/user_email/send_verify_code_to_new_email', { email: wished }, signedIn)
  const change = { password, new_email: email, new_verify_code: await service.mailedCode(email) }
  await ask('POST /api/v1/user_email/update_email', change, signedIn)
  return { email, token }
}

async function keepAccount({ service, word, email, ask }: Guide): Promise<{ id: number }> {
  // Old and new are equal, so the step runs in full and `PASSWORD` stays valid.
  const passwords = { oldPassword: PASSWORD, newPassword: PASSWORD, newPassword2: PASSWORD }
  await ask('POST /api/v1/user/update_password', passwords)
  await ask('POST /api/v1/user/update_profile', { name: word, language: 'en' })
  await ask('POST /api/v1/user_setting', { type: 1010, value: word })
  // A token of the older form, sent in place of the tourist's own for the exchange only.
  const bearer = await service.legacyToken(email)
  const { auth } = await ask(
    'POST /api/v2/auth/exchange',
    { exchange_request_id: word },
    { keys: { bearer } },
  )
  // Revokes the token that the exchange has just given, not the one that the tour goes on with.
  await ask('POST /api/v2/login_device/revoke', { token_id: auth.token_id })
  await ask('POST /api/v1/wechat_account/generate_oa_bind_qrcode')
  // Plays the other side of the QR code: the WeChat user with this identity is bound to the
  // account, after the code was asked for.
  await service.playOutside({ party: 'wechat', state: 'bound', email, identity: word })
  return ask('GET /api/v1/user/me')
}

/** Answers the ids of a picture and a video. */
async function uploadFiles({ service, word, email, ask }: Guide): Promise<number[]> {
  const file = picture(word)
  const { dir, policy, signature } = await ask('GET /api/v1/file/oss_signature')
  const path = `${dir}/picture.png`
  // The form is let in by policy and signature instead of the bearer. The key has to lie under the
  // `dir` that came with them.
  await ask('POST /upload', { key: path }, { keys: { policy, signature }, body: 'file-form', file })
  const { id, url } = await ask('PUT /api/v1/file', { path, name: `${word}.png` })
  // The link carries its own leave in the query. Its parameters become the keys of the two
  // requests below, which go without a bearer.
  const keys = Object.fromEntries(new URL(url).searchParams)
  for (const method of ['GET', 'HEAD'])
    await ask(`${method} /files/:folder/:name`, { folder: dir, name: 'picture.png' }, { keys })
  await ask('GET /api/v1/file', { ids: [id] })
  await ask('GET /api/v1/file/format', { file_id: id })
  await ask('PUT /api/v1/file/:id/content', { id, content: word })
  // Says what the voice will be heard as. It has to be set before the file is submitted, since the
  // work is done by the time that step answers.
  await service.scriptAi(email, { subject: 'voice', text: word })
  const { task_id } = await ask('POST /api/v1/voice/file/submit', { file_id: id })
  await ask('GET /api/v1/voice/file/status/:task', { task: task_id })

  // Starts a video, opens an upload in parts with the credentials it was given, and sends part 1.
  // It stops there, and the `ask` that it answers lets the caller end the upload with `DELETE` or
  // `POST`.
  async function beginVideo(request_id: string) {
    const { id, oss } = await ask('POST /api/v1/file/video/uploads', { request_id, name: `${word}.mp4` })
    // The path is a folder and a name: `a/b.mp4` gives `b.mp4`. The folder is taken to be the same
    // `dir` as for the picture.
    const object = { folder: dir, name: oss.path.split('/')[1] }
    const keys = { bearer: oss.credentials.security_token }
    const { uploadId } = await ask('POST /objects/:folder/:name', { ...object, uploads: 1 }, { keys })
    const part = { ...object, uploadId, partNumber: 1 }
    await ask('PUT /objects/:folder/:name', part, { keys, body: 'bytes', file })
    return { id, ask: (method: string) => ask(`${method} /objects/:folder/:name`, part, { keys }) }
  }
  // Stays open on purpose, so that an upload which has begun but not ended is there as well.
  await beginVideo('unfinished')
  const spare = await beginVideo('spare')
  // The parts are dropped at the store first, and then the service forgets the upload.
  await spare.ask('DELETE')
  await ask('DELETE /api/v1/file/video/uploads/:id', { id: spare.id })
  const video = await beginVideo('whole')
  await ask('POST /api/v1/file/video/uploads/:id/credentials', { id: video.id })
  // Puts the parts together at the store. Only then is the service told that the video is
  // complete.
  await video.ask('POST')
  await ask('POST /api/v1/file/video/uploads/:id/complete', { id: video.id, has_cover: 1 })
  // The id of the upload and the id of the file differ. The memos need the latter, which is read
  // from the completed upload.
  return [id, (await ask('GET /api/v1/file/video/uploads/:id', { id: video.id })).file.id]
}

/** Enough for a map and a report on the year. Answers their slugs. */
async function writeMemos({ service, word, email, ask }: Guide, file_ids: number[]): Promise<string[]> {
  // Gives each memo the tourist's tag and word, for the filters and the search later, and moves it
  // into the year of the report. Only the leading digits of the date change, so month, day and
  // time stay.
  const memos = memosOnSubjects(50).map(({ content, created_at }) => ({
    content: `${content}<p>#${word} ${word}</p>`,
    created_at: created_at.replace(/^\d+/, String(REPORT_YEAR)),
  }))
  // The first two are set aside to be deleted. The slugs that go back to the caller are without
  // them, so later steps only meet memos that still exist.
  const [spare, other, ...slugs] = await service.addMemos(email, memos)
  const content = `<p>#${word}/walks ${getMemoUrl(slugs[0]!)}</p>`
  const { slug } = await ask('POST /api/v2/memo', { content, file_ids })
  await ask('PUT /api/v1/memo', { content, file_ids })
  // Each round appends its own version, so the text differs both times and there is something to
  // restore below.
  for (const version of ['v1', 'v2'])
    await ask(`PUT /api/${version}/memo/:slug`, { slug, content: content + version, file_ids })
  await ask('PUT /api/v1/memo/:slug/created_at', { slug, created_at: '2024-01-05 09:30:00' })
  await ask('GET /api/v1/memo/:slug/revisions', { slug })
  // Takes the first version in the list. An empty list would end the tour here with an error.
  const [{ id: version }] = await ask('GET /api/v2/memo/:slug/versions', { slug })
  await ask('POST /api/v2/memo/:slug/versions/:version/restore', { slug, version })
  await ask('GET /api/v1/memo/:slug', { slug })
  await ask('POST /api/v1/memo/:slug/pin', { slug })
  await ask('POST /api/v1/memo/:slug/unpin', { slug })
  // The spare is deleted, restored, deleted again together with `other`, and at last removed by
  // force. `other` stays among the deleted ones.
  await ask('DELETE /api/v2/memo/:slug', { slug: spare })
  await ask('POST /api/v1/memo/:slug/restore', { slug: spare })
  await ask('DELETE /api/v2/memo/batch-delete', { memo_slugs: [spare, other] })
  await ask('POST /api/v1/memo/batch_force_delete', { slugs: [spare] })
  await ask('PUT /api/v1/memo/float/update', { memo_slugs: [slug] })
  await ask('GET /api/v1/memo/updated', { latest_updated_at: 0, latest_slug: slug })

  // A table with a header and one row, the least that an import can bring in.
  const file = new Blob([`content,created_at\nan imported ${word},2024-01-05 09:30:00\n`])
  const { task_id } = await ask('POST /api/v2/memo/imports', {}, { body: 'file-form', file })
  await ask('GET /api/v2/memo/imports/:id', { id: task_id })
  return slugs
}

async function arrangeTags({ word, ask }: Guide): Promise<void> {
  // The pinned tag is a child of the word, and is renamed and then deleted with its memos under
  // the new name. The word itself stays a tag, which the steps after this filter by.
  const { id } = await ask('POST /api/v1/tag/pin', { tag: `${word}/spare` })
  await ask('POST /api/v1/tag/icon', { tag: word, icon_type: 'emoji', icon_value: '🌱' })
  await ask('PUT /api/v1/tag/:id', { id, name: `${word}/renamed` })
  await ask('PUT /api/v1/tag/memo/delete', { tag: `${word}/renamed` })
  await ask('POST /api/v1/tag/tree', { tag_tree: [word] })
}

/**
 * Takes the first two of the slugs that were kept. This `other` isn't the deleted one in
 * `writeMemos`.
 */
async function lookBack({ word, ask }: Guide, [slug, other]: string[]): Promise<void> {
  const rule = { allow_tags: [word], deny_tags: ['work'], time_period: 'all' }
  const { id } = await ask('PUT /api/v1/notify_setting', rule)
  await ask('PUT /api/v1/notify_setting/:id', { id, ...rule })
  await ask('POST /api/v1/notify_memo_progress', { progress: 1 })
  await ask('GET /api/v1/memo/:slug/recommended', { slug })
  await ask('POST /api/v1/memo/recommend_ignore', { recommend_target: slug, memo_slug: other, action: 'add' })
  await ask('POST /api/v1/search', { query: `${word} coffee` })
  await ask('GET /api/v1/annual_report/detail')
  await ask('POST /api/v1/contour/compute')
  await ask('POST /api/v1/memories/coldstart', { begin_at: '2020-01-01', end_at: '2040-01-01', tags: [word] })
  // Written before the chat below, which asks for an answer with these notes in it.
  await ask('PUT /api/v1/memories/docs', { user_md: `- a ${word}` })
  await ask('POST /api/v1/memories/chat', { with_memory_docs: true })
}

/** Answers the id of an insight. */
async function gainInsight({ word, ask }: Guide, slugs: string[]): Promise<string> {
  const days = { date_range: 'custom', start_date: '2020-01-01', end_date: '2040-01-01' }
  const scope = { ...days, tag_range: 'include', tags: [word] }
  const perspective = { title: word, desc: word, prompt: word, scope }
  // This perspective stays, and the second task below is made from its id. The one after it is the
  // spare that is changed through both versions of the API and then deleted.
  const { id: template_id } = await ask('POST /api/v2/memo/insight/templates', perspective)
  const { id: spare } = await ask('POST /api/v1/memo/insight/template', perspective)
  await ask('PUT /api/v1/memo/insight/template/:id', { id: spare, ...perspective })
  await ask('PUT /api/v2/memo/insight/templates/:id', { id: spare, ...perspective })
  await ask('PUT /api/v2/memo/insight/templates/:id/scope', { id: spare, ...scope })
  await ask('DELETE /api/v2/memo/insight/templates/:id', { id: spare })

  // A task on three chosen memos, deleted at once. The one that stays is made from the template,
  // and its id is what the agent is asked about.
  const { task_id } = await ask('POST /api/v2/memo/insight/tasks', { memo_slugs: slugs.slice(0, 3) })
  await ask('DELETE /api/v1/memo/insight/:id', { id: task_id })
  const { task_id: id } = await ask('POST /api/v2/memo/insight/tasks', { template_id })
  await ask('GET /api/v2/memo/insight/tasks/:id/stream', { id })
  await ask('POST /api/v2/memo/insight/tasks/:id/viewed', { id })
  await ask('GET /api/v2/memo/insight/tasks/:id', { id })
  return id
}

async function talkToAgent({ word, ask }: Guide, insight_id: string): Promise<void> {
  const say = (values: Parameters) => ask('POST /api/v1/agent/responses', values)
  await ask('POST /api/v1/agent/initialize')
  await ask('POST /api/v1/agent/onboarding')
  await ask('PUT /api/v1/agent/settings', { agent_name: word })
  await ask('GET /api/v1/agent/insight-context', { insight_id })
  const { file_id } = await ask('POST /api/v1/agent/files', {}, { body: 'file-form', file: picture(word) })
  const { id, conversation } = await say({ input: `What about the ${word}?`, insight_id })
  // The longer form of an input: a list of messages with parts, here a text and the uploaded
  // picture. The first question used a plain string.
  const input = [{ content: [{ text: `A ${word}` }, { file_id }] }]
  await say({ input, conversation, metadata: { client_message_id: word } })
  await ask('GET /api/v1/agent/responses/:id', { id, stream: 'true', starting_after: 0 })
  await ask('POST /api/v1/agent/responses/:id/cancel', { id })
  await ask('GET /api/v1/agent/sessions/:id', { id: conversation.id })
  await ask('POST /api/v1/agent/sessions/:id/read', { id: conversation.id, through_response_id: id })

  await say({ input: `每天 9:00 提醒我看 ${word}` })
  // No conversation is passed, so the answer names its own, and that one is deleted below. The
  // list of tasks that is read afterwards must still hold two.
  const spare = await say({ input: `每天 10:00 提醒我喂 ${word}` })
  await ask('DELETE /api/v1/agent/sessions/:id', { id: spare.conversation.id })
  // The expression means every day at 8:00. It is used both for a task of the tourist and for a
  // built-in one.
  const schedule = { enabled: true, schedule_type: 'cron', schedule_expr: '0 8 * * *' }
  const { tasks } = await ask('GET /api/v1/agent/cron-tasks')
  await ask('PUT /api/v1/agent/cron-tasks/:id', { id: tasks[0].id, ...schedule })
  await ask('DELETE /api/v1/agent/cron-tasks/:id', { id: tasks[1].id })
  const [{ builtin_key: key }] = (await ask('GET /api/v1/agent/cron-tasks/builtin')).tasks
  await ask('PUT /api/v1/agent/cron-tasks/builtin/:key', { key, ...schedule })

  const { session_key } = await ask('POST /api/v1/agent/weixin/login/start')
  await ask('POST /api/v1/agent/weixin/login/status', { session_key })
}

async function connectPrograms({ service, word, token, ask }: Guide): Promise<void> {
  // The address has its parts between slashes: `a/b/c` gives the name `b` and the secret `c`.
  const [, name, secret] = (await ask('GET /api/v1/incoming_webhook')).incoming_webhook.split('/')
  await ask(
    'POST /iwh/:name/:secret',
    { name, content: word, content_type: 'markdown' },
    { keys: { secret } },
  )

  for (const name of [word, 'spare']) await ask('POST /api/v1/oauth/static-tokens', { name })
  // Two tokens were made and the first in the list goes, so one remains.
  const [{ id }] = (await ask('GET /api/v1/oauth/static-tokens')).items
  await ask('DELETE /api/v1/oauth/static-tokens/:id', { id })

  for (const client_id of PROGRAMS) {
    // 43 characters is the length of a SHA-256 hash in base64url without padding, as S256 sends
    // it. The tour never trades a code in, so no verifier has to match.
    const challenge = { code_challenge_method: 'S256', code_challenge: 'c'.repeat(43) }
    // The programs must be known before the tour, through `registerPrograms`, which uses the same
    // ids and the same address.
    const request = { client_id, redirect_uri: PROGRAM_ADDRESS, state: 'state', ...challenge }
    await ask('POST /oauth/authorize', request, { keys: { token }, body: 'page-form' })
  }
  await ask('DELETE /api/v1/oauth/clients/:id', { id: PROGRAMS[0] })

  // The state is made by the service and stands only in the address that it answers. It has to
  // come back with the code from Notion.
  const state = new URL((await ask('GET /api/v1/notion_sync/oauth_url')).url).searchParams.get('state')
  const workspace = { workspace_name: word, databases: [{ id: 'notes', name: word }] }
  const { code } = await service.playOutside<{ code: string }>({
    party: 'notion',
    state: 'confirmed',
    ...workspace,
  })
  await ask('POST /api/v1/notion_sync/finish_oauth', { state, code })
  await ask('POST /api/v1/notion_sync/database', { database_id: 'notes' })
}

async function askForHelp({ word, ask }: Guide): Promise<void> {
  const { security_token: bearer } = await ask('POST /api/v1/sdk/aliyun/getoss')
  const { url } = await ask(
    `PUT /support-files/${SUPPORT_APP_ID}/:day/:random/:name`,
    { day: '20260102', random: 'abc', name: 'screen.png' },
    { keys: { bearer }, body: 'bytes', file: picture(word) },
  )
  const files = [{ file_type: 'image', file_url: url }]
  const { order_no } = await ask('POST /api/v1/sdk/feedback/create', {
    feedback_type: 'bug',
    content: word,
    files,
  })
  await ask('POST /api/v1/sdk/feedback/chat', { order_no, content: `${word} again`, files })
  await ask('POST /api/v1/sdk/feedback/detail', { order_no })
  await ask('POST /api/v1/sdk/feedback/solved', { order_no })
  // Needs at least one notification. With an empty list, taking `id` out of it throws.
  const [{ id }] = await ask('GET /api/v1/notification/mine')
  await ask('POST /api/v1/notification/:id/mark_as_read', { id })
}

/**
 * The first is let in and then let go by the tour, and the second keeps its access.
 */
const PROGRAMS = ['spare', 'reader']
const PROGRAM_ADDRESS = 'https://program.example/back'

/** The programs that a tour lets in. They belong to no account. */
export async function registerPrograms(service: TestService): Promise<void> {
  for (const client_id of PROGRAMS)
    await service.control('POST', 'programs', {
      client_id,
      client_name: client_id,
      redirect_uris: [PROGRAM_ADDRESS],
    })
}
