/**
 * The icon in the panel of the desktop, as a StatusNotifierItem of our own: the ready-made library for
 * it can't tell when the icon is clicked.
 */
import Dbusmenu from 'gi://Dbusmenu?version=0.4'
import GdkPixbuf from 'gi://GdkPixbuf?version=2.0'
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import type { Handlers } from '../link'
import type { MenuEntry, ShellMessages } from '../protocol'
import type { Host } from './host'
import { type BusObject, callBus, sessionBus } from './sessionBus'

const PANEL: BusObject = { name: 'org.kde.StatusNotifierWatcher', path: '/StatusNotifierWatcher' }
const ITEM_PATH = '/StatusNotifierItem'
const MENU_PATH = '/StatusNotifierItem/Menu'
const ICON_SIZES = [22, 44]

const ITEM_INTERFACE = `<node><interface name="org.kde.StatusNotifierItem">
  <property name="Category" type="s" access="read"/>
  <property name="Id" type="s" access="read"/>
  <property name="Title" type="s" access="read"/>
  <property name="Status" type="s" access="read"/>
  <property name="IconName" type="s" access="read"/>
  <property name="IconPixmap" type="a(iiay)" access="read"/>
  <property name="ToolTip" type="(sa(iiay)ss)" access="read"/>
  <property name="ItemIsMenu" type="b" access="read"/>
  <property name="Menu" type="o" access="read"/>
  <method name="Activate"><arg type="i" direction="in"/><arg type="i" direction="in"/></method>
  <method name="SecondaryActivate"><arg type="i" direction="in"/><arg type="i" direction="in"/></method>
</interface></node>`

export class Tray {
  private readonly bus = sessionBus()
  private readonly menu = new Dbusmenu.Menuitem()
  private item: Gio.DBusExportedObject | null = null
  private hasPanel = false
  /** Each of our icons is known by the connection that shows it. */
  private readonly server = this.bus && new Dbusmenu.Server({ dbus_object: MENU_PATH })

  constructor(private readonly host: Host) {
    this.server?.set_root(this.menu)
    this.menu.connect('about-to-show', () => {
      void this.refreshMenu()
      return true
    })
    // A panel that starts later, or again, knows nothing of the icon yet.
    if (this.bus)
      Gio.bus_watch_name_on_connection(
        this.bus,
        PANEL.name,
        Gio.BusNameWatcherFlags.NONE,
        () => this.meetPanel(true),
        () => this.meetPanel(false),
      )
  }

  readonly handlers = {
    'tray.show': ({ icon, tooltip }) => this.show(icon, tooltip),
    'tray.hide': () => {
      this.item?.unexport()
      this.item = null
      this.tellShown()
    },
  } satisfies Partial<Handlers<ShellMessages>>

  private show(icon: string, tooltip: string): void {
    if (!this.bus) return
    this.item?.unexport()
    const pictures = ICON_SIZES.map((size) => pixmap(icon, size))
    // Plain values: gjs before 1.76 packs them by itself, and makes nothing of a ready variant.
    this.item = Gio.DBusExportedObject.wrapJSObject(ITEM_INTERFACE, {
      Category: 'ApplicationStatus',
      Id: 'kovra',
      Title: tooltip,
      Status: 'Active',
      IconName: '',
      IconPixmap: pictures,
      ToolTip: ['', [], tooltip, ''],
      ItemIsMenu: false,
      Menu: MENU_PATH,
      Activate: () => this.host.tell('tray.activate', null),
      SecondaryActivate: () => this.host.tell('tray.activate', null),
    })
    this.item.export(this.bus, ITEM_PATH)
    this.register()
    void this.refreshMenu()
  }

  private meetPanel(isThere: boolean): void {
    this.hasPanel = isThere
    if (isThere) this.register()
    this.tellShown()
  }

  private register(): void {
    if (!this.item || !this.hasPanel) return
    const name = new GLib.Variant('(s)', [this.bus!.get_unique_name()!])
    callBus(PANEL, 'RegisterStatusNotifierItem', name).catch((error: Error) => console.error(error.message))
    this.tellShown()
  }

  private tellShown(): void {
    this.host.tell('tray.shown', this.item !== null && this.hasPanel)
  }

  async refreshMenu(): Promise<void> {
    if (!this.item) return
    const entries = await this.host.ask('tray.menu', null)
    for (const child of this.menu.take_children()) child.run_dispose()
    for (const entry of entries) this.menu.child_append(this.menuItem(entry))
  }

  private menuItem(entry: MenuEntry): Dbusmenu.Menuitem {
    const item = new Dbusmenu.Menuitem()
    if (entry.kind === 'separator') item.property_set('type', 'separator')
    item.property_set('label', entry.label)
    item.property_set_bool('enabled', entry.isEnabled)
    if (entry.kind === 'check') {
      item.property_set('toggle-type', 'checkmark')
      item.property_set_int('toggle-state', entry.isChecked ? 1 : 0)
    }
    if (entry.kind === 'submenu') item.property_set('children-display', 'submenu')
    for (const child of entry.entries) item.child_append(this.menuItem(child))
    item.connect('item-activated', () =>
      this.host.tell('menu.chosen', {
        key: entry.key,
        isChecked: entry.kind === 'check' && !entry.isChecked,
      }),
    )
    return item
  }
}

/** Width, height and the colours as panels want them: alpha, red, green, blue. */
function pixmap(file: string, size: number): [number, number, Uint8Array] {
  const picture = GdkPixbuf.Pixbuf.new_from_file_at_scale(file, size, size, true)!.add_alpha(false, 0, 0, 0)!
  const { width, height, rowstride } = picture
  const pixels = picture.get_pixels()
  const colours = new Uint8Array(width * height * 4)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const from = y * rowstride + x * 4
      const to = (y * width + x) * 4
      colours[to] = pixels[from + 3]!
      colours.set(pixels.subarray(from, from + 3), to + 1)
    }
  return [width, height, colours]
}
