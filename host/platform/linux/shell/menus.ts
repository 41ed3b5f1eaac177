/** Native menus, built from what the host says is in them. */
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import type { MenuEntry } from '../protocol'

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
  private entriesByKey = new Map<string, MenuEntry>()

  constructor(private readonly choose: ChooseEntry) {
    this.widget.connect('deactivate', () => this.widget.hide())
  }

  set(entries: readonly MenuEntry[]): void {
    // Building anew closes a menu that the user has open.
    if (JSON.stringify(entries) === JSON.stringify(this.entries)) return
    this.entries = entries
    if (this.widget.visible) this.build()
    this.entriesByKey = new Map(
      withAccelerators(entries).map((entry) => [
        keyName(...Gtk.accelerator_parse(entry.accelerator!)),
        entry,
      ]),
    )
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
    const [, state] = event.get_state()
    const modifiers = state & Gtk.accelerator_get_default_mod_mask()
    // The key as its cap says: with Shift held, the event itself names another character.
    const keymap = Gdk.Keymap.get_for_display(Gdk.Display.get_default()!)
    const [, code] = event.get_keycode()
    const [isKnown, key] = keymap.translate_keyboard_state(code, 0 as Gdk.ModifierType, 0)
    const named = isKnown ? this.entriesByKey.get(keyName(key, modifiers)) : undefined
    const entry = named ?? this.entryOfSign(event, modifiers)
    if (!entry || !entry.isEnabled) return false
    this.choose(entry, entry.kind === 'check' && !entry.isChecked)
    return true
  }

  /** "Ctrl and +" means the sign, wherever a keyboard has it: behind Shift, on a key of its own, or on the keypad. */
  private entryOfSign(event: Gdk.Event, modifiers: Gdk.ModifierType): MenuEntry | undefined {
    const key = SIGNS.get(event.get_keyval()[1])
    return key === undefined
      ? undefined
      : this.entriesByKey.get(keyName(key, modifiers & ~Gdk.ModifierType.SHIFT_MASK))
  }
}

/** The key that menus name, by other keys that write the same sign. */
const SIGNS = new Map<number, number>([
  [Gdk.KEY_plus, Gdk.KEY_equal],
  [Gdk.KEY_KP_Add, Gdk.KEY_equal],
  [Gdk.KEY_KP_Subtract, Gdk.KEY_minus],
  [Gdk.KEY_KP_0, Gdk.KEY_0],
])

const keyName = (key: number, modifiers: Gdk.ModifierType | null) =>
  `${Gdk.keyval_to_lower(key)} ${modifiers ?? 0}`

const withAccelerators = (entries: readonly MenuEntry[]): MenuEntry[] =>
  entries.flatMap((entry) => [...(entry.accelerator ? [entry] : []), ...withAccelerators(entry.entries)])
