/** Finds what a pressed key stands for. */
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'

/** The key that menus name, by other keys that write the same sign. */
const SIGNS = new Map<number, number>([
  [Gdk.KEY_plus, Gdk.KEY_equal],
  [Gdk.KEY_KP_Add, Gdk.KEY_equal],
  [Gdk.KEY_KP_Subtract, Gdk.KEY_minus],
  [Gdk.KEY_KP_0, Gdk.KEY_0],
])

const keyName = (key: number, modifiers: Gdk.ModifierType | null) =>
  `${Gdk.keyval_to_lower(key)} ${modifiers ?? 0}`

export class KeyTable<Meaning> {
  private readonly byKey = new Map<string, Meaning>()

  set(accelerator: string, meaning: Meaning): void {
    this.byKey.set(keyName(...Gtk.accelerator_parse(accelerator)), meaning)
  }

  delete(accelerator: string): void {
    this.byKey.delete(keyName(...Gtk.accelerator_parse(accelerator)))
  }

  find(event: Gdk.Event): Meaning | undefined {
    const [, state] = event.get_state()
    const modifiers = state & Gtk.accelerator_get_default_mod_mask()
    // The key as its cap says: with Shift held, the event itself names another character.
    const keymap = Gdk.Keymap.get_for_display(Gdk.Display.get_default()!)
    const [, code] = event.get_keycode()
    const [isKnown, key] = keymap.translate_keyboard_state(code, 0 as Gdk.ModifierType, 0)
    const named = isKnown ? this.byKey.get(keyName(key, modifiers)) : undefined
    return named ?? this.findSign(event, modifiers)
  }

  /** "Ctrl and +" means the sign, wherever a keyboard has it: behind Shift, on a key of its own, or on the keypad. */
  private findSign(event: Gdk.Event, modifiers: Gdk.ModifierType): Meaning | undefined {
    const key = SIGNS.get(event.get_keyval()[1])
    return key === undefined
      ? undefined
      : this.byKey.get(keyName(key, modifiers & ~Gdk.ModifierType.SHIFT_MASK))
  }
}
