/**
 * The process that makes small pictures. It is told where to find the library, then gets one picture after another, and
 * ends with whoever started it.
 */
import { createRequire } from 'node:module'

/** What cameras and programs for pictures write. Others, drawings in markup for instance, can ask for hours of work. */
const FORMATS = ['Jpeg', 'Png', 'Webp', 'Nsgif', 'Tiff', 'Heif']
/** The shorter side: enough for a tile of a list on a fine screen. */
const SIDE_PX = 320
const QUALITY = 78
/** More than any camera's. */
const MOST_PIXELS = 160_000_000
/** In all frames of an animation. Lists show the first frame of a longer one. */
const MOST_MOVING_PIXELS = 60_000_000
const LONGEST_ANIMATING_S = 3
/**
 * A photo of 48 million pixels takes a tenth of a second, or many where much else is going on. So one is given up only if
 * it has had that much of the processor's time, too: it is never tried again.
 */
const LONGEST_MS = 8000
const MOST_WORK_MS = 4000
/** The library doesn't read the pictures of old programs, which browsers show. So many pixels are no burden to them. */
const MOST_BITMAP_PIXELS = 16_000_000

// By force: an orderly end waits for the picture that is being made.
process.on('disconnect', () => process.kill(process.pid, 'SIGKILL'))

function loadLibrary() {
  const library = createRequire(process.argv[1])('sharp')
  library.block({ operation: ['VipsForeignLoad'] })
  library.unblock({ operation: FORMATS.map((format) => `VipsForeignLoad${format}`) })
  return library
}

async function makeSmaller(sharp, picture) {
  // A photo that was cut off on its way shows as far as it goes.
  const options = { failOn: 'none', limitInputPixels: false }
  const { width, height, pages = 1 } = await sharp(picture, options).metadata()
  if (width * height > MOST_PIXELS) return null
  const draw = (animated, seconds = 0) =>
    sharp(picture, { ...options, animated })
      .timeout({ seconds })
      .autoOrient()
      .resize(SIDE_PX, SIDE_PX, { fit: 'outside', withoutEnlargement: true })
      .webp({ quality: QUALITY })
      .toBuffer()
  const moves = pages > 1 && width * height * pages <= MOST_MOVING_PIXELS
  return (moves && (await draw(true, LONGEST_ANIMATING_S).catch(() => null))) || draw(false)
}

function isHarmlessBitmap(picture) {
  const view = new DataView(picture.buffer, picture.byteOffset, picture.length)
  if (picture.length < 26 || view.getUint16(0) !== 0x424d) return false
  return Math.abs(view.getInt32(18, true) * view.getInt32(22, true)) <= MOST_BITMAP_PIXELS
}

let library
process.on('message', async (picture) => {
  try {
    library ??= loadLibrary()
  } catch (error) {
    process.send({ kind: 'no-library', reason: error.message.split('\n', 1)[0] })
    return
  }
  const [begun, workBefore] = [performance.now(), process.cpuUsage()]
  const watch = setInterval(() => {
    const { user, system } = process.cpuUsage(workBefore)
    if (performance.now() - begun > LONGEST_MS && (user + system) / 1000 > MOST_WORK_MS)
      process.send({ kind: 'small', small: new Uint8Array() })
  }, 250)
  const small = await makeSmaller(library, picture).catch(() => null)
  clearInterval(watch)
  process.send(small ? { kind: 'small', small } : { kind: isHarmlessBitmap(picture) ? 'whole' : 'none' })
})
