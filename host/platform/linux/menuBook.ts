/** Turns menus into data for the desktop program, and keeps the functions that their items run. */
import type { MacMenuRole, MenuItem } from '../desktop'
import { gtkAccelerator } from './accelerators'
import type { MenuEntry } from './protocol'

type Choose = NonNullable<MenuItem['choose']>

const MAC_ROLES: readonly string[] = [
  'services',
  'hide',
  'hideOthers',
  'unhide',
  'front',
  'window',
  'help',
] satisfies MacMenuRole[]

/** One writing of a menu. */
interface Written {
  /** By the labels that lead to an item. */
  keys: Map<string, number>
  functions: Map<number, Choose>
}

/**
 * An item keeps its key for as long as it stays in its menu: a choice that is on its way while the menu is written
 * anew still finds it.
 */
export class MenuBook {
  private readonly menus = new Map<string, Written>()
  private lastKey = 0

  write(menu: string, items: readonly MenuItem[]): MenuEntry[] {
    const before = this.menus.get(menu)
    const now: Written = { keys: new Map(), functions: new Map() }
    this.menus.set(menu, now)

    const entriesOf = (items: readonly MenuItem[], above: string): MenuEntry[] =>
      items
        .filter(({ role, items }) => items || !role || !MAC_ROLES.includes(role))
        .map((item) => {
          const { label = '', isEnabled = true, isChecked = false } = item
          let path = `${above}/${label}`
          // Separators, and other items that share a label.
          while (now.keys.has(path)) path += '+'
          const key = before?.keys.get(path) ?? ++this.lastKey
          now.keys.set(path, key)
          if (item.choose && isEnabled) now.functions.set(key, item.choose)
          return {
            kind: item.kind ?? (item.items ? 'submenu' : 'normal'),
            key,
            label,
            role: item.role && !MAC_ROLES.includes(item.role) ? (item.role as MenuEntry['role']) : undefined,
            accelerator: (item.accelerator && gtkAccelerator(item.accelerator)) || undefined,
            isEnabled,
            isChecked,
            entries: entriesOf(item.items ?? [], path),
          }
        })
    return entriesOf(items, '')
  }

  choose(key: number, isChecked: boolean): void {
    for (const { functions } of this.menus.values()) functions.get(key)?.({ isChecked })
  }
}
