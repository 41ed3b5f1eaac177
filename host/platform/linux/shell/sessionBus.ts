/** The bus on which the programs of a desktop talk. */
import Gio from 'gi://Gio'
import type GLib from 'gi://GLib'

let bus: Gio.DBusConnection | null | undefined

/** Null where there is none. Looking for it again would start a program each time. */
export function sessionBus(): Gio.DBusConnection | null {
  if (bus === undefined)
    try {
      bus = Gio.bus_get_sync(Gio.BusType.SESSION, null)
    } catch {
      bus = null
    }
  return bus
}

export interface BusObject {
  /** The name of the program, which for the desktop's own services is that of the interface too. */
  name: string
  path: string
  interface?: string
}

/** Where the desktop answers every program, whichever desktop it is. */
export const PORTAL: BusObject = {
  name: 'org.freedesktop.portal.Desktop',
  path: '/org/freedesktop/portal/desktop',
}

/** Calls a method of another program. Fails where that program is missing. */
export function callBus(
  { name, path, interface: interfaceName = name }: BusObject,
  method: string,
  parameters: GLib.Variant | null,
  bus: Gio.DBusConnection | null = sessionBus(),
): Promise<GLib.Variant> {
  if (!bus) return Promise.reject(new Error('this desktop has no message bus'))
  const { NONE } = Gio.DBusCallFlags
  return new Promise((resolve, reject) =>
    bus.call(name, path, interfaceName, method, parameters, null, NONE, -1, null, (_bus, result) => {
      try {
        resolve(bus.call_finish(result))
      } catch (error) {
        reject(error as Error)
      }
    }),
  )
}
