/**
 * The rules of tag paths: "work/meeting/2024" nests three tags. Paths are held as users read them ("R&D");
 * only memos and the local tables write them as markup ("R&amp;D").
 */
import type { TagTreeNode } from './tagTree'

export const stripTagWhitespace = (text: string | null | undefined): string => (text ?? '').replace(/\s/g, '')

/** What forbids a path as the name of a tag; null when nothing does. */
export function validateTagPath(path: string): 'empty' | 'hash' | null {
  if (path.split('/').includes('')) return 'empty'
  return path.includes('#') ? 'hash' : null
}

/** The path and those above it, the shortest first: "a", "a/b", "a/b/c". */
export function tagPrefixes(path: string): string[] {
  const segments = path.split('/')
  return segments.map((_, index) => segments.slice(0, index + 1).join('/'))
}

export const tagDepth = (path: string): number => path.split('/').length

export const parentTagPath = (path: string): string => path.slice(0, Math.max(0, path.lastIndexOf('/')))

const lastSegment = (path: string): string => path.slice(path.lastIndexOf('/') + 1)

/** Where a tag comes to lie under another parent, or at the top level under an empty one. */
export const movedTagPath = (path: string, parent: string): string =>
  stripTagWhitespace(parent ? `${parent}/${lastSegment(path)}` : lastSegment(path))

/** Where a tag comes to lie one level higher: "a/b/c" becomes "a/c". */
export const dropParentSegment = (path: string): string =>
  path
    .split('/')
    .filter((_, index, segments) => index !== segments.length - 2)
    .join('/')

export const isSameOrDescendantTag = (path: string, ancestor: string | null | undefined): boolean =>
  !!ancestor && (path === ancestor || path.startsWith(`${ancestor}/`))

/** Whether a tag that moves would meet others at its new place or below it. Nobody could take them apart again. */
export const isMerge = (path: string, target: string, tagsInUse: readonly string[]): boolean =>
  tagsInUse.some((tag) => isSameOrDescendantTag(tag, target) && !isSameOrDescendantTag(tag, path))

/** The path once a tag has got another name: its own, or that of a tag below it. */
export const replaceTagPrefix = (path: string, oldTag: string, newTag: string): string =>
  isSameOrDescendantTag(path, oldTag) ? newTag + path.slice(oldTag.length) : path

export const countDescendants = ({ children }: Pick<TagTreeNode, 'children'>): number =>
  children.reduce((count, child) => count + 1 + countDescendants(child), 0)
