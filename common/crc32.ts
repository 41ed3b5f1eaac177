/** Four tables of 256, so that four bytes are taken at a time. */
const CRC = new Int32Array(1024)
for (let byte = 0; byte < 256; byte++) {
  let crc = byte
  for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1
  CRC[byte] = crc
}
for (let place = 256; place < 1024; place++)
  CRC[place] = (CRC[place - 256]! >>> 8) ^ CRC[CRC[place - 256]! & 255]!

/** The checksum of ZIP archives. A long file is given piece by piece, each with the checksum of what came before. */
export function crc32(buffer: ArrayBuffer, before = 0): number {
  const view = new DataView(buffer)
  const size = buffer.byteLength
  let crc = ~before
  let place = 0
  for (; place + 4 <= size; place += 4) {
    crc ^= view.getInt32(place, true)
    crc =
      CRC[768 + (crc & 255)]! ^
      CRC[512 + ((crc >>> 8) & 255)]! ^
      CRC[256 + ((crc >>> 16) & 255)]! ^
      CRC[crc >>> 24]!
  }
  for (; place < size; place++) crc = CRC[(crc ^ view.getUint8(place)) & 255]! ^ (crc >>> 8)
  return ~crc >>> 0
}
