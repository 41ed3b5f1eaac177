import { expect, test } from 'vitest'
import { normalizeVideoConfig } from '@common/memos/videoFiles'
import { estimateTranscodeMs, fitVideoSize } from './videoRules'

const { profile } = normalizeVideoConfig()

test.each([
  [1080, 1920, 720, 1280],
  [3840, 2160, 1280, 720],
  [1440, 1080, 960, 720],
  [640, 360, 640, 360],
  [1279, 719, 1280, 720],
])('%i × %i becomes %i × %i', (sourceWidth, sourceHeight, width, height) => {
  expect(fitVideoSize(sourceWidth, sourceHeight, profile)).toEqual({ width, height })
})

test('larger, denser and H.265 videos are expected to take longer', () => {
  const plain = { codec: 'avc1.42001f', width: 1280, height: 720, fps: 30, bitrate: 2_000_000, duration: 60 }
  const heavy = { codec: 'HVC1.1', width: 1920, height: 1080, fps: 60, bitrate: 4_000_000, duration: 10 }
  expect([plain, heavy].map((probe) => estimateTranscodeMs(probe, profile))).toEqual([7500, 5966])
})
