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
  const picture = findObject(backend, path)
  if (!picture || findObject(backend, path + SMALL)) return findSmall(backend, path)
  const { type, size, content } = picture
  if (!DRAWN_IN_PIXELS.test(type) || size > LARGEST_BYTES || inVain.has(content)) return null
  const made =
    beingMade.get(content) ??
    withMaker((maker) => makeSmall(maker, backend, picture)).finally(() => beingMade.delete(content))
  beingMade.set(content, made)
  return made
}

/** An empty one says that none can be made in time. */
function findSmall(backend: Backend, path: string): StoredObject | null {
  const small = findObject(backend, path + SMALL)
  return small?.size ? small : null
}

/** By the content of the pictures: whoever asks again waits for the same. */
const beingMade = new Map<string, Promise<StoredObject | null>>()

/** What no small picture could be made of, by its content. It isn't tried again before the next start. */
const inVain = new Set<string>()

async function makeSmall(
  maker: PictureMaker,
  backend: Backend,
  picture: StoredObject,
): Promise<StoredObject | null> {
  const { path, size, content } = picture
  const pieces = []
  for await (const piece of readObject(backend, path, 0, size)) pieces.push(piece)
  const made = await maker.make(Buffer.concat(pieces))
  if (made.kind === 'no-library') sayOnce(made.reason)
  if (made.kind === 'none') inVain.add(content)
  if (made.kind !== 'small') return made.kind === 'none' ? null : picture
  // By now the picture may have been replaced, or deleted with its account: nothing would ever remove this one.
  if (findObject(backend, path)?.content !== content) return null
  storeObject(backend, path + SMALL, 'image/webp', made.small)
  return findSmall(backend, path)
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
    // The last one is most likely still in sight.
    const next = waiting.pop()
    if (next) next(maker)
    else free.push(maker)
  }
}
