/**
 * A desktop panel without a picture, for tests: programs can register their tray icon, and the test uses
 * it by lines on standard input: "click", "menu" or "choose LABEL". It also takes the notices of programs, whose text
 * may hold markup. Runs with `gjs -m`.
 */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'

const WATCHER = `<node><interface name="org.kde.StatusNotifierWatcher">
  <method name="RegisterStatusNotifierItem"><arg type="s" direction="in"/></method>
  <method name="RegisterStatusNotifierHost"><arg type="s" direction="in"/></method>
  <property name="IsStatusNotifierHostRegistered" type="b" access="read"/>
</interface></node>`
const NOTICES = `<node><interface name="org.freedesktop.Notifications">
  <method name="GetCapabilities"><arg type="as" direction="out"/></method>
  <method name="GetServerInformation">
    <arg type="s" direction="out"/><arg type="s" direction="out"/><arg type="s" direction="out"/>
    <arg type="s" direction="out"/>
  </method>
  <method name="Notify">
    <arg type="s" direction="in"/><arg type="u" direction="in"/><arg type="s" direction="in"/>
    <arg type="s" direction="in"/><arg type="s" direction="in"/><arg type="as" direction="in"/>
    <arg type="a{sv}" direction="in"/><arg type="i" direction="in"/><arg type="u" direction="out"/>
  </method>
  <signal name="ActionInvoked"><arg type="u"/><arg type="s"/></signal>
</interface></node>`
/** All notices have this number. */
const NOTICE = 1
const MENU_INTERFACE = 'com.canonical.dbusmenu'

const bus = Gio.bus_get_sync(Gio.BusType.SESSION, null)
let icon = null

const call = (path, name, method, parameters) =>
  new Promise((resolve, reject) =>
    bus.call(icon, path, name, method, parameters, null, 0, 5000, null, (_bus, result) => {
      try {
        resolve(bus.call_finish(result))
      } catch (error) {
        reject(error)
      }
    }),
  )

/** All at once, as the panels of the great desktops ask. */
async function readIcon() {
  const parameters = new GLib.Variant('(s)', ['org.kde.StatusNotifierItem'])
  const answer = await call('/StatusNotifierItem', 'org.freedesktop.DBus.Properties', 'GetAll', parameters)
  return answer.recursiveUnpack()[0]
}

/** A panel draws nothing where there is no picture. */
async function showIcon() {
  const { IconPixmap: pictures, ToolTip: tooltip } = await readIcon()
  if (pictures.every(([width, height, colours]) => colours.length === width * height * 4))
    print(`icon ${pictures.length} ${tooltip[2]}`)
}

/** The items as a panel draws them at first, before it has heard of changes: their number, label and state. */
async function menuItems() {
  const { Menu: menu } = await readIcon()
  const layout = await call(menu, MENU_INTERFACE, 'GetLayout', new GLib.Variant('(iias)', [0, -1, []]))
  const [, [, , items]] = layout.recursiveUnpack()
  return items.map(([id, properties]) => ({ id, menu, ...properties }))
}

const commands = {
  async click() {
    await call(
      '/StatusNotifierItem',
      'org.kde.StatusNotifierItem',
      'Activate',
      new GLib.Variant('(ii)', [0, 0]),
    )
  },
  menu: async () => (await menuItems()).map(({ type, label }) => (type === 'separator' ? '-' : label)),
  async choose(label) {
    const item = (await menuItems()).find((candidate) => candidate.label === label)
    const event = new GLib.Variant('(isvu)', [item.id, 'clicked', new GLib.Variant('i', 0), 0])
    await call(item.menu, MENU_INTERFACE, 'Event', event)
  },
  notice: async () => notices.emit_signal('ActionInvoked', new GLib.Variant('(us)', [NOTICE, 'default'])),
}

const watcher = Gio.DBusExportedObject.wrapJSObject(WATCHER, {
  IsStatusNotifierHostRegistered: true,
  RegisterStatusNotifierItem(name) {
    icon = name
    showIcon().catch(logError)
  },
  RegisterStatusNotifierHost() {},
})
watcher.export(bus, '/StatusNotifierWatcher')
const notices = Gio.DBusExportedObject.wrapJSObject(NOTICES, {
  GetCapabilities: () => ['body', 'body-markup'],
  GetServerInformation: () => ['panel', 'kovra', '1', '1.2'],
  Notify(_program, _replaced, _icon, title, text) {
    print(`notice ${title}: ${text}`)
    return NOTICE
  },
})
notices.export(bus, '/org/freedesktop/Notifications')
Gio.bus_own_name_on_connection(bus, 'org.freedesktop.Notifications', 0, null, null)
Gio.bus_own_name_on_connection(bus, 'org.kde.StatusNotifierWatcher', 0, () => print('ready'), null)

const input = new Gio.DataInputStream({ base_stream: new Gio.UnixInputStream({ fd: 0 }) })
const loop = new GLib.MainLoop(null, false)
const readNext = () =>
  input.read_line_async(0, null, (_input, result) => {
    const [line] = input.read_line_finish_utf8(result)
    if (line === null) return loop.quit()
    const [name, ...words] = line.split(' ')
    commands[name](words.join(' ')).then(
      (answer) => print(`answer ${JSON.stringify(answer ?? null)}`),
      (error) => print(`failed ${error.message}`),
    )
    readNext()
  })
readNext()
loop.run()
