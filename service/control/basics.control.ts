/*
 * Lets tests prepare accounts, sessions, memos and faults, and read back what came of them: stored
 * memos, logged requests, mails and captcha answers. Sessions and memos name their account by
 * email, which `knownAccount` turns into a row or an error. Whatever throws here reaches the test
 * as a 400 with the error's text. An account must therefore be created before a session is opened
 * or memos are written for it.
 */
import { createAccount } from '../accounts/accounts'
import { captchaAnswer } from '../accounts/captcha'
import { tokenDigest } from '../accounts/digest'
import { deviceOf, openSession } from '../accounts/sessions'
import { noteTimeZone } from '../accounts/timeZone'
import { listMemos } from '../memos/memoJson'
import { randomText } from '../random'
import { knownAccount, type Controls } from './controls'
import type { Fault } from './faults'
import { writeMemos, type ControlMemo } from './memos'

/** An account that a test wants. */
export interface ControlAccount {
  email: string
  password?: string
  name?: string
  language?: string
  /** "Asia/Shanghai". A page that signs in tells its own. */
  time_zone?: string
  /** A time with its zone, for an account that is not new. */
  created_at?: string
  /** Asks for a code when a device signs in for the first time. */
  verifies_new_devices?: boolean
}

const NOTHING = {}

export const basicControls: Controls = {
  'POST accounts': async ({ backend, body }) => {
    const account = body as ControlAccount
    const id = await createAccount(backend, {
      email: account.email,
      // Hashing takes its time by design; an account without a password is there at once.
      password: account.password ?? '',
      name: account.name ?? account.email,
      language: account.language ?? 'zh',
    })
    // `createAccount` answers null instead of throwing when the email is taken. Without this check
    // the updates below would run with no id.
    if (id === null) throw new Error(`There is an account for ${account.email} already`)
    // These extras are applied after the insert, because `createAccount` is not given them and
    // they need the new id.
    if (account.verifies_new_devices)
      backend.database.run('UPDATE accounts SET verifies_new_devices = 1 WHERE id = ?', id)
    // SQLite turns the text into Unix seconds and heeds its zone: `2024-01-01T08:00:00+08:00`
    // becomes 1704067200, midnight UTC.
    if (account.created_at)
      backend.database.run('UPDATE accounts SET created_at = unixepoch(?) WHERE id = ?', [
        account.created_at,
        id,
      ])
    if (account.time_zone) noteTimeZone(backend, id, account.time_zone)
    return { id }
  },

  'POST session': ({ backend, body, request }) => {
    const { email, legacy } = body as { email: string; legacy?: boolean }
    const account = knownAccount(backend, email)
    // The usual session belongs to the device that the request's own headers tell of, so the
    // test's request decides which device it is.
    if (!legacy) return openSession(backend, account.id, deviceOf(request))
    // A legacy token begins with the account's id, as in `7|…` for account 7. The table gets only
    // its digest, so this answer is the test's one chance to learn it.
    const token = `${account.id}|${randomText(backend, 24)}`
    backend.database.run('INSERT INTO legacy_tokens VALUES (?, ?)', [tokenDigest(token), account.id])
    return { access_token: token }
  },

  'POST memos': ({ backend, body }) => {
    const { email, memos } = body as { email: string; memos: ControlMemo[] }
    return { slugs: writeMemos(backend, knownAccount(backend, email).id, memos) }
  },
  'GET memos': ({ backend, query }) => {
    const account = knownAccount(backend, query.get('email') ?? '')
    // The id is `?2` here, not `?1`: the values in this list are numbered from two.
    return listMemos(backend, 0, 'WHERE account = ?2 ORDER BY created_at, id', [account.id])
  },

  'POST faults': ({ faults, body }) => {
    // Faults are kept in the order of these requests, and the earliest one that matches is used
    // first.
    faults.add(body as Fault)
    return NOTHING
  },
  'DELETE faults': ({ faults }) => {
    faults.clear()
    return NOTHING
  },

  'GET requests': ({ requests }) => requests.list(),
  'DELETE requests': ({ requests }) => {
    requests.clear()
    return NOTHING
  },

  'GET mails': ({ mails }) => mails,
  'GET captcha': ({ backend, query }) => ({ code: captchaAnswer(backend, query.get('code_key') ?? '') }),
}
