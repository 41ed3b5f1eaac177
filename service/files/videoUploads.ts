/*
 * Takes a video in parts through a small object store and makes it a file of the account. A row in
 * video_uploads holds each upload together, from its opening until it is cancelled. The account's
 * endpoints find that row by account and id, those of the object store by the signed token that
 * describe hands out. Parts must be joined into an object before the upload can be completed;
 * completing writes the file's id into the row, and from then on the object store refuses changes
 * and cancelling does nothing.
 */
import { createHmac } from 'node:crypto'
import type { VideoUpload } from '@common/service/records'
import serviceTexts from '@common/texts/service'
import type { Backend } from '../backend'
import { RawAnswer, refuse } from '../http/answers'
import { jsonResponse } from '../http/exchange'
import type { AccountCall, Call, Endpoints } from '../http/routes'
import { randomText } from '../random'
import { addFile, folderOf, listFiles } from './files'
import { deleteObject, deleteParts, findObject, joinParts, storeObject, storePart } from './objects'
import { videoSeconds } from './videoSeconds'

/**
 * A video goes up in parts, so that it can go on where it stopped:
 *
 *     PUT    {endpoint}/{path}                                  stores a whole object, a cover for instance
 *     POST   {endpoint}/{path}?uploads                          begins an upload in parts: {"uploadId"}
 *     PUT    {endpoint}/{path}?uploadId=…&partNumber=1          stores a part; all but the last have one size
 *     POST   {endpoint}/{path}?uploadId=…                       makes the parts one object
 *     DELETE {endpoint}/{path}?uploadId=…                       forgets them
 *
 * The security token of the session's credentials travels as the bearer token.
 */

interface UploadRow {
  id: number
  account: number
  name: string
  path: string
  /**
   * Chosen at the opening, whether or not a cover ever comes.
   */
  cover_path: string
  /**
   * Null until the upload is completed, then the id of the file made from it. This alone tells a
   * running upload from a finished one.
   */
  file: number | null
}

const { file: texts } = serviceTexts.texts

/**
 * An upload that takes longer asks the credentials endpoint for a new token; its paths stay the
 * same.
 */
const CREDENTIAL_SECONDS = 60 * 60

/**
 * The account is part of the condition, so the id of somebody else's upload looks like one that
 * doesn't exist.
 */
function findUpload({ backend, path, session }: AccountCall): UploadRow | null {
  return backend.database.get<UploadRow>('SELECT * FROM video_uploads WHERE account = ? AND id = ?', [
    session.account,
    Number(path.id),
  ])
}

/**
 * Covers the id and the end, so neither can be changed in a token. For upload 7 the signed text is
 * "video 7 1700003600", for example.
 */
const sign = ({ ownSecret }: Backend, id: number, end: number) =>
  createHmac('sha256', ownSecret).update(`video ${id} ${end}`).digest('base64url')

/** Where the parts go, and the leave to put them there. */
function describe({ backend }: AccountCall, upload: UploadRow): VideoUpload {
  const end = backend.now() + CREDENTIAL_SECONDS
  return {
    id: upload.id,
    oss: {
      path: upload.path,
      cover_path: upload.cover_path,
      region: 'local',
      endpoint: `${backend.address}/objects`,
      bucket: 'kovra',
      credentials: {
        access_key_id: 'kovra',
        access_key_secret: '',
        security_token: `${upload.id}.${end}.${sign(backend, upload.id, end)}`,
      },
    },
  }
}

function openUpload(call: AccountCall) {
  const { backend, fields, session } = call
  const name = fields.text('name') || 'video.mp4'
  // Video and cover share the random part: "trip.mov" with a png cover gets a path ending in
  // ".mov" and one ending in "-cover.png".
  const path = `${folderOf(session.account)}/${randomText(backend, 15)}`
  const extension = name.endsWith('.mov') ? 'mov' : 'mp4'
  const cover = fields.text('cover_extension') === 'png' ? 'png' : 'jpg'
  const requestId = fields.text('request_id')
  // Asked again, because the answer was lost, it is the same upload.
  backend.database.run(
    `INSERT OR IGNORE INTO video_uploads (account, request_id, name, path, cover_path) VALUES (?, ?, ?, ?, ?)`,
    [session.account, requestId, name, `${path}.${extension}`, `${path}-cover.${cover}`],
  )
  // Read back instead of using the values from above: on a repeated request the insert is ignored,
  // and the paths that count are those of the first one. This relies on account and request_id
  // being unique together in the table.
  const upload = backend.database.get<UploadRow>(
    'SELECT * FROM video_uploads WHERE account = ? AND request_id = ?',
    [session.account, requestId],
  )
  return describe(call, upload!)
}

/**
 * Can be repeated without harm: a finished upload gives its file again, which the endpoint for the
 * state of an upload makes use of.
 */
async function completeUpload({ backend, fields, language, session }: AccountCall, upload: UploadRow) {
  const { database } = backend
  const object = findObject(backend, upload.path)
  if (!object) return refuse(texts.notUploaded[language])
  // Awaited before the write, whose function runs without waiting. Other requests may be answered
  // meanwhile, so the row is read again inside.
  const seconds = await videoSeconds(backend, object)
  const file = database.write(() => {
    // As it is now: the same request may have come twice.
    const now = database.get<Pick<UploadRow, 'file'>>(
      'SELECT file FROM video_uploads WHERE id = ?',
      upload.id,
    )
    // If another request finished first, its file is the answer and no second one is added. 0
    // stands for an upload that was cancelled during the wait.
    if (!now || now.file !== null) return now?.file ?? 0
    // The type is set here, because a video sent whole was stored with whatever content type its
    // request named.
    const id = addFile(backend, session.account, upload.name, { ...object, type: 'video/mp4' })
    // Null where the header of the video doesn't tell its length.
    database.run('UPDATE files SET seconds = ? WHERE id = ?', [seconds, id])
    // The client's word isn't enough: the cover must have arrived, too.
    if (fields.integer('has_cover') && findObject(backend, upload.cover_path))
      database.run('UPDATE files SET cover = ? WHERE id = ?', [upload.cover_path, id])
    database.run('UPDATE video_uploads SET file = ? WHERE id = ?', [id, upload.id])
    return id
  })
  return { file: listFiles(backend, session.account, [file])[0] }
}

function cancelUpload({ backend }: AccountCall, upload: UploadRow) {
  // The file now lives from these objects, so a finished upload keeps them.
  if (upload.file !== null) return null
  for (const path of [upload.path, upload.cover_path]) deleteObject(backend, path)
  // The space belongs to it: contentOf names parts by path, space and uploadId, so this is how the
  // names of all parts of this path begin, whatever their uploadId.
  deleteParts(backend, `${upload.path} `)
  backend.database.run('DELETE FROM video_uploads WHERE id = ?', upload.id)
  return null
}

/**
 * Looks up the upload in the address for an endpoint and refuses where the account has none, so
 * that the endpoints themselves can count on a row.
 */
const withUpload =
  (run: (call: AccountCall, upload: UploadRow) => unknown) =>
  (call: AccountCall): unknown => {
    const upload = findUpload(call)
    return upload ? run(call, upload) : refuse(texts.notUploaded[call.language])
  }

const status = (code: number) => new RawAnswer({ status: code, headers: {}, body: '' })

/**
 * Put together again from the two pieces of the address, in the form in which the row holds its
 * paths.
 */
const pathOf = ({ path }: Pick<Call, 'path'>) => `${path.folder}/${path.name}`

/** The upload whose token a request to the object store brings, where it allows this path. */
function uploadOf(call: Pick<Call, 'backend' | 'path' | 'request'>): UploadRow | null {
  const { backend, request } = call
  // The token is id, end and signature with dots between; base64url has no dots, so it splits
  // cleanly. Without a header the signature is undefined, which equals no digest.
  const [id, end, signature] = (request.headers.authorization ?? '').replace('Bearer ', '').split('.')
  // The end can be believed only because the signature covers it.
  if (signature !== sign(backend, Number(id), Number(end)) || Number(end) < backend.now()) return null
  const upload = backend.database.get<UploadRow>('SELECT * FROM video_uploads WHERE id = ?', Number(id))
  // A token opens just two paths, the video and the cover of its own upload.
  return upload && [upload.path, upload.cover_path].includes(pathOf(call)) ? upload : null
}

/**
 * Lets a request through to the object store only with a fitting token, 403 otherwise, and only
 * while the upload is unfinished, 409 otherwise: the content of a finished file mustn't change
 * under it.
 */
const withObject =
  (run: (call: Call, path: string) => RawAnswer) =>
  (call: Call): RawAnswer => {
    const upload = uploadOf(call)
    if (!upload) return status(403)
    return upload.file === null ? run(call, pathOf(call)) : status(409)
  }

/** The parts of one path only: another upload can't be reached with this one's token. */
const contentOf = ({ fields }: Call, path: string) => `${path} ${fields.text('uploadId')}`

/**
 * The list under "uploads" decides who may send a large body, before the handler under "bare"
 * checks the token again. Bare endpoints get no signature or session check from the handler of
 * requests, so withObject has to do it.
 */
export const videoUploadEndpoints: Endpoints = {
  account: {
    'POST /api/v1/file/video/uploads': openUpload,
    'POST /api/v1/file/video/uploads/:id/credentials': withUpload(
      (call, upload) => describe(call, upload).oss,
    ),
    'POST /api/v1/file/video/uploads/:id/complete': withUpload(completeUpload),
    'GET /api/v1/file/video/uploads/:id': withUpload((call, upload) =>
      upload.file === null ? { id: upload.id } : completeUpload(call, upload),
    ),
    'DELETE /api/v1/file/video/uploads/:id': withUpload(cancelUpload),
  },

  uploads: { 'PUT /objects/:folder/:name': (call) => uploadOf(call) !== null },
  bare: {
    'PUT /objects/:folder/:name': withObject((call, path) => {
      const { backend, fields, request } = call
      // Parts count from 1 in the address but from 0 in the store: partNumber=3 is stored as 2,
      // and a missing number means the first.
      if (fields.has('uploadId'))
        storePart(backend, contentOf(call, path), (fields.integer('partNumber') ?? 1) - 1, request.body)
      else storeObject(backend, path, request.headers['content-type'] ?? '', request.body)
      return status(200)
    }),
    'POST /objects/:folder/:name': withObject((call, path) => {
      // An empty value counts as present, so a plain "?uploads" is enough. The new id is only a
      // random text and isn't stored: it comes back in the addresses of the parts.
      const { backend, fields } = call
      if (fields.has('uploads')) return new RawAnswer(jsonResponse({ uploadId: randomText(backend, 12) }))
      return status(joinParts(backend, contentOf(call, path), path, 'video/mp4') ? 200 : 400)
    }),
    'DELETE /objects/:folder/:name': withObject((call, path) => {
      deleteParts(call.backend, contentOf(call, path))
      return status(204)
    }),
  },
}
