import type { PlainFields } from '../memos/plainFields'

/**
 * The records that the service answers with. Their dates are texts, "YYYY-MM-DD HH:mm:ss", as a clock shows
 * them at the offset that the request named in `tz`.
 */
export interface ServiceMemo extends PlainFields {
  slug: string
  /** HTML */
  content: string
  /** The name that a device gave it when it sent it first. Empty where it gave none. */
  created_as?: string
  created_at: string
  updated_at: string
  /** Null while the memo is live. A memo purged from the recycle bin comes without content, deleted long ago. */
  deleted_at: string | null
  /** 0, or a weight: the heaviest stands first among the pinned. */
  pin: number
  file_ids: number[]
  files: ServiceFile[]
  /** Answers about one memo tell these three, lists leave them out. */
  tags?: string[]
  linked_memos?: ServiceMemo[]
  backlinked_memos?: ServiceMemo[]
}

export interface ServiceFile {
  id: number
  name: string
  /** Ends at the moment that its `Expires` names, in Unix seconds. */
  url: string
  thumbnail_url: string
  /** What is said in a recording. */
  content?: string
  /** Where it lies in the object store. */
  path: string
  /** "image", "video", "audio", "file", or "live_photo" for the film of one */
  type: string
  size: number
  seconds: number | null
}

/** What the service keeps about one tag. */
export interface ServiceTag {
  id: number
  name: string
  icon_type: 'emoji' | null
  /** An emoji, or -1 without one. */
  icon_value: string | -1
  pin: 0 | 1
  order: number
  /**
   * Names that it had before, and those of tags that were merged into it. Only lists of changes tell them, without those
   * that the asking client gave up itself.
   */
  old_names?: string[]
  updated_at: string
  deleted_at: string | null
}

/** An earlier version of a memo. */
export interface ServiceMemoVersion {
  id: number
  revision_id: number
  /** The memo's HTML at that time. */
  old_value: string
  snapshot_at: string
  created_at2: string
  /** When the next version took its place. The two times above say when it was written. */
  replaced_at?: string
  /** What the change after it was about: 1 the text, 2 the attachments, 3 both. */
  change_mask: 1 | 2 | 3
  has_file_snapshot: boolean
  files: (ServiceFile & { index: number })[]
}

/** Allows uploads to the object store until it expires. */
export interface UploadSignature {
  accessid: string
  policy: string
  signature: string
  /** The folder in which the uploaded objects must lie. */
  dir: string
  /** Where to post the form. */
  host: string
  /** Unix seconds */
  expire: number
}

/** A video on its way, and the object store that takes its parts. */
export interface VideoUpload {
  id: number
  oss: {
    path: string
    cover_path: string
    region: string
    endpoint: string
    bucket: string
    credentials: { access_key_id: string; access_key_secret: string; security_token: string }
  }
}
