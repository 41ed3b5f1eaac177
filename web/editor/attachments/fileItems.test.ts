import { expect, test } from 'vitest'
import { itemOf, reorderVisual, withLivePhoto } from './fileItems'
import { refusalByKind } from './preparePicture'

const items = (...files: [name: string, type: string][]) =>
  files.map(([name, type], index) => itemOf({ id: index + 1, name, type }))
const names = (list: { name: string }[]) => list.map(({ name }) => name).join(' ')

test('pictures change places among themselves', () => {
  const [a, voice, b, c] = items(['a', 'image'], ['voice', 'recorded'], ['b', 'image/png'], ['c', 'video'])
  expect(names(reorderVisual([a!, voice!, b!, c!], [c!, a!, b!]))).toBe('c voice a b')
})

test('a live photo goes with its picture', () => {
  const list = items(
    ['IMG.JPG', 'image'],
    ['img.mov', 'live_photo'],
    ['.png', 'image'],
    ['.mov', 'live_photo'],
  )
  expect(names(withLivePhoto(list, list[0]!))).toBe('IMG.JPG img.mov')
  expect(names(withLivePhoto(list, list[2]!))).toBe('.png')
})

test.each([
  ['a.svg', 'image/svg+xml', 'unsupport_file_type'],
  ['a.HEIC', 'image/heic', 'unsupport_file_type'],
  ['a.txt', 'text/plain', 'only_upload_image'],
  ['a.webp', 'image/webp', null],
])('%s', (name, type, refusal) => expect(refusalByKind({ name, type })).toBe(refusal))
