/** A live photo is a picture whose moving half is another file of the memo with the same name. */
import type { MemoFile } from '@web/data'

const MOVIE = /\.(?:mp4|mov|m4v|webm|ogv|ogg|avi|wmv|flv|mkv|3gpp?|mpe?g|m2ts|mts|ts)$/i

const pathOf = ({ url = '' }: MemoFile): string => url.split(/[?#]/, 1)[0]!

function nameWithoutEnd(file: MemoFile): string {
  const name = file.name || pathOf(file).split('/').at(-1)!
  return (/^(.+)\.[^.]*$/.exec(name)?.[1] ?? name).toLowerCase()
}

const isMovie = (file: MemoFile): boolean =>
  MOVIE.test(file.name) || MOVIE.test(pathOf(file)) || /live_photo|video/i.test(file.type)

/** The moving half of a picture, if it has one. */
export function livePhotoVideo(picture: MemoFile, files: readonly MemoFile[]): MemoFile | undefined {
  const name = picture.type.includes('image') && nameWithoutEnd(picture)
  if (!name) return undefined
  return files.find((file) => file !== picture && isMovie(file) && nameWithoutEnd(file) === name)
}
