/**
 * A phone's photo takes 48 MB of memory wherever it is shown, however small. So every picture has a small one, for lists:
 * made when somebody first asks for it, and kept beside the picture since.
 */
import type { Backend } from '../backend'
import { findObject, readObject, SMALL, storeObject, type StoredObject } from './objects'
import { PictureMaker } from './pictureMaker'

const DRAWN_IN_PIXELS = /^image\/(?!svg)/
/** No camera writes more. */
const LARGEST_BYTES = 256 * 1024 * 1024

/** What lists show of a picture: its small one, or itself where that is no burden. Null where they can't show any. */
export async function smallPicture(backend: Backend, path: string): Promise<StoredObject | null> {
  const known = findObject(backend, path + SMALL)
  const picture = findObject(backend, path)
  if (known || !picture) return known
  if (!DRAWN_IN_PIXELS.test(picture.type) || picture.size > LARGEST_BYTES) return null
  return withMaker((maker) => makeSmall(maker, backend, picture))
}

/** What no small picture could be made of, by its content. It isn't tried again before the next start. */
const inVain = new Set<string>()

async function makeSmall(
  maker: PictureMaker,
  backend: Backend,
  picture: StoredObject,
): Promise<StoredObject | null> {
  const { path, size, content } = picture
  const smallPath = path + SMALL
  // Somebody else may have asked for it while this waited for its turn.
  const known = findObject(backend, smallPath)
  if (known || inVain.has(content)) return known
  const pieces = []
  for await (const piece of readObject(backend, path, 0, size)) pieces.push(piece)
  const made = await maker.make(Buffer.concat(pieces))
  if (made.kind === 'no-library') sayOnce(made.reason)
  if (made.kind === 'none') inVain.add(content)
  if (made.kind !== 'small') return made.kind === 'none' ? null : picture
  // By now the picture may have been replaced, or deleted with its account: nothing would ever remove this one.
  if (findObject(backend, path)?.content !== content) return null
  storeObject(backend, smallPath, 'image/webp', made.small)
  return findObject(backend, smallPath)
}

let isSaid = false
function sayOnce(reason: string) {
  if (!isSaid) console.warn(`Lists show pictures in full size, which takes longer: ${reason}`)
  isSaid = true
}

/** The one that was used last comes first: its process still runs. */
const free = [new PictureMaker(), new PictureMaker()]
const waiting: ((maker: PictureMaker) => void)[] = []

async function withMaker<Result>(work: (maker: PictureMaker) => Promise<Result>): Promise<Result> {
  const maker = free.pop() ?? (await new Promise<PictureMaker>((resolve) => waiting.push(resolve)))
  try {
    return await work(maker)
  } finally {
    const next = waiting.shift()
    if (next) next(maker)
    else free.push(maker)
  }
}
