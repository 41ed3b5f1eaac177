import { expect, test } from 'vitest'
import type { MemoFile } from '@web/data'
import { livePhotoVideo } from './livePhotos'

const file = (name: string, type: string, url?: string): MemoFile => ({ id: 1, name, type, url })

test.each([
  [file('IMG_1.HEIC', 'image/heic'), file('img_1.mov', 'live_photo'), true],
  [
    file('', 'image', 'https://a.b/IMG_1.jpg?sign=1.mov'),
    file('', 'live_photo', 'https://a.b/img_1.MOV?x'),
    true,
  ],
  [file('a.jpg', 'image'), file('b.mov', 'video'), false],
  [file('a.jpg', 'image'), file('a.png', 'image'), false],
  [file('a.mp4', 'video'), file('a.mov', 'video'), false],
  [file('', 'image'), file('', 'live_photo'), false],
])('%o moves with %o: %s', (picture, other, isPair) =>
  expect(livePhotoVideo(picture, [picture, other])).toBe(isPair ? other : undefined),
)
