/** Serves the pages of the application, and nothing but them, as `kovra://./` and a file name. */
import { readFile, stat } from 'node:fs/promises'
import { basename, extname, join, normalize, resolve, sep } from 'node:path'
import { preparePage, type PageConfiguration } from '@common/pages/configuration'
import { contentTypeOf } from '@common/pages/contentTypes'
import type { SchemeRequest, SchemeResponse, SystemName } from '../platform/desktop'

/** HarmonyOS packs the files of the pages without their folders' structure. */
const OHOS_FOLDERS = ['fonts', 'css', 'js', 'img', 'images', 'media']

class RefusedPath extends Error {}

export const handleAppScheme =
  ({ pagesFolder, page }: { pagesFolder: string; page: PageConfiguration }, system: SystemName) =>
  async ({ address }: Pick<SchemeRequest, 'address'>): Promise<SchemeResponse> => {
    let path = address
    try {
      path = pathOf(address)
      const file = await findFile(path, pagesFolder, system)
      const headers = { 'content-type': contentTypeOf(file) }
      if (extname(file) !== '.html') return { status: 200, headers, body: { file } }
      return { status: 200, headers, body: preparePage(await readFile(file, 'utf8'), page) }
    } catch (error) {
      console.error(`Failed to read ${path} on kovra protocol`, error)
      const { message } = error as Error
      return error instanceof RefusedPath
        ? { status: 403, body: message }
        : { status: 404, body: `文件 ${path} 不存在或无法访问: ${message}` }
    }
  }

/**
 * The path as it was written. A URL parser would fold ".." away, and hide an attempt to leave the folder.
 * A host other than "." is the first folder: "kovra://img/a.png" names "/img/a.png".
 */
function pathOf(address: string): string {
  const [, host, path] = /^[a-z]+:\/\/([^/?#]*)([^?#]*)/i.exec(address) ?? []
  if (host === undefined || path === undefined) throw new RefusedPath(`非法路径: ${address}`)
  const decoded = decodeURI(path)
  return host === '.' || host === '' ? decoded : `/${host}${decoded}`
}

async function findFile(path: string, pagesFolder: string, system: SystemName): Promise<string> {
  // Small windows load "/index.html/#/tray": a separator at the end doesn't count.
  const relative = path.replace(/^[/\\]+/, '').replace(/(?<![/\\])[/\\]+$/, '')
  const file = resolve(pagesFolder, normalize(relative))
  if (file !== resolve(pagesFolder) && !file.startsWith(resolve(pagesFolder) + sep))
    throw new RefusedPath(`非法路径: ${path}`)
  if (system !== 'ohos') {
    if (!(await stat(file)).isFile()) throw new Error('not a file')
    return file
  }
  const name = basename(file)
  const iconFont = /^element-icons\..*\.(woff|ttf)$/.exec(name)
  const candidates = [
    file,
    ...OHOS_FOLDERS.map((folder) => join(pagesFolder, folder, name)),
    ...(iconFont ? [join(pagesFolder, 'fonts', `element-icons.${iconFont[1]}`)] : []),
  ]
  for (const candidate of candidates) if (await isFile(candidate)) return candidate
  throw new Error(`ENOENT: no such file in protocol candidates for ${path}`)
}

async function isFile(path: string): Promise<boolean> {
  try {
    return (await stat(path)).isFile()
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return false
    throw error
  }
}
