/*
 * Fetches the bytes of a picture in a page and writes them to a chosen file, offers them to the
 * clipboard or turns them into an address. Saving and copying begin with `readOrTell`, which picks
 * the source by the form of the address and tells the user when reading fails, so its callers just
 * stop on null. Later failures are told by the method in which they happen. The format is read
 * from the bytes, never from the address.
 */
import { randomUUID } from 'node:crypto'
import { readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { HostBasics } from '../basics'
import { EnhancedLogger } from '../log/logging'
import type { DesktopWindow } from '../platform/desktop'
import { askWhereToSave } from '../platform/savePath'
import type { CacheManager } from '../session/imageCache'
import { hostFetch, logProxyPolicyEvent } from '../session/proxy'

const log = new EnhancedLogger('app')

const EXTENSIONS = ['png', 'jpg', 'jpeg', 'gif']
/**
 * The `s` flag lets the data run over line breaks.
 */
const EMBEDDED = /^data:image\/[\w+.-]+;base64,(.*)$/s

export interface PictureNeeds extends Pick<HostBasics, 'desktop' | 'shared' | 'translator'> {
  cache: CacheManager
}

/** Saves and copies pictures of pages, wherever the page has them from. */
export class PictureSaver {
  constructor(private readonly needs: PictureNeeds) {}

  async save(address: string, window: DesktopWindow): Promise<void> {
    const { desktop, translator } = this.needs
    const { $t } = translator
    // Read before the dialog opens, because the suggested name needs the extension that the
    // content gives.
    const picture = await this.readOrTell(address, window)
    if (!picture) return
    try {
      const path = await askWhereToSave(
        desktop.dialogs,
        {
          title: $t('electron.menu.context.saveImage'),
          name: `${Date.now()}.${extensionOf(picture)}`,
          button: $t('electron.menu.context.save'),
          filters: [{ name: 'Images', extensions: EXTENSIONS }],
        },
        window,
      )
      // Null means that no place was chosen, which is no failure and needs no message.
      if (path === null) return
      log.info('Saving image:', path)
      await writeFile(path, picture)
      log.info('Image saved successfully.')
    } catch (error) {
      log.info('Error saving image:', error)
      await this.tell('saveImageFailed', window)
    }
  }

  async copy(address: string, window: DesktopWindow): Promise<void> {
    const picture = await this.readOrTell(address, window)
    if (!picture) return
    // The clipboard gets the picture by way of a file. A random name keeps two copies at the same
    // time apart.
    const file = join(tmpdir(), `kovra-${randomUUID()}`)
    const offer = async (content: Uint8Array) => {
      await writeFile(file, content, { mode: 0o600 })
      return this.needs.desktop.shell.copyPicture(file)
    }
    try {
      // The picture is offered as it is first. Just when that is refused is it converted and
      // written over the same file for a second try.
      if (!(await offer(picture)) && !(await offer(await asPng(picture))))
        throw new Error('No program reads it')
    } catch (error) {
      log.error('Error copying image:', error)
      await this.tell('copyImageFailed', window)
    } finally {
      // Runs after success and failure alike. With `force`, a file that was never written is no
      // error.
      await rm(file, { force: true })
    }
  }

  /** Copies where others find the picture, too: not the file that the client keeps of it. */
  async copyAddress(address: string, window: DesktopWindow): Promise<void> {
    const { cache, desktop } = this.needs
    // For a kept picture this is the address it came from, for any other the address as the page
    // has it.
    if (!isInPage(address)) return desktop.shell.copyText(cache.sourceOf(address) ?? address)
    // A `blob:` address means nothing outside its page, so the whole picture is copied as a
    // `data:` address instead.
    const picture = await this.readOrTell(address, window)
    if (picture) desktop.shell.copyText(dataAddressOf(picture))
  }

  private async readOrTell(address: string, window: DesktopWindow): Promise<Uint8Array | null> {
    try {
      // The `await` is needed here: without it a failed read would pass by this `catch` and the
      // user would not be told.
      return await (isInPage(address) ? window.readPicture() : this.read(address))
    } catch (error) {
      log.info('Error reading image:', error)
      await this.tell('imageOutOfReach', window)
      return null
    }
  }

  private async read(address: string): Promise<Uint8Array> {
    // The nearest source comes first: data inside the address, then the file in the cache, and the
    // network last.
    const [, embedded] = EMBEDDED.exec(address) ?? []
    if (embedded !== undefined) return Buffer.from(embedded, 'base64')
    const file = this.needs.cache.keptFileOf(address)
    if (file !== null) return readFile(file)
    const { disableSystemProxy } = this.needs.shared
    logProxyPolicyEvent('request:saveImage', disableSystemProxy, { method: 'get', url: address })
    const response = await hostFetch(address, this.needs)
    // An answer such as 404 does not make a fetch fail by itself, and its body would be saved as
    // if it were the picture.
    if (!response.ok) throw new Error(`The picture's place answered ${response.status}`)
    return new Uint8Array(await response.arrayBuffer())
  }

  private async tell(
    what: 'saveImageFailed' | 'copyImageFailed' | 'imageOutOfReach',
    window: DesktopWindow,
  ): Promise<void> {
    const { desktop, translator } = this.needs
    const { $t } = translator
    await desktop.dialogs.showMessage(
      {
        kind: 'error',
        title: $t(`hostBoxes.${what}.title`),
        message: $t(`hostBoxes.${what}.message`),
        buttons: [$t('common.confirm')],
      },
      window,
    )
  }
}

/** Nobody but the page can read such a picture. */
const isInPage = (address: string) => address.startsWith('blob:')

/**
 * The file extension is jpg, but the registered type is `image/jpeg`.
 */
const dataAddressOf = (picture: Uint8Array) =>
  `data:image/${extensionOf(picture).replace('jpg', 'jpeg')};base64,${Buffer.from(picture).toString('base64')}`

/** Every desktop reads these. */
async function asPng(picture: Uint8Array): Promise<Uint8Array> {
  // Loaded when a conversion is first needed, so that starting the client does not wait for it.
  const { default: sharp } = await import('sharp')
  // Turns the pixels as the picture's orientation mark says, so that the copy stands upright
  // without it. The low compression level favours speed, as the file is soon deleted.
  return sharp(picture).autoOrient().png({ compressionLevel: 1 }).toBuffer()
}

/** How files of each format begin. A dot stands for any sign. */
const BEGINNINGS = { png: /^\x89PNG/, jpg: /^\xff\xd8\xff/, gif: /^GIF8/, webp: /^RIFF.{4}WEBP/s }

/** By the content: the address of a kept picture says nothing, and others may be wrong. */
function extensionOf(picture: Uint8Array): string {
  // In latin1 each byte becomes one sign, so the forms above match byte for byte. Twelve are
  // enough for the longest: RIFF, four of any kind, WEBP.
  const beginning = Buffer.from(picture.subarray(0, 12)).toString('latin1')
  // A beginning that fits no form counts as png.
  return Object.entries(BEGINNINGS).find(([, form]) => form.test(beginning))?.[0] ?? 'png'
}
