/*
 * Lets a client put a file into the folder of its account and then list it as a file of the
 * service. The service keeps no record of a running upload: the client carries a policy with
 * account and expiry, and an HMAC shows that it was made here. The pair is checked twice, from the
 * address to decide how large a body may be, and from the form before anything is stored.
 * Registering comes last, as it needs the stored object. The remaining endpoints list files and
 * add up their sizes.
 */
import { createHmac } from 'node:crypto'
import type { UploadSignature } from '@common/service/records'
import serviceTexts from '@common/texts/service'
import { hasAccount } from '../accounts/accounts'
import { RawAnswer, refuse } from '../http/answers'
import { readForm } from '../http/form'
import type { AccountCall, Call, Endpoints } from '../http/routes'
import type { Backend } from '../backend'
import { addFile, folderOf, listFiles } from './files'
import { findObject, storeObject } from './objects'

/**
 * An upload takes three steps, as with the object stores of the cloud: the service signs a policy, the client
 * posts the file with it, and then registers what it has stored.
 */

const { file: texts } = serviceTexts.texts

/**
 * In seconds, because it is added to backend.now() and the sum is later compared with it.
 */
const POLICY_SECONDS = 60 * 60
/**
 * One folder, one slash and one name, whose dots may only follow at least one other character.
 * "7/ab-1.tar.gz" fits; "7/a/b" and "7/../x" don't.
 */
const KEY = /^[\w-]+\/[\w-]+(\.[\w.+-]+)?$/

interface Policy {
  account: number
  expire: number
}

/**
 * The word "upload" keeps these signatures apart from those for videos, which are made with the
 * same secret but begin with "video".
 */
const sign = ({ ownSecret }: Backend, policy: string) =>
  createHmac('sha256', ownSecret).update(`upload ${policy}`).digest('base64url')

/**
 * What is signed is the base64url text, not the JSON in it, so the receiver can check it as it
 * came, before decoding.
 */
function signUpload(call: AccountCall): UploadSignature {
  const { backend } = call
  const { account } = call.session
  const dir = folderOf(account)
  const expire = backend.now() + POLICY_SECONDS
  const policy = Buffer.from(JSON.stringify({ account, expire } satisfies Policy)).toString('base64url')
  const signature = sign(backend, policy)
  // The form holds both too, but they must be known before a whole file is read.
  const host = `${backend.address}/upload?${new URLSearchParams({ policy, signature })}`
  return { accessid: 'kovra', policy, signature, dir, host, expire }
}

/**
 * Decides only whether a large body may come; expiry, key and account are checked in
 * receiveUpload. An address without a query gives null as its signature, which equals no digest.
 */
function mayUpload({ backend, request }: Pick<Call, 'backend' | 'request'>): boolean {
  const query = new URLSearchParams(request.url.split('?')[1])
  return query.get('signature') === sign(backend, query.get('policy') ?? '')
}

const answer = (status: number, message = '') =>
  new RawAnswer({ status, headers: { 'content-type': 'text/plain' }, body: message })

/**
 * The first text is how SQLite reports it, ENOSPC how the file system does.
 */
const isDiskFull = (error: unknown) => error instanceof Error && /disk is full|ENOSPC/.test(error.message)

async function receiveUpload({ backend, request }: Call): Promise<RawAnswer> {
  const form = await readForm(request)
  if (!form) return answer(400, 'Not a form')
  const policy = String(form.get('policy'))
  if (form.get('signature') !== sign(backend, policy)) return answer(403, 'Wrong signature')
  // Parsed only after the signature has matched, so this is the JSON that signUpload wrote and
  // needs no guard of its own.
  const { account, expire } = JSON.parse(Buffer.from(policy, 'base64url').toString()) as Policy
  const key = String(form.get('key'))
  const file = form.get('file')
  if (expire < backend.now()) return answer(403, 'The policy has expired')
  if (!key.startsWith(`${folderOf(account)}/`) || !KEY.test(key))
    return answer(403, 'The key lies outside the folder')
  if (!(file instanceof Blob)) return answer(400, 'No file')
  // The last wait in this method. The account is looked up after it, because it may be deleted
  // meanwhile.
  const bytes = new Uint8Array(await file.arrayBuffer())
  // A policy may outlast its account, and nothing would ever remove the file.
  if (!hasAccount(backend, account)) return answer(403, 'The account is gone')
  try {
    storeObject(backend, key, file.type, bytes)
  } catch (error) {
    if (isDiskFull(error)) return answer(507, 'The disk is full')
    throw error
  }
  // As with the forms of cloud stores, a client that wants 201 must ask for it; all others get 204
  // without content.
  return answer(form.get('success_action_status') === '201' ? 201 : 204)
}

function registerFile(call: AccountCall) {
  const { backend, fields, language, session } = call
  const path = fields.text('path')
  const object = findObject(backend, path)
  // A path that doesn't exist and one in another account's folder get the same refusal.
  if (!object || !path.startsWith(`${folderOf(session.account)}/`)) return refuse(texts.notUploaded[language])
  // Without a name the last piece of the path serves: "7/ab.png" becomes "ab.png".
  const name = fields.text('name') || path.slice(path.lastIndexOf('/') + 1)
  const id = addFile(backend, session.account, name, object, fields.text('type') === 'live_photo')
  return listFiles(backend, session.account, [id])[0]
}

export const uploadEndpoints: Endpoints = {
  bare: { 'POST /upload': receiveUpload },
  uploads: { 'POST /upload': mayUpload },
  account: {
    'GET /api/v1/file/oss_signature': signUpload,
    'PUT /api/v1/file': registerFile,

    // Addresses expire; this gives fresh ones.
    'GET /api/v1/file': ({ backend, fields, session }) =>
      listFiles(backend, session.account, fields.integers('ids') ?? []),

    'GET /api/v1/file/format': ({ backend, fields, language, session }) => {
      const [file] = listFiles(backend, session.account, [fields.integer('file_id') ?? 0])
      return file ? { url: file.url } : refuse(texts.missing[language])
    },

    'GET /api/v1/file/my_info': ({ backend, session }) => {
      // A sum over no rows is null, hence the coalesce. Such a query gives one row even then, so
      // the result is there.
      const { used } = backend.database.get<{ used: number }>(
        'SELECT coalesce(sum(size), 0) AS used FROM files WHERE account = ?',
        session.account,
      )!
      // No limit is named: the user's own disk is the limit.
      return { used_storage: used, video: { enabled: true, original_enabled: true } }
    },
  },
}
