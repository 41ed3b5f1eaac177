/**
 * GNOME keeps the release of a key that it has heard for us. A window that gets the focus before would believe the key
 * held, and write its letter again and again. So what the key does waits until it is let go.
 *
 * GNOME tells when that is, but not where the modifiers are let go first. X11 knows how they stand, though only while
 * one of our windows has the focus: after the time of a usual press, an unseen one takes it.
 */
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import { comeForward } from './displayServer'
import { pause } from './pause'

const USUAL_PRESS_MS = 150
const LOOK_AGAIN_MS = 20
/** X11 learns of the modifiers a moment after the focus. */
const KNOWS_MODIFIERS_AFTER_MS = 100
/** A desktop may give no window the focus. */
const LONGEST_WAY_TO_FOCUS_MS = 500

/** `told` settles when GNOME says that the key was let go. */
export async function untilLetGo(accelerator: string, told: Promise<void>): Promise<void> {
  let isOver = false
  const isTold = told.then(() => (isOver = true))
  await Promise.race([isTold, pause(USUAL_PRESS_MS)])
  if (isOver) return
  const probe = isOursInFront()
    ? null
    : new Gtk.Window({ skip_taskbar_hint: true, decorated: false, opacity: 0 })
  if (probe) {
    const hasFocus = new Promise((resolve) => probe.connect('focus-in-event', resolve))
    probe.show()
    comeForward(probe)
    await Promise.race([isTold, hasFocus, pause(LONGEST_WAY_TO_FOCUS_MS)])
    await Promise.race([isTold, pause(KNOWS_MODIFIERS_AFTER_MS)])
  }
  const [, modifiers] = Gtk.accelerator_parse(accelerator)
  while (!isOver && areDown(modifiers!)) await Promise.race([isTold, pause(LOOK_AGAIN_MS)])
  probe?.destroy()
}

const isOursInFront = () => Gtk.Window.list_toplevels().some((window) => (window as Gtk.Window).is_active)

function areDown(modifiers: Gdk.ModifierType): boolean {
  const pointer = Gdk.Display.get_default()!.get_default_seat().get_pointer()!
  const [, , , down] = Gdk.get_default_root_window().get_device_position(pointer)
  return (down! & modifiers) === modifiers
}
