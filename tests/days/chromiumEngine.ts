/** Days in Chromium: quick, and many at a time. */
import type { BrowserContext, Page } from 'playwright-core'
import { startTestPages, type TestPages } from '../support/pages'
import type { TestService } from '../support/service'
import type { Device, Engine, UserPage } from './engine'

/**
 * The act 'widen' goes back to this same size, while beginAnew keeps the width and takes another
 * height.
 */
const WINDOW = { width: 1280, height: 720 }
/** A page that takes longer is a fault. */
const LOADING_MS = 60_000
/** A person's keys don't come faster. */
const KEY_MS = 10

/**
 * The device is made before its page is opened for the user, so errors thrown during the very
 * first load are already heard.
 */
export async function startChromium(service: TestService): Promise<Engine> {
  const pages = await startTestPages(service)
  return {
    async openAs(email) {
      const page = await newPlainPage(pages)
      const device = new ChromiumDevice(page, pages.address)
      await pages.openAs(email, page)
      return device
    },
    close: () => pages.close(),
  }
}

/** Without a graphics card, blurred backgrounds and endless motions cost more than all the rest of a day. */
async function newPlainPage({ browser }: TestPages): Promise<Page> {
  const profile = await browser.newContext({ reducedMotion: 'reduce', viewport: WINDOW })
  profile.setDefaultTimeout(LOADING_MS)
  // This runs in every page of the profile, also in those that changePage opens later, and before
  // the page's own scripts. There may be no head yet, hence the wait for DOMContentLoaded.
  await profile.addInitScript(() => {
    const style = document.createElement('style')
    style.textContent = '* { backdrop-filter: none !important; animation-iteration-count: 1 !important }'
    addEventListener('DOMContentLoaded', () => document.head.append(style))
  })
  return profile.newPage()
}

class ChromiumDevice implements Device {
  readonly desktop = null
  page: ChromiumPage
  private readonly context: BrowserContext
  /**
   * Errors of all pages of the profile gather here for as long as the device lives; beginAnew does
   * not empty the list.
   */
  private readonly uncaught: string[] = []

  constructor(
    private readonly first: Page,
    private readonly address: string,
  ) {
    this.page = new ChromiumPage(first)
    this.context = first.context()
    this.context.on('weberror', (error) => this.uncaught.push(error.error().stack ?? String(error.error())))
  }

  /**
   * Goes to and fro between two pages: from A it opens B, from B it finds A again. A slug that a
   * caller passes is not used here, so the caller must look for its card in the list.
   */
  async changePage(): Promise<void> {
    const other = this.context.pages().find((page) => page !== this.page.inBrowser)
    this.page = new ChromiumPage(other ?? (await this.context.newPage()))
    if (!other) await this.page.inBrowser.goto(`${this.address}/#/mine`)
    await this.page.inBrowser.bringToFront()
  }

  errors = () => Promise.resolve(this.uncaught)

  resize = (width: number, height: number) => this.page.inBrowser.setViewportSize({ width, height })

  async beginAnew(): Promise<void> {
    for (const page of this.context.pages())
      if (page !== this.first) await page.close({ runBeforeUnload: true })
    await this.first.setViewportSize({ ...WINDOW, height: 6000 })
    // The two addresses may differ only after the #, and going there directly would then not load
    // the page anew. The blank page between them forces a full load.
    await this.first.goto('about:blank')
    await this.first.goto(`${this.address}/#/mine`)
    this.page = new ChromiumPage(this.first)
  }

  close = () => this.context.close()
}

class ChromiumPage implements UserPage {
  constructor(readonly inBrowser: Page) {}

  run<Args extends readonly unknown[], Answer>(
    script: (...args: Args) => Answer,
    ...args: Args
  ): Promise<Awaited<Answer>> {
    // The function travels as source text, so it can use nothing from around it: run(f, 'a', 2)
    // evaluates (f)(...["a",2]). Arguments must survive JSON, and a promise is awaited in the
    // page.
    return this.inBrowser.evaluate(`(${script.toString()})(...${JSON.stringify(args)})`)
  }

  async press(...keys: string[]): Promise<void> {
    for (const key of keys) await this.inBrowser.keyboard.press(key)
  }

  type = (text: string) => this.inBrowser.keyboard.type(text, { delay: KEY_MS })
  point = (x: number, y: number) => this.inBrowser.mouse.move(x, y)
  /**
   * Fields are set in order, so this must stay below point. After pressMouse the same movement
   * drags.
   */
  movePointer = this.point
  pressMouse = () => this.inBrowser.mouse.down()
  releaseMouse = () => this.inBrowser.mouse.up()
  click = (x: number, y: number) => this.inBrowser.mouse.click(x, y)
  turnWheel = (pixels: number) => this.inBrowser.mouse.wheel(0, pixels)
  reload = async () => void (await this.inBrowser.reload())
}
