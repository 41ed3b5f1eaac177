/** Measures and trims the folder of the pictures that the host keeps. */
import { isNumber, isText } from '@common/checks'
import type { CacheManager } from '../session/imageCache'
import { command, nothing, type Channel } from './ipcHub'

const MEGABYTE = 1024 * 1024

const isThreshold = (value: unknown): value is number | string => isNumber(value) || isText(value)

export const keptPictureChannels = (cache: CacheManager): readonly Channel[] => [
  command('getTempSize', nothing, async (_nothing, from) =>
    from.send('callbackTempSize', ((await cache.size()) / MEGABYTE).toFixed(2)),
  ),
  command('delAllOrBigtemp', isThreshold, (megabytes) => cache.trim((Number(megabytes) || 0) * MEGABYTE)),
]
