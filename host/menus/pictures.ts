import { randomUUID } from 'node:crypto'
import { readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import type { HostBasics } from '../basics'
import { EnhancedLogger } from '../log/logging'
import type { DesktopWindow } from '../platform/desktop'
import { askWhereToSave } from '../platform/savePath'
import type { CacheManager } from '../session/imageCache'
import { hostFetch, logProxyPolicyEvent } from '../session/proxy'

const log = new EnhancedLogger('app')

const EXTENSIONS = ['png', 'jpg', 'jpeg', 'gif']
const EMBEDDED = /^data:image\/(\w+);base64,(.*)$/s

export interface PictureNeeds extends Pick<HostBasics, 'desktop' | 'shared' | 'translator'> {
  cache: CacheManager
}

/** Saves and copies pictures of pages, wherever the page has them from. */
export class PictureSaver {
  constructor(private readonly needs: PictureNeeds) {}

  async save(address: string, window: DesktopWindow): Promise<void> {
    const { desktop, translator } = this.needs
    const { $t } = translator
    try {
      const path = await askWhereToSave(
        desktop.dialogs,
        {
          title: $t('electron.menu.context.saveImage'),
          name: `${Date.now()}.${extensionOf(address)}`,
          button: $t('electron.menu.context.save'),
          filters: [{ name: 'Images', extensions: EXTENSIONS }],
        },
        window,
      )
      if (path === null) return
      log.info('Saving image:', path)
      await writeFile(path, await this.read(address))
      log.info('Image saved successfully.')
    } catch (error) {
      log.info('Error saving image:', error)
      await desktop.dialogs.showMessage(
        {
          kind: 'error',
          title: $t('hostBoxes.saveImageFailed.title'),
          message: $t('hostBoxes.saveImageFailed.message'),
          buttons: [$t('common.confirm')],
        },
        window,
      )
    }
  }

  async copy(address: string): Promise<void> {
    const file = join(tmpdir(), `kovra-${randomUUID()}`)
    try {
      await writeFile(file, await this.read(address), { mode: 0o600, flag: 'wx' })
      if (!(await this.needs.desktop.shell.copyPicture(file))) log.warn('The picture could not be copied')
    } catch (error) {
      log.error('Error copying image:', error)
    } finally {
      await rm(file, { force: true })
    }
  }

  /** Where others find the picture, too: not the file that the client keeps of it. */
  publicAddress(address: string): string {
    return this.needs.cache.sourceOf(address) ?? address
  }

  private async read(address: string): Promise<Uint8Array> {
    const [, , embedded] = EMBEDDED.exec(address) ?? []
    if (embedded !== undefined) return Buffer.from(embedded, 'base64')
    const file = this.needs.cache.fileOf(address)
    if (file !== null) return readFile(file)
    const { disableSystemProxy } = this.needs.shared
    logProxyPolicyEvent('request:saveImage', disableSystemProxy, { method: 'get', url: address })
    const response = await hostFetch(address, this.needs)
    if (!response.ok) throw new Error(`The picture's place answered ${response.status}`)
    return new Uint8Array(await response.arrayBuffer())
  }
}

/** Some desktops don't add the extension of the chosen filter to the name. */
function extensionOf(address: string): string {
  const [, type] = EMBEDDED.exec(address) ?? []
  const extension = type ?? extname(address.split(/[?#]/)[0] ?? '').slice(1)
  return EXTENSIONS.includes(extension) ? extension : 'png'
}
