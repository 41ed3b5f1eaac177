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

export class MenuBook {
  /** By the menu they belong to: a menu that is written anew forgets its old functions. */
  private readonly functions = new Map<string, Map<number, Choose>>()
  private lastKey = 0

  write(menu: string, items: readonly MenuItem[]): MenuEntry[] {
    const functions = new Map<number, Choose>()
    this.functions.set(menu, functions)
    return this.entries(items, functions)
  }

  choose(key: number, isChecked: boolean): void {
    for (const functions of this.functions.values()) functions.get(key)?.({ isChecked })
  }

  private entries(items: readonly MenuItem[], functions: Map<number, Choose>): MenuEntry[] {
    return items
      .filter(({ role, items }) => items || !role || !MAC_ROLES.includes(role))
      .map((item) => {
        const key = ++this.lastKey
        if (item.choose) functions.set(key, item.choose)
        const role =
          item.role && !MAC_ROLES.includes(item.role) ? (item.role as MenuEntry['role']) : undefined
        return {
          kind: item.kind ?? (item.items ? 'submenu' : 'normal'),
          key,
          label: item.label ?? '',
          role,
          accelerator: (item.accelerator && gtkAccelerator(item.accelerator)) || undefined,
          isEnabled: item.isEnabled ?? true,
          isChecked: item.isChecked ?? false,
          entries: this.entries(item.items ?? [], functions),
        }
      })
  }
}
