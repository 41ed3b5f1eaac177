/** The desktop around the client: its displays, whether it is dark, and its way into the network. */
import Gdk from 'gi://Gdk?version=3.0'
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'
import type { Display, Rectangle } from '../../desktop'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import { inPage } from './displayServer'
import type { Host } from './host'
import { callBus, PORTAL, sessionBus } from './sessionBus'

const rectangle = ({ x, y, width, height }: Gdk.Rectangle): Rectangle => inPage({ x, y, width, height })

export function displays(): Display[] {
  const display = Gdk.Display.get_default()!
  return Array.from({ length: display.get_n_monitors() }, (_, index) => {
    const monitor = display.get_monitor(index)!
    return {
      bounds: rectangle(monitor.get_geometry()),
      workArea: rectangle(monitor.get_workarea()),
      scale: monitor.get_scale_factor(),
      isPrimary: monitor.is_primary(),
    }
  })
}

export function followDisplays(host: Host, onTextScale: () => void): void {
  const tell = () => host.tell('displays', displays())
  Gdk.Screen.get_default()!.connect('notify::resolution', onTextScale)
  Gdk.Screen.get_default()!.connect('monitors-changed', tell)
  Gdk.Screen.get_default()!.connect('size-changed', tell)
  Gdk.Screen.get_default()!.connect('notify::resolution', tell)
}

export function findProxy(address: string): Promise<string | null> {
  const resolver = Gio.ProxyResolver.get_default()
  return new Promise((resolve, reject) =>
    resolver.lookup_async(address, null, (_resolver, result) => {
      try {
        const [first = ''] = resolver.lookup_finish(result)
        resolve(first.startsWith('direct:') ? null : first || null)
      } catch (error) {
        reject(error as Error)
      }
    }),
  )
}

/** The desktop's own choice. GTK 3 doesn't follow it, so it is asked for and handed on. */
const SETTINGS = { ...PORTAL, interface: 'org.freedesktop.portal.Settings' }
const APPEARANCE = 'org.freedesktop.appearance'
const PREFERS_DARK = 1

export class Theme {
  private source: 'light' | 'dark' | 'system' = 'system'
  private isSystemDark = false
  /** Settles when the desktop has told its choice, or that it has none. */
  readonly isKnown: Promise<void>

  constructor(private readonly host: Host) {
    sessionBus()?.signal_subscribe(
      SETTINGS.name,
      SETTINGS.interface,
      'SettingChanged',
      SETTINGS.path,
      APPEARANCE,
      Gio.DBusSignalFlags.NONE,
      (_bus, _sender, _path, _interface, _signal, parameters) => {
        const [, name] = parameters.deepUnpack<[string, string, GLib.Variant]>()
        if (name === 'color-scheme') this.takeSystemChoice(parameters.get_child_value(2))
      },
    )
    this.isKnown = callBus(SETTINGS, 'Read', new GLib.Variant('(ss)', [APPEARANCE, 'color-scheme'])).then(
      (answer) => this.takeSystemChoice(answer.get_child_value(0)),
      // No portal on this desktop: the light look stays.
      () => undefined,
    )
  }

  readonly handlers = {
    'theme.source': (source) => {
      this.source = source
      this.apply()
    },
  } satisfies Partial<Handlers<ShellMessages>>

  get isDark(): boolean {
    return this.source === 'system' ? this.isSystemDark : this.source === 'dark'
  }

  private takeSystemChoice(value: GLib.Variant): void {
    this.isSystemDark = innermost(value) === PREFERS_DARK
    this.apply()
  }

  private apply(): void {
    const settings = Gtk.Settings.get_default()!
    // GTK reads its whole theme anew, also when it is told what it knows already.
    if (settings.gtk_application_prefer_dark_theme === this.isDark) return
    // Native menus and the pages' `prefers-color-scheme` change with it at once.
    settings.gtk_application_prefer_dark_theme = this.isDark
    this.host.tell('theme', { isDark: this.isDark })
  }
}

function innermost(value: GLib.Variant): unknown {
  let inner = value
  while (inner.get_type_string() === 'v') inner = inner.get_variant()
  return inner.unpack()
}
