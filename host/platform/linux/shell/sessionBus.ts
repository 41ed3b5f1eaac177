import Gio from 'gi://Gio'

/** The bus on which the programs of a desktop talk, or null where there is none. */
export function sessionBus(): Gio.DBusConnection | null {
  try {
    return Gio.bus_get_sync(Gio.BusType.SESSION, null)
  } catch {
    return null
  }
}
