/** Pictures that go with a question. They lie in the account's folder of objects, and go with it. */
import type { Backend } from '../../backend'
import { folderOf } from '../../files/files'
import { findObject, storeObject } from '../../files/objects'
import { readForm } from '../../http/form'
import type { AccountCall } from '../../http/routes'
import { randomText } from '../../random'
import { refusals } from '../refusals'

const TYPES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp']
const LARGEST_BYTES = 20 * 1024 * 1024

/**
 * The account is part of the path, so an id is looked up in the folder of the account that asks,
 * and another account's picture is not found with it.
 */
export const picturePath = (account: number, id: string): string => `${folderOf(account)}/agent-${id}`

export const hasPicture = (backend: Backend, account: number, id: string): boolean =>
  findObject(backend, picturePath(account, id)) !== null

/**
 * An unreadable form, a missing file and a plain text field end in the same refusal as a wrong
 * type. A file of exactly 20971520 bytes still passes.
 */
export async function receivePicture({ backend, request, session }: AccountCall) {
  const file = (await readForm(request))?.get('file')
  if (!(file instanceof Blob) || !TYPES.includes(file.type) || file.size > LARGEST_BYTES)
    return refusals.noPicture
  const id = randomText(backend, 12)
  storeObject(backend, picturePath(session.account, id), file.type, new Uint8Array(await file.arrayBuffer()))
  return { file_id: id }
}
