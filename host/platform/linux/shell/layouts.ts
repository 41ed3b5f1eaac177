/**
 * What people call the keys of their keyboard. A key has the name that it writes in the layout in use: "Z" lies
 * elsewhere in France. Where that layout has no Latin letters, as the Russian one, the first that has any names the keys,
 * and an American keyboard where there is none.
 */
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'

const keymap = () => Gdk.Keymap.get_for_display(Gdk.Display.get_default()!)

/** Digits need Shift in France, but "Ctrl and 1" is pressed without it. */
const isDigit = (key: number) =>
  (key >= Gdk.KEY_0 && key <= Gdk.KEY_9) || (key >= Gdk.KEY_KP_0 && key <= Gdk.KEY_KP_9)

/** The letters of an American keyboard, by the codes of their keys. */
const AMERICAN_LETTERS = new Map(
  Object.entries({ qwertyuiop: 24, asdfghjkl: 38, zxcvbnm: 52 }).flatMap(([row, first]) =>
    [...row].map((letter, index) => [first + index, Gdk.unicode_to_keyval(letter.charCodeAt(0))] as const),
  ),
)

/** The names of the pressed key, the best one first. */
export function namesOf(event: Gdk.Event): number[] {
  const [, code] = event.get_keycode()
  const letter = AMERICAN_LETTERS.get(code)
  if (letter !== undefined && !latinLayouts().length) return [letter]
  const [, written] = event.get_keyval()
  const [, places, keys] = keymap().get_entries_for_keycode(code)
  const inUse = places?.find((_place, index) => keys![index] === written)?.group ?? 0
  return namesIn(namingLayout(inUse), code)
}

function namesIn(layout: number, code: number): number[] {
  const { SHIFT_MASK } = Gdk.ModifierType
  const keyWith = (modifiers: number) =>
    keymap().translate_keyboard_state(code, modifiers as Gdk.ModifierType, layout)[1]
  const shifted = keyWith(SHIFT_MASK)
  return [keyWith(0), ...(isDigit(shifted) ? [shifted] : [])]
}

const latinLayouts = (): number[] =>
  keymap()
    .get_entries_for_keyval(Gdk.KEY_a)[1]
    .map(({ group }) => group)

function namingLayout(inUse: number): number {
  const latin = latinLayouts()
  return latin.includes(inUse) ? inUse : (latin[0] ?? inUse)
}

/** The same keys as the first layout of the user names them: Keybinder looks no further. */
export function inFirstLayout(accelerator: string): string {
  const [key, modifiers] = Gtk.accelerator_parse(accelerator)
  const layout = namingLayout(0)
  const [, places] = keymap().get_entries_for_keyval(key)
  const place = places.find(
    ({ group, keycode }) => group === layout && namesIn(layout, keycode).includes(key),
  )
  const code = place?.keycode ?? [...AMERICAN_LETTERS].find(([, letter]) => letter === key)?.[0]
  return code === undefined ? accelerator : Gtk.accelerator_name(namesIn(0, code)[0]!, modifiers!)
}
