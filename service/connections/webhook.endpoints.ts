/** An address at which other programs write memos. Who knows it may write, so it is a secret, and can be replaced. */
import { createHmac } from 'node:crypto'
import { MOST_CHARACTERS } from '@common/memos/markup'
import serviceTexts from '@common/texts/connectionsService'
import { tokenDigest } from '../accounts/digest'
import { timeZoneOf } from '../accounts/timeZone'
import type { Backend } from '../backend'
import { confirm, refuse } from '../http/answers'
import type { AccountCall, Call, Endpoints } from '../http/routes'
import { insertMemo } from '../memos/memoStore'
import { randomText } from '../random'
import { changeTime } from '../storage/changeTime'
import { zoneClock } from '../time'
import { memoMarkup } from './memoMarkup'

const { texts } = serviceTexts

/**
 * Counted per account and by the user's own calendar day, not over the last 24 hours.
 */
const MOST_MEMOS_A_DAY = 100

interface Webhook {
  account: number
  /** The first part of the address. The second follows from it, and is not stored. */
  name: string
  /** The user's day of which `written` counts the memos. */
  day: string
  written: number
}

/**
 * The same name gives the same secret as long as `ownSecret` stays. Changing `ownSecret`, the text
 * before the name or the length would end all addresses already handed out.
 */
const secretOf = ({ ownSecret }: Backend, name: string) =>
  createHmac('sha256', ownSecret).update(`webhook ${name}`).digest('hex').slice(0, 32)

/**
 * The path has neither a host nor the `/iwh` under which `write` answers.
 */
const told = (backend: Backend, name: string) => ({
  incoming_webhook: `/${name}/${secretOf(backend, name)}/`,
})

/**
 * Only the name is replaced on an existing row. `day` and `written` stay, so a new address doesn't
 * bring a new daily allowance.
 */
function reset({ backend, session }: AccountCall) {
  const name = randomText(backend, 9)
  backend.database.run(
    'INSERT INTO webhooks (account, name) VALUES (?1, ?2) ON CONFLICT (account) DO UPDATE SET name = ?2',
    [session.account, name],
  )
  return told(backend, name)
}

/**
 * The first read creates the address, so this GET can write to the database.
 */
function read(call: AccountCall) {
  const { backend, session } = call
  const known = backend.database.get<Webhook>('SELECT * FROM webhooks WHERE account = ?', session.account)
  return known ? told(backend, known.name) : reset(call)
}

async function write({ backend, fields, path, language }: Call) {
  const { database } = backend
  // The secret is worked out again from the name, so a made-up address is refused without a look
  // at the table. An address from before a reset still passes here, and fails below because no row
  // has its name.
  if (tokenDigest(path.secret!) !== tokenDigest(secretOf(backend, path.name!)))
    return refuse(texts.noWebhook[language])
  const text = fields.text('content')
  if (!text.trim() || text.length > MOST_CHARACTERS) return refuse(texts.badContent[language])
  // Awaited before the row is read. From there to the update nothing waits, so two requests in
  // this process can't both read the same count and store it plus one.
  const content = await memoMarkup(text, fields.text('content_type') === 'markdown')

  const webhook = database.get<Webhook>('SELECT * FROM webhooks WHERE name = ?', path.name!)
  if (!webhook) return refuse(texts.noWebhook[language])
  const { account } = webhook
  const today = zoneClock(timeZoneOf(backend, account)).textOf(backend.now()).slice(0, 10)
  // A count from another day is worth nothing: 100 memos on 2025-03-01 become 0 with the first
  // request on 2025-03-02.
  const written = webhook.day === today ? webhook.written : 0
  // With 99 written, this memo passes and stores 100; the next one that day is refused.
  if (written >= MOST_MEMOS_A_DAY) return refuse(texts.dayIsFull[language])
  const slug = database.write(() => {
    database.run('UPDATE webhooks SET day = ?, written = ? WHERE account = ?', [today, written + 1, account])
    const updated_at = changeTime(backend, 'memos', account)
    return insertMemo(backend, account, {
      content,
      created_at: backend.now(),
      updated_at,
      source: 'incoming_webhook',
    })
  })
  return confirm(texts.written[language], { slug })
}

/**
 * Only a signed-in user can read or replace the address. Writing needs no session, since the name
 * in the path leads to the account.
 */
export const webhookEndpoints: Endpoints = {
  account: { 'GET /api/v1/incoming_webhook': read, 'POST /api/v1/incoming_webhook/reset': reset },
  bare: { 'POST /iwh/:name/:secret': write },
}
