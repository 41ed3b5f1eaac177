import { expect, test } from 'vitest'
import {
  isAcceptedVideoFormat,
  normalizeVideoConfig,
  remainingStorageBytes,
  safeVideoFileName,
  shareCardVisualFiles,
} from './videoFiles'

test('what the service leaves open, or gives as nothing, has a default', () => {
  const { formats, profile, maxCoverBytes } = normalizeVideoConfig({
    video: { formats: [], standard_profile: { max_fps: 0, long_edge: 1920 } },
  })
  expect({ formats, profile, maxCoverBytes }).toEqual({
    formats: ['mp4', 'mov'],
    profile: { long_edge: 1920, short_edge: 720, max_fps: 30, video_bitrate: 2_000_000 },
    maxCoverBytes: 5_242_880,
  })
})

test.each([
  [{ max_storage: 100, used_storage: 30 }, 70],
  [{ max_storage: 100, used_storage: 150 }, 0],
  [{ used_storage: 150 }, Infinity],
  [null, Infinity],
])('room left in %o', (info, bytes) => expect(remainingStorageBytes(info)).toBe(bytes))

test.each([
  ['a.MOV', '', undefined, true],
  ['a', 'video/quicktime', undefined, true],
  ['a.webm', 'video/webm', undefined, false],
  ['a', 'video/webm', ['WEBM'], true],
  ['a', '', undefined, false],
])('%s of type "%s" for %o: %s', (name, type, formats, isAccepted) =>
  expect(isAcceptedVideoFormat({ name, type }, formats)).toBe(isAccepted),
)

test.each([
  ['a/b.c.mov', 'a_b.c.mp4'],
  ['', 'video.mp4'],
  ['.mov', 'video.mp4'],
  ['a\nb', 'a_b.mp4'],
  [`${'x'.repeat(300)}.mov`, `${'x'.repeat(250)}.mp4`],
  [`${'x'.repeat(249)}🌱🌱🌱.mov`, `${'x'.repeat(249)}.mp4`],
])('%j is sent as %j', (name, sent) => expect(safeVideoFileName(name)).toBe(sent))

test('a share card shows only the videos that have a cover', () => {
  const files = [
    { type: 'image', url: 'a' },
    { type: 'video', url: 'b', thumbnail_url: 'c' },
    { type: 'video', url: 'd' },
    { type: 'recorded', url: 'e' },
  ]
  expect(shareCardVisualFiles(files).map(({ type, url }) => type + url)).toEqual(['imagea', 'videob'])
})
