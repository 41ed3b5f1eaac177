/** Native menus, built from what the host says is in them. */
import type Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import type { MenuEntry } from '../protocol'
import { KeyTable } from './keyTable'

export type ChooseEntry = (entry: MenuEntry, isChecked: boolean) => void

export function fillMenu(menu: Gtk.MenuShell, entries: readonly MenuEntry[], choose: ChooseEntry): void {
  for (const entry of entries) {
    const item = makeItem(entry, choose)
    if (entry.kind === 'submenu') {
      const submenu = new Gtk.Menu()
      fillMenu(submenu, entry.entries, choose)
      item.set_submenu(submenu)
    }
    item.sensitive = entry.isEnabled
    item.show()
    menu.append(item)
  }
}

function makeItem(entry: MenuEntry, choose: ChooseEntry): Gtk.MenuItem {
  if (entry.kind === 'separator') return new Gtk.SeparatorMenuItem()
  const item =
    entry.kind === 'check'
      ? new Gtk.CheckMenuItem({ label: entry.label, active: entry.isChecked })
      : new Gtk.MenuItem({ label: entry.label })
  if (entry.kind !== 'submenu')
    item.connect('activate', () => choose(entry, item instanceof Gtk.CheckMenuItem && item.active))
  const label = item.get_child()
  if (entry.accelerator && label instanceof Gtk.AccelLabel) {
    const [key, modifiers] = Gtk.accelerator_parse(entry.accelerator)
    label.set_accel(key, modifiers)
  }
  return item
}

/**
 * The menu bar of one window. It stays out of sight until Alt is pressed, as people know it from other
 * programs. GTK ignores the accelerators of hidden menus, so the keys are found here.
 */
export class MenuBar {
  readonly widget = new Gtk.MenuBar()
  private entries: readonly MenuEntry[] = []
  private keys = new KeyTable<MenuEntry>()

  constructor(private readonly choose: ChooseEntry) {
    this.widget.connect('deactivate', () => this.widget.hide())
  }

  set(entries: readonly MenuEntry[]): void {
    // Building anew closes a menu that the user has open.
    if (JSON.stringify(entries) === JSON.stringify(this.entries)) return
    this.entries = entries
    if (this.widget.visible) this.build()
    this.keys = new KeyTable()
    for (const entry of withAccelerators(entries)) this.keys.set(entry.accelerator!, entry)
  }

  toggle(): void {
    if (!this.widget.visible) this.build()
    this.widget.visible = !this.widget.visible
    if (this.widget.visible) this.widget.select_first(true)
  }

  /** Only when somebody wants to see it: most menus are never looked at. */
  build(): void {
    for (const item of this.widget.get_children()) item.destroy()
    fillMenu(this.widget, this.entries, this.choose)
  }

  /** Runs the entry that these keys stand for, if there is one. */
  press(event: Gdk.Event): boolean {
    const entry = this.keys.find(event)
    if (!entry || !entry.isEnabled) return false
    this.choose(entry, entry.kind === 'check' && !entry.isChecked)
    return true
  }
}

const withAccelerators = (entries: readonly MenuEntry[]): MenuEntry[] =>
  entries.flatMap((entry) => [...(entry.accelerator ? [entry] : []), ...withAccelerators(entry.entries)])
