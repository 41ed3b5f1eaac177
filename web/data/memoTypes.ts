/**
 * The types of memos that the sidebar leads to. Each has a counter and is a filter of lists. A new one is a line in
 * `memoTypes`, and its text.
 */
import type sidebarTexts from '@common/texts/sidebar'
import type { MemoFile, MemoRecord } from './records'

const isImage = (file: MemoFile): boolean => !!file.type?.startsWith('image')
export const isRecording = (file: MemoFile): boolean =>
  file.type === 'audio' || !!file.type?.startsWith('record')
export const isVideo = (file: MemoFile): boolean => file.type === 'video'

/** What tells the type of a memo. The index keeps it for all memos. */
export interface MemoContents {
  tags: readonly string[]
  images: number
  links: number
  hasRecording: boolean
  hasVideo: boolean
}

export const contentsOf = ({ tags, files, links }: MemoRecord): MemoContents => ({
  tags: tags ?? [],
  images: files?.filter(isImage).length ?? 0,
  links: links?.length ?? 0,
  hasRecording: !!files?.some(isRecording),
  hasVideo: !!files?.some(isVideo),
})

interface Type {
  holds: (memo: MemoContents) => boolean
  /** Its name among the stored counts. */
  count: string
  icon: string
  text: keyof (typeof sidebarTexts)['texts']['memo_submenu']
  /** As events name it. */
  tracked: string
}

/** By what the store and the page's address call them, in the order of the sidebar. */
export const memoTypes = {
  notag: {
    holds: ({ tags }) => !tags.length,
    count: 'no_tag',
    icon: 'icon-tag',
    text: 'no_tag',
    tracked: 'no_tag',
  },
  image: {
    holds: ({ images }) => images > 0,
    count: 'image',
    icon: 'icon-image',
    text: 'with_image',
    tracked: 'has_image',
  },
  video: {
    holds: ({ hasVideo }) => hasVideo,
    count: 'video',
    icon: 'icon-video',
    text: 'with_video',
    tracked: 'has_video',
  },
  record: {
    holds: ({ hasRecording }) => hasRecording,
    count: 'record',
    icon: 'record',
    text: 'with_voice',
    tracked: 'has_voice',
  },
  link: {
    holds: ({ links }) => links > 0,
    count: 'link',
    icon: 'icon-link',
    text: 'with_link',
    tracked: 'has_link',
  },
} as const satisfies Record<string, Type>

export type MemoType = keyof typeof memoTypes
export type MemoKind = (typeof memoTypes)[MemoType]['count']

export const isMemoType = (type: string | null | undefined): type is MemoType =>
  Object.hasOwn(memoTypes, type ?? '')
