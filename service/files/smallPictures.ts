/**
 * A phone's photo takes 48 MB of memory wherever it is shown, however small. So every picture has a small one, for lists:
 * made when somebody first asks for it, and kept beside the picture since.
 */
import type { Backend } from '../backend'
import { findObject, readObject, SMALL, storeObject, type StoredObject } from './objects'

/** The shorter side: enough for a tile of a list on a fine screen. */
const SIDE_PX = 320
const QUALITY = 78
const DRAWN_IN_PIXELS = /^image\/(?!svg)/
/** Of the few threads that also read files and check passwords. */
const MADE_AT_ONCE = 2

/** The small picture of an object, or null where there can be none. */
export async function smallPicture(backend: Backend, path: string): Promise<StoredObject | null> {
  const smallPath = path + SMALL
  const known = findObject(backend, smallPath)
  const picture = findObject(backend, path)
  if (known || !picture || !DRAWN_IN_PIXELS.test(picture.type)) return known
  const small = await inTurn(async () => {
    const pieces = []
    for await (const piece of readObject(backend, path, 0, picture.size)) pieces.push(piece)
    return makeSmaller(Buffer.concat(pieces))
  })
  // Somebody else may have asked for it at the same moment, and be reading it by now.
  if (small && !findObject(backend, smallPath)) storeObject(backend, smallPath, 'image/webp', small)
  return findObject(backend, smallPath)
}

/** Missing on systems that it isn't made for: there lists show the pictures themselves. */
let library: Promise<typeof import('sharp').default | null> | undefined
const loadLibrary = () =>
  import('sharp').then(
    ({ default: sharp }) => sharp,
    (error: Error) => {
      console.warn(`Lists show pictures in full size, which takes longer: ${error.message.split('\n', 1)[0]}`)
      return null
    },
  )

async function makeSmaller(picture: Buffer): Promise<Buffer | null> {
  const sharp = await (library ??= loadLibrary())
  if (!sharp) return null
  try {
    return await sharp(picture, { animated: true })
      .autoOrient()
      .resize(SIDE_PX, SIDE_PX, { fit: 'outside', withoutEnlargement: true })
      .webp({ quality: QUALITY })
      .toBuffer()
  } catch {
    // Damaged, or in a format that browsers alone know.
    return null
  }
}

const turns: Promise<unknown>[] = Array.from({ length: MADE_AT_ONCE }, () => Promise.resolve())
let nextTurn = 0

function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const place = nextTurn++ % MADE_AT_ONCE
  const result = turns[place]!.then(work)
  turns[place] = result.catch(() => {})
  return result
}
