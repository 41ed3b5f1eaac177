import { stat } from 'node:fs/promises'
import { basename, dirname, extname } from 'node:path'
import type { DesktopDialogs, DesktopWindow } from './desktop'

/**
 * Asks where to save a file, and answers a path with its extension: whoever replaces the whole name leaves it away, and
 * then no program knows the file. Null when the user doesn't choose.
 */
export async function askWhereToSave(
  dialogs: DesktopDialogs,
  options: Parameters<DesktopDialogs['chooseSavePath']>[0] & { name: string },
  parent?: DesktopWindow,
): Promise<string | null> {
  const extension = extname(options.name)
  const fitting = [
    extension,
    ...(options.filters ?? []).flatMap((filter) => filter.extensions.map((one) => `.${one}`)),
  ]
  const path = await dialogs.chooseSavePath(options, parent)
  if (path === null || fitting.includes(extname(path).toLowerCase())) return path
  const whole = path + extension
  if (!(await stat(whole).catch(() => null))) return whole
  // The dialog has asked about replacing another file than this one.
  return askWhereToSave(dialogs, { ...options, folder: dirname(whole), name: basename(whole) }, parent)
}
