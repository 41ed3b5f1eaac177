/*
 * Builds the menu for a place in a page from what the page reports there. `open` asks `itemsFor`
 * for the items and shows them at the pointer. Picture items go to a `PictureSaver`, editing items
 * to the desktop through their roles, and `grouped` draws the lines between the kinds.
 */
import type { DesktopWindow, MenuItem, PageContext } from '../platform/desktop'
import { action, grouped, standard } from './menuItems'
import { PictureSaver, type PictureNeeds } from './pictures'

const LONGEST_QUOTE = 25

/** The menu under the pointer in every page: what can be done with the picture, the link or the text there. */
export class PageContextMenu {
  private readonly pictures: PictureSaver

  constructor(private readonly needs: PictureNeeds) {
    this.pictures = new PictureSaver(needs)
  }

  open(window: DesktopWindow, context: PageContext): void {
    const items = this.itemsFor(window, context)
    // A place with nothing to offer opens no menu, instead of an empty one.
    if (items.length > 0) window.popUpMenu(items, { x: context.x, y: context.y })
  }

  private itemsFor(window: DesktopWindow, context: PageContext): readonly MenuItem[] {
    const { imageAddress, linkAddress, selectedText, isEditable } = context
    const { shell, mac } = this.needs.desktop
    const t = (name: string): string => this.needs.translator.$t(`electron.menu.context.${name}`)
    const groups: MenuItem[][] = []
    if (imageAddress) {
      groups.push([
        action(t('saveImage'), () => void this.pictures.save(imageAddress, window)),
        action(t('copyImage'), () => void this.pictures.copy(imageAddress, window)),
        action(t('copyImageUrl'), () => void this.pictures.copyAddress(imageAddress, window)),
      ])
    }
    // Line breaks and runs of spaces would spoil a label, so each becomes one space. A selection
    // of nothing but spaces ends up empty and can't be looked up.
    const selection = selectedText.trim().replace(/\s+/g, ' ')
    if (mac && selection && !linkAddress) {
      // A selection of 26 signs shows its first 25 and an ellipsis. The lookup itself works on the
      // window's selection, not on this label.
      const quoted = selection.length > LONGEST_QUOTE ? `${selection.slice(0, LONGEST_QUOTE)}…` : selection
      groups.push([action(`${t('lookUpSelection')}"${quoted}"`, () => mac.lookUpSelection(window))])
    }
    if (linkAddress) groups.push([action(t('copyLink'), () => shell.copyText(linkAddress))])
    if (isEditable)
      groups.push([standard(t('cut'), 'cut'), standard(t('copy'), 'copy'), standard(t('paste'), 'paste')])
    else if (selectedText) groups.push([standard(t('copy'), 'copy')])
    return grouped(...groups)
  }
}
