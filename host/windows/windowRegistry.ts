/**
 * The pinned-memo windows that are open, each with its memo. The list is stored on every change, but
 * never used to open windows again: after a restart none of them is live, and the list starts empty.
 */
import type { DesktopWindow, Rectangle } from '../platform/desktop'
import type { StoreManager } from '../settings'

interface PinWindowRecord {
  win: DesktopWindow
  slug: string
  /** What the memo was called before the service had it: a card may not know better yet. */
  formerSlug?: string
  /** As asked for when the window was made. */
  height: number
  bounds: Rectangle
  isAlwaysOnTop: boolean
}

export class WindowRegistry {
  readonly allWindows = new Map<number, PinWindowRecord>()

  /** Fails when the stored value isn't a list: the recovery is tried out with such a value. */
  constructor(private readonly store: StoreManager) {
    const stored = store.get('allWindows')
    if (stored !== undefined && !Array.isArray(stored))
      throw new TypeError('The stored list of windows is no list')
    if (stored?.length) this.persistAllWindows()
  }

  addWindow({ win, slug, height }: Pick<PinWindowRecord, 'win' | 'slug' | 'height'>): number {
    const { bounds, isOnTop } = win.state
    this.allWindows.set(win.id, { win, slug, height, bounds: { ...bounds }, isAlwaysOnTop: isOnTop })
    this.persistAllWindows()
    win.on('closed', () => {
      this.allWindows.delete(win.id)
      this.persistAllWindows()
    })
    return win.id
  }

  /** The first one added, when several windows show the memo. */
  getWindowBySlug(slug: string): PinWindowRecord | null {
    this.pruneInvalidWindows()
    return (
      [...this.allWindows.values()].find((record) => record.slug === slug || record.formerSlug === slug) ??
      null
    )
  }

  /** A new memo gets another slug once the service has stored it. */
  updateSlug(id: number, slug: string): boolean {
    const record = this.allWindows.get(id)
    if (!record || slug === '') return false
    if (slug !== record.slug) Object.assign(record, { slug, formerSlug: record.slug })
    this.persistAllWindows()
    return true
  }

  clearAllWindows(): void {
    this.allWindows.clear()
    this.persistAllWindows()
  }

  private pruneInvalidWindows(): void {
    const gone = [...this.allWindows].filter(([, { win }]) => win.isClosed)
    for (const [id] of gone) this.allWindows.delete(id)
    if (gone.length > 0) this.persistAllWindows()
  }

  private persistAllWindows(): void {
    const list = [...this.allWindows].map(([id, { win: _, ...stored }]) => [id, stored])
    this.store.set('allWindows', list)
  }
}
