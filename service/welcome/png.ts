import { crc32, deflateSync } from 'node:zlib'

/** A picture of red, green and blue bytes as a PNG file. */
export function encodePng(width: number, height: number, colours: Uint8Array): Uint8Array {
  const row = width * 3
  const lines = Buffer.alloc((row + 1) * height)
  // Each line starts with how it was filtered; as a difference to the line above, smooth colours shrink best.
  const up = 2
  for (let y = 0; y < height; y++) {
    lines[y * (row + 1)] = up
    for (let x = 0; x < row; x++)
      lines[y * (row + 1) + 1 + x] = colours[y * row + x]! - (y > 0 ? colours[(y - 1) * row + x]! : 0)
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set([8, 2], 8) // 8 bits for each of three colours
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([signature, chunk('IHDR', header), chunk('IDAT', deflateSync(lines)), chunk('IEND')])
}

function chunk(kind: string, data: Uint8Array = new Uint8Array()): Buffer {
  const size = Buffer.alloc(4)
  size.writeUInt32BE(data.length)
  const content = Buffer.concat([Buffer.from(kind), data])
  const check = Buffer.alloc(4)
  check.writeUInt32BE(crc32(content))
  return Buffer.concat([size, content, check])
}
