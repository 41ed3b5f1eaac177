/**
 * Writes a PNG strip by strip. The platform's own encoder holds the page up for a second and more where a picture is
 * tall, and has no way to pause.
 */
import { crc32 } from '@common/crc32'

const SIGNATURE = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]
const BYTES_PER_PIXEL = 4
/** Eight bits a channel, with transparency. */
const PIXEL_FORMAT = [8, 6, 0, 0, 0]
/** Each byte is written as its difference from the one above it: much of a text is blank. */
const FILTER_UP = 2

function chunk(name: string, content: Uint8Array): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(content.length + 12)
  const view = new DataView(bytes.buffer)
  view.setUint32(0, content.length)
  for (let place = 0; place < 4; place++) bytes[4 + place] = name.charCodeAt(place)
  bytes.set(content, 8)
  view.setUint32(bytes.length - 4, crc32(bytes.slice(4, -4).buffer))
  return bytes
}

function header(width: number, height: number): Uint8Array {
  const bytes = new Uint8Array(13)
  const view = new DataView(bytes.buffer)
  view.setUint32(0, width)
  view.setUint32(4, height)
  bytes.set(PIXEL_FORMAT, 8)
  return bytes
}

/** `strips` are whole rows, from the top down. */
export async function pngFile(
  width: number,
  height: number,
  strips: AsyncIterable<Uint8ClampedArray>,
): Promise<Blob> {
  const rowBytes = width * BYTES_PER_PIXEL
  const packer = new CompressionStream('deflate')
  const packed = new Response(packer.readable).blob()
  const writer = packer.writable.getWriter()
  let above = new Uint8ClampedArray(rowBytes)
  for await (const strip of strips) {
    const rows = strip.length / rowBytes
    const filtered = new Uint8Array(strip.length + rows)
    for (let row = 0, from = 0, to = 0; row < rows; row++) {
      filtered[to++] = FILTER_UP
      for (let place = 0; place < rowBytes; place++, from++)
        filtered[to++] = strip[from]! - (row ? strip[from - rowBytes]! : above[place]!)
    }
    above = strip.slice(-rowBytes)
    await writer.write(filtered)
  }
  await writer.close()
  const pixels = new Uint8Array(await (await packed).arrayBuffer())
  const parts = [
    Uint8Array.from(SIGNATURE),
    chunk('IHDR', header(width, height)),
    chunk('IDAT', pixels),
    chunk('IEND', new Uint8Array()),
  ]
  return new Blob(parts, { type: 'image/png' })
}
