/** Finds what a pressed key stands for. */
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import { namesOf } from './layouts'

/** The key that menus name, by other keys that write the same sign. */
const SIGNS = new Map<number, number>([
  [Gdk.KEY_plus, Gdk.KEY_equal],
  [Gdk.KEY_KP_Add, Gdk.KEY_equal],
  [Gdk.KEY_KP_Subtract, Gdk.KEY_minus],
  [Gdk.KEY_KP_0, Gdk.KEY_0],
])

const entryName = (key: number, modifiers: Gdk.ModifierType | null) =>
  `${Gdk.keyval_to_lower(key)} ${modifiers ?? 0}`

export class KeyTable<Meaning> {
  private readonly byKey = new Map<string, Meaning>()

  set(accelerator: string, meaning: Meaning): void {
    this.byKey.set(entryName(...Gtk.accelerator_parse(accelerator)), meaning)
  }

  delete(accelerator: string): void {
    this.byKey.delete(entryName(...Gtk.accelerator_parse(accelerator)))
  }

  find(event: Gdk.Event): Meaning | undefined {
    const [, state] = event.get_state()
    const modifiers = state & Gtk.accelerator_get_default_mod_mask()
    const names = namesOf(event).map((key) => entryName(key, modifiers))
    const name = names.find((candidate) => this.byKey.has(candidate))
    return name === undefined ? this.findSign(event, modifiers) : this.byKey.get(name)
  }

  /** "Ctrl and +" means the sign, wherever a keyboard has it: behind Shift, on a key of its own, or on the keypad. */
  private findSign(event: Gdk.Event, modifiers: Gdk.ModifierType): Meaning | undefined {
    const key = SIGNS.get(event.get_keyval()[1])
    return key === undefined
      ? undefined
      : this.byKey.get(entryName(key, modifiers & ~Gdk.ModifierType.SHIFT_MASK))
  }
}
