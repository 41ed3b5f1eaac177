/** The object store of the support service: it lends credentials, and takes files for as long as they last. */
import { createHash } from 'node:crypto'
import { isRecord, isText } from '@common/checks'
import type { FeedbackFile, OssStsCredentials } from '@common/service/support'
import { tokenDigest } from '../accounts/digest'
import { bearerOf } from '../accounts/sessions'
import { fileAddress } from '../files/addresses'
import { folderOf } from '../files/files'
import { findObject, storeObject } from '../files/objects'
import type { AccountCall, Call } from '../http/routes'
import { randomText } from '../random'
import { putTicket, readTicket } from '../storage/tickets'
import { httpRefusal } from './callers'

const CREDENTIALS_SECONDS = 15 * 60
const CREDENTIALS = 'support-upload'

/** Addresses expire, so a message keeps the path of its file. */
export interface StoredAttachment {
  file_type: string
  path: string
}

/** No upload of a memo's file can name a path with "~", so none can replace these. */
const prefixOf = (account: number) => `${folderOf(account)}/support~`

export function lendCredentials({ backend, session: { account } }: AccountCall): OssStsCredentials {
  const security_token = randomText(backend, 24)
  putTicket(backend, CREDENTIALS, tokenDigest(security_token), account, CREDENTIALS_SECONDS, account)
  return {
    // The token alone counts here.
    access_key_id: 'local',
    access_key_secret: '',
    security_token,
    expiration: new Date((backend.now() + CREDENTIALS_SECONDS) * 1000).toISOString(),
    host: `${backend.address}/support-files`,
  }
}

/** The account that the credentials of a request were lent to. */
export const uploaderOf = ({ backend, request }: Pick<Call, 'backend' | 'request'>): number | null =>
  readTicket<number>(backend, CREDENTIALS, tokenDigest(bearerOf(request)))

export function receiveAttachment(call: Call) {
  const { backend, request } = call
  const { day, random, name } = call.path
  const account = uploaderOf(call)
  if (account === null) return httpRefusal(403, 'The credentials are unknown or have expired')
  const digest = createHash('sha256').update(`${day}/${random}/${name}`).digest('hex').slice(0, 32)
  const path = prefixOf(account) + digest + (/\.\w{1,8}$/.exec(name!)?.[0] ?? '')
  if (findObject(backend, path)) return httpRefusal(409, 'An object has this key already')
  storeObject(backend, path, request.headers['content-type'] ?? '', request.body)
  return { url: fileAddress(backend, path) }
}

/** The files that a message names. Null when one of them is not an upload of this user's. */
export function readAttachments({ backend, fields, session }: AccountCall): StoredAttachment[] | null {
  const given: unknown = fields.all.files
  const attachments: StoredAttachment[] = []
  for (const file of Array.isArray(given) ? given : []) {
    if (!isRecord(file) || !isText(file.file_type) || !isText(file.file_url)) return null
    const path = /\/files\/([^?]+)/.exec(file.file_url)?.[1] ?? ''
    if (!path.startsWith(prefixOf(session.account)) || !findObject(backend, path)) return null
    attachments.push({ file_type: file.file_type, path })
  }
  return attachments
}

export const withAddresses = ({ backend }: Call, attachments: readonly StoredAttachment[]): FeedbackFile[] =>
  attachments.map(({ file_type, path }) => ({ file_type, file_url: fileAddress(backend, path) }))
