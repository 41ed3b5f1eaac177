import { isVideoFile, type MediaFile } from '@common/memos/mediaFiles'
import { host } from '../pageServices'

/** What a picture of an attachment needs to be shown, whether it has reached the service or not. */
export interface ShownFile extends MediaFile {
  url?: string
  thumbnail_url?: string
  /** The cover of a video that is not uploaded yet. */
  coverUrl?: string
  /** The file that the user picked, until the memo is synced. */
  file?: Blob | null
}

/** An object address keeps its file in memory. Each file gets one, and a picture's goes with the last who holds it. */
const objectAddresses = new WeakMap<Blob, string>()
const addressesLeft = new FinalizationRegistry<string>((address) => URL.revokeObjectURL(address))

function objectAddressOf(file: Blob): string {
  const known = objectAddresses.get(file)
  if (known) return known
  const address = URL.createObjectURL(file)
  objectAddresses.set(file, address)
  // Players read on while they play, whoever still holds the file.
  if (file.type.startsWith('image/')) addressesLeft.register(file, address)
  return address
}

/**
 * The address of an attachment's small picture: the host's own copy, the file that was picked here, which stays
 * until the memo is synced, or the service's. So a picture shows without a connection as well. Empty for a video
 * without a cover.
 */
export function getThumbnailUrl(shown: ShownFile): string {
  const { url, thumbnail_url, file } = shown
  // What follows the last "?" is a signature that changes.
  const kept = thumbnail_url && host.shared.imageCache[thumbnail_url.replace(/\?[^?]*$/, '')]
  if (kept) return `item:///${kept.localPath.split('/').map(encodeURIComponent).join('/')}`
  return isVideoFile(shown)
    ? thumbnail_url || shown.coverUrl || ''
    : getFullUrl({ file, url: thumbnail_url || url })
}

/** The address of an attachment in full size. */
export const getFullUrl = ({ url, file }: ShownFile): string => (file && objectAddressOf(file)) || url || ''
