/**
 * KDE 5.27's way with keys on Wayland, for tests: they belong to the name of the session that asked for them first,
 * and the portal counts those that nobody hears too. Each line on standard input presses a key and lets go of it; with
 * "down" or "up" before it, only one of both. "deaf" takes the portal for keys away, as on a desktop without one. With
 * the argument "GNOME" it does as GNOME 48, whose user agrees to all, and tells what that was asked. With "comma" as a
 * second argument, this user types one into the question. Runs with `gjs -m`.
 */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'

const PORTAL = `<node><interface name="org.freedesktop.portal.GlobalShortcuts">
  <method name="CreateSession"><arg type="a{sv}" direction="in"/><arg type="o" direction="out"/></method>
  <method name="ListShortcuts">
    <arg type="o" direction="in"/><arg type="a{sv}" direction="in"/><arg type="o" direction="out"/>
  </method>
  <method name="BindShortcuts">
    <arg type="o" direction="in"/><arg type="a(sa{sv})" direction="in"/><arg type="s" direction="in"/>
    <arg type="a{sv}" direction="in"/><arg type="o" direction="out"/>
  </method>
</interface></node>`
const REGISTRY = `<node><interface name="org.freedesktop.host.portal.Registry">
  <method name="Register"><arg type="s" direction="in"/><arg type="a{sv}" direction="in"/></method>
</interface></node>`
const SESSION =
  '<node><interface name="org.freedesktop.portal.Session"><method name="Close"/></interface></node>'
const PROGRAMS = `<node><interface name="org.kde.KGlobalAccel">
  <method name="allComponents"><arg type="ao" direction="out"/></method>
  <method name="unregister">
    <arg type="s" direction="in"/><arg type="s" direction="in"/><arg type="b" direction="out"/>
  </method>
  <method name="setForeignShortcutKeys"><arg type="as" direction="in"/><arg type="a(ai)" direction="in"/></method>
</interface></node>`
const KEYS = `<node><interface name="org.kde.kglobalaccel.Component">
  <method name="isActive"><arg type="b" direction="out"/></method>
  <method name="allShortcutInfos"><arg type="a(ssssssaiai)" direction="out"/></method>
</interface></node>`
const PATH = '/org/freedesktop/portal/desktop'
const USUAL_PRESS_MS = 70

const bus = Gio.bus_get_sync(Gio.BusType.SESSION, null)
/** The client as it was started from a terminal another time. */
const EARLIER = 'terminalkovra'
const owners = new Map([
  ['CTRL+SHIFT+n', 'another program'],
  ['CTRL+SHIFT+o', EARLIER],
])
let session = null

const isGnome = ARGV[0] === 'GNOME'
const trigger = ARGV[1] === 'comma' ? 'Press comma' : 'Press <Shift><Control>n'
/** GNOME hears keys for programs that have a name with a dot, and a file of that name. */
let isKnown = false

const isHeard = (key) => (isGnome ? isKnown : owners.get(key) === session.name)

/** The portal answers by a signal. */
function answer(invocation, options, { code = 0, keys = session.keys, ...results }) {
  const caller = invocation.get_sender()
  const request = `${PATH}/request/${caller.slice(1).replaceAll('.', '_')}/${options.handle_token.unpack()}`
  invocation.return_value(new GLib.Variant('(o)', [request]))
  const shortcuts = new GLib.Variant(
    'a(sa{sv})',
    keys.map((key) => [key, { trigger_description: new GLib.Variant('s', trigger) }]),
  )
  const response = new GLib.Variant('(ua{sv})', [code, { shortcuts, ...results }])
  bus.emit_signal(caller, request, 'org.freedesktop.portal.Request', 'Response', response)
}

const portal = Gio.DBusExportedObject.wrapJSObject(PORTAL, {
  CreateSessionAsync([options], invocation) {
    const name = options.session_handle_token.unpack()
    const path = `${PATH}/session/${name}`
    const keys = options.shortcuts.deepUnpack().map(([key]) => key)
    for (const key of keys) if (!owners.has(key)) owners.set(key, name)
    const closing = Gio.DBusExportedObject.wrapJSObject(SESSION, {
      Close() {
        closing.unexport()
        session = null
        print('closed')
      },
    })
    // Fails while there is a session of that name.
    closing.export(bus, path)
    session = { name, path, keys, closing }
    answer(invocation, options, { session_handle: new GLib.Variant('o', path) })
  },
  ListShortcutsAsync([, options], invocation) {
    answer(invocation, options, isGnome ? { keys: [] } : {})
  },
  /** Only GNOME's user is asked here. Its portal calls it a refusal, but names the keys that it has heard of. */
  BindShortcutsAsync([, , , options], invocation) {
    print(`asked for ${session.keys.join(' and ')}`)
    answer(invocation, options, { code: 2, keys: isKnown ? session.keys : [] })
  },
})
portal.export(bus, PATH)
const registry = Gio.DBusExportedObject.wrapJSObject(REGISTRY, {
  Register(name) {
    const file = `${GLib.get_user_data_dir()}/applications/${name}.desktop`
    isKnown = name.includes('.') && GLib.file_test(file, GLib.FileTest.EXISTS)
  },
})
registry.export(bus, PATH)

const programs = Gio.DBusExportedObject.wrapJSObject(PROGRAMS, {
  allComponents: () => ['/component/kovra', `/component/${EARLIER}`],
  unregister: (program, key) => owners.get(key) === program && owners.delete(key),
  setForeignShortcutKeys([program, key]) {
    if (!owners.has(key)) owners.set(key, program)
  },
})
programs.export(bus, '/kglobalaccel')
/** What nobody holds would be gone after a while. */
const components = []
function exportKeys(program, isActive, list) {
  const component = Gio.DBusExportedObject.wrapJSObject(KEYS, {
    isActive: () => isActive,
    allShortcutInfos: () =>
      list().map((key) => [key, '', program, '', '', '', [owners.get(key) === program ? 1 : 0], [1]]),
  })
  component.export(bus, `/component/${program}`)
  components.push(component)
}
exportKeys('kovra', true, () => session.keys)
exportKeys(EARLIER, false, () => [...owners.keys()].filter((key) => owners.get(key) === EARLIER))

Gio.bus_own_name_on_connection(bus, 'org.kde.kglobalaccel', 0, null, null)
Gio.bus_own_name_on_connection(bus, 'org.freedesktop.portal.Desktop', 0, () => print('ready'), null)

const input = new Gio.DataInputStream({ base_stream: new Gio.UnixInputStream({ fd: 0 }) })
const loop = new GLib.MainLoop(null, false)
const readNext = () =>
  input.read_line_async(0, null, (_input, result) => {
    const [line] = input.read_line_finish_utf8(result)
    if (line === null) return loop.quit()
    if (line === 'deaf') portal.unexport()
    const [key, half] = line.split(' ').reverse()
    if (session?.keys.includes(key) && isHeard(key)) {
      const tell = (signal) => {
        const details = new GLib.Variant('(osta{sv})', [session.path, key, 0, {}])
        bus.emit_signal(null, PATH, 'org.freedesktop.portal.GlobalShortcuts', signal, details)
      }
      if (half !== 'up') tell('Activated')
      if (half === 'up') tell('Deactivated')
      else if (!half) setTimeout(() => tell('Deactivated'), USUAL_PRESS_MS)
    }
    readNext()
  })
readNext()
loop.run()
