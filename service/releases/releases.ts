/** The local service publishes nothing: the latest release is the client that came with it, unless a test announces one. */
import type { Release } from '@common/host/updates'
import type { Backend } from '../backend'

export interface Announcement {
  release: Omit<Release, 'url'>
  /** By their name in the folder of the release. */
  files: ReadonlyMap<string, Uint8Array | string>
}

export const announcements = new WeakMap<Backend, Announcement>()
