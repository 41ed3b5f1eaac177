import { expect, test } from 'vitest'
import { formatMediaSeconds, isVideoFile, isVisualFile } from './mediaFiles'

test('tells videos from pictures', () => {
  expect(isVideoFile({ type: 'live_photo', name: 'a.mov' })).toBe(false)
  expect(isVideoFile({ type: 'image', name: 'a.MP4' })).toBe(true)
  expect(isVideoFile({ type: '', file: { type: 'video/quicktime' } })).toBe(true)
  expect([{ type: 'image/png' }, { type: 'recorded', name: 'a.m4a' }, null].map(isVisualFile)).toEqual([
    true,
    false,
    false,
  ])
})

test.each([
  [59.9, '00:59'],
  [754, '12:34'],
  [3725, '1:02:05'],
  [-3, '00:00'],
  [undefined, '00:00'],
])('%s seconds', (seconds, text) => expect(formatMediaSeconds(seconds)).toBe(text))
