/**
 * Keys that work everywhere on Wayland, where no program hears what others are typed into: the desktop's portal listens
 * for them, once the user has agreed. It takes all keys of a session in one question, so a change begins a new one.
 */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import type { ShortcutOutcome } from '../../desktop'
import { NAME_FOR_GNOME, OWN_NAME } from '../ownNames'
import { IS_GNOME } from './displayServer'
import { untilLetGo } from './letGo'
import { pause } from './pause'
import { untilNobodyWrites } from './rest'
import { callBus, PORTAL } from './sessionBus'

const SHORTCUTS = { ...PORTAL, interface: 'org.freedesktop.portal.GlobalShortcuts' }
/** Newer portals ask which program calls. */
const REGISTRY = { ...PORTAL, interface: 'org.freedesktop.host.portal.Registry' }

const desktop = GLib.getenv('XDG_CURRENT_DESKTOP') ?? ''
const IS_KDE = /\bKDE\b/.test(desktop)
const KDE_SHORTCUTS = {
  name: 'org.kde.kglobalaccel',
  path: '/kglobalaccel',
  interface: 'org.kde.KGlobalAccel',
}
/** Where GNOME keeps what its user has agreed to. */
const GNOME_SHORTCUTS = {
  schema: 'org.gnome.settings-daemon.global-shortcuts.application',
  path: `/org/gnome/settings-daemon/global-shortcuts/${NAME_FOR_GNOME}/`,
}
/** Name and label of a shortcut, of its program and of a context; then its keys and its usual keys. */
type KdeShortcut = [string, string, string, string, string, string, number[], number[]]

/** The client gives up its keys and asks for them again, one after another. In between, GNOME would ask its user anew. */
const GATHERING_MS = 300

export class PortalShortcuts {
  /** What each key does, in words for the user. */
  private readonly wanted = new Map<string, string>()
  private session: Session | null = null
  private lastEnd: Promise<void> = Promise.resolve()
  private renewal: Promise<void> | null = null
  private bus: Promise<Gio.DBusConnection> | null = null

  constructor(private readonly run: (accelerator: string) => void) {}

  async register(accelerator: string, description: string): Promise<ShortcutOutcome> {
    this.wanted.set(accelerator, description)
    this.renew()
    for (;;) {
      await this.renewal
      const { session } = this
      const granted = await session?.granted
      // Other keys may have been asked for meanwhile.
      if (this.renewal || session !== this.session) continue
      if (granted === null) return 'unheard'
      if (granted === 'refused') return 'refused'
      return granted?.has(accelerator) ? 'registered' : 'taken'
    }
  }

  unregister(accelerator: string): void {
    if (this.wanted.delete(accelerator)) this.renew()
  }

  private renew(): void {
    this.renewal ??= pause(GATHERING_MS).then(() => {
      this.renewal = null
      // The client lets go of all keys and takes them again when only one may have changed.
      if (this.session?.hasJust(this.wanted)) return
      if (this.session) this.lastEnd = this.session.close()
      this.session = null
      if (this.wanted.size === 0) return
      const connection = this.lastEnd.then(() => (this.bus ??= connect()))
      this.session = new Session(connection, new Map(this.wanted), this.run)
    })
  }
}

/** The keys that the desktop listens for, or the answer of its user. Null where it lets no program have any. */
type Granted = ReadonlySet<string> | 'refused' | null

/** The keys that are asked for together. */
class Session {
  private isClosed = false
  private end: (() => Promise<void>) | null = null
  /** Settles when the desktop asks nothing, or its user has answered. */
  private question: Promise<unknown> = Promise.resolve()
  /** Settles when the portal has made the session, or won't. */
  private readonly created: Promise<string | null>
  /** The user may take any time to answer. */
  readonly granted: Promise<Granted>
  private abandon = () => {}

  constructor(
    connection: Promise<Gio.DBusConnection>,
    private readonly keys: ReadonlyMap<string, string>,
    private readonly run: (accelerator: string) => void,
  ) {
    const abandoned = new Promise<Granted>((resolve) => (this.abandon = () => resolve(new Set())))
    this.created = connection.then((bus) => this.create(bus)).catch(() => null)
    const bound = this.bind(connection).then((found) =>
      found instanceof Set ? this.withoutDead(found) : found,
    )
    this.granted = Promise.race([bound.catch(() => null), abandoned])
  }

  hasJust(keys: ReadonlyMap<string, string>): boolean {
    return keys.size === this.keys.size && [...keys.keys()].every((key) => this.keys.has(key))
  }

  /** The next session has the same name, so it waits until this one has gone. */
  async close(): Promise<void> {
    this.isClosed = true
    this.abandon()
    await this.created
    // GNOME can't take a question back. Two of them, one on the other, would end its portal.
    await this.question
    await this.end?.()
  }

  private async create(bus: Gio.DBusConnection): Promise<string | null> {
    // KDE before 6.1 takes only the keys that are named here.
    const shortcuts = new GLib.Variant('a(sa{sv})', this.list())
    const created = await ask(
      bus,
      'CreateSession',
      (options) => new GLib.Variant('(a{sv})', [{ ...options, shortcuts }]),
    )
    const path = created?.session_handle?.unpack<string>() ?? null
    if (path) this.listen(bus, path)
    return path
  }

  private async bind(connection: Promise<Gio.DBusConnection>): Promise<Granted> {
    const bus = await connection
    const path = await this.created
    if (!path || this.isClosed) return null
    // KDE opens its page for shortcuts each time that keys are bound. Those of an earlier start are there already.
    const known = await ask(
      bus,
      'ListShortcuts',
      (options) => new GLib.Variant('(oa{sv})', [path, options]),
    ).catch(() => null)
    const present = this.keysIn(known)
    if (present.size === this.keys.size) return present
    // No other desktop asks anything.
    if (IS_KDE || (IS_GNOME && !this.isKnownToGnome())) await untilNobodyWrites(() => !this.isClosed)
    if (this.isClosed) return null
    const answered = ask(
      bus,
      'BindShortcuts',
      (options) => new GLib.Variant('(oa(sa{sv})sa{sv})', [path, this.list(), '', options]),
    )
    this.question = answered.catch(() => null)
    const answer = await answered
    if (!answer) return 'refused'
    if (IS_GNOME && hasLetter(answer)) {
      // Somebody has typed on into the question. No program would get that letter any more.
      gnomeShortcuts()?.reset('shortcuts')
      await this.end?.()
      return new Set()
    }
    const bound = this.keysIn(answer)
    // KDE 6.4 agrees without a list.
    return bound.size === 0 ? new Set(this.keys.keys()) : bound
  }

  /**
   * KDE's portal also counts keys that nobody hears, because another program holds them. That may be ourselves: KDE 5.27
   * puts the name of the terminal before ours, or of whatever else started us. Such keys move to our present name.
   */
  private async withoutDead(found: ReadonlySet<string>): Promise<ReadonlySet<string>> {
    if (!IS_KDE) return found
    const { present, earlier } = await kdeShortcuts().catch(() => ({ present: [], earlier: [] }))
    const dead = new Set<string>()
    for (const [trigger, label, program, programLabel, , , codes] of present) {
      if (codes.some(Boolean)) continue
      const held = earlier.find(([name, , , , , , itsCodes]) => name === trigger && itsCodes.some(Boolean))
      if (held) {
        await callBus(KDE_SHORTCUTS, 'unregister', new GLib.Variant('(ss)', [held[2], trigger]))
        const keys = held[6].map((code): [number[]] => [[code, 0, 0, 0]])
        const shortcut = [program, trigger, programLabel, label]
        await callBus(
          KDE_SHORTCUTS,
          'setForeignShortcutKeys',
          new GLib.Variant('(asa(ai))', [shortcut, keys]),
        )
      } else dead.add(trigger)
    }
    return new Set([...found].filter((key) => !dead.has(triggerOf(key))))
  }

  /** Then it asks nothing. */
  private isKnownToGnome(): boolean {
    const known = gnomeShortcuts()?.get_value('shortcuts').deepUnpack<[string, unknown][]>() ?? []
    return [...this.keys.keys()].every((key) => known.some(([trigger]) => trigger === triggerOf(key)))
  }

  private keysIn(answer: Record<string, GLib.Variant> | null): Set<string> {
    const triggers = answer?.shortcuts?.deepUnpack<[string, unknown][]>().map(([trigger]) => trigger) ?? []
    return new Set([...this.keys.keys()].filter((key) => triggers.includes(triggerOf(key))))
  }

  private listen(bus: Gio.DBusConnection, session: string): void {
    const { name, path, interface: source } = SHORTCUTS
    const on = (signal: string, act: (key: string) => void) =>
      bus.signal_subscribe(name, source, signal, path, null, Gio.DBusSignalFlags.NONE, (...details) => {
        const [from, trigger] = details[5].deepUnpack<[string, string]>()
        const key = [...this.keys.keys()].find((candidate) => triggerOf(candidate) === trigger)
        if (from === session && key) act(key)
      })
    const subscriptions = IS_GNOME ? this.actWhenLetGo(on) : [on('Activated', this.run)]
    const ofSession = { ...PORTAL, path: session, interface: 'org.freedesktop.portal.Session' }
    this.end = async () => {
      for (const subscription of subscriptions) bus.signal_unsubscribe(subscription)
      await callBus(ofSession, 'Close', null, bus).catch(() => undefined)
    }
  }

  private actWhenLetGo(on: (signal: string, act: (key: string) => void) => number): number[] {
    let letGo: (() => void) | null = null
    return [
      on('Activated', (key) => {
        // A key that is held is activated again and again.
        if (letGo) return
        const told = new Promise<void>((resolve) => (letGo = resolve))
        void untilLetGo(key, told).then(() => {
          letGo = null
          this.run(key)
        })
      }),
      on('Deactivated', () => letGo?.()),
    ]
  }

  private list(): [string, Record<string, GLib.Variant>][] {
    return [...this.keys].map(([key, description]) => [
      triggerOf(key),
      {
        description: new GLib.Variant('s', description),
        preferred_trigger: new GLib.Variant('s', triggerOf(key)),
      },
    ])
  }
}

/** Null where GNOME is too old to have them. */
function gnomeShortcuts(): Gio.Settings | null {
  const { schema, path } = GNOME_SHORTCUTS
  const settings_schema = Gio.SettingsSchemaSource.get_default()?.lookup(schema, true)
  return settings_schema ? new Gio.Settings({ settings_schema, path }) : null
}

/** GNOME names each key in words: "Press <Shift><Control>n", or "Press comma". */
const hasLetter = ({ shortcuts }: Record<string, GLib.Variant>): boolean =>
  shortcuts!
    .deepUnpack<[string, { trigger_description?: GLib.Variant<'s'> }][]>()
    .some(([, { trigger_description: words }]) => {
      const text = words?.unpack() ?? ''
      return text !== '' && !/<(Control|Alt|Super|Meta|Hyper)>|\bF\d/.test(text)
    })

/** What KDE keeps for us: under the name that we have now, and under those of earlier starts. */
async function kdeShortcuts(): Promise<Record<'present' | 'earlier', KdeShortcut[]>> {
  const [paths] = (await callBus(KDE_SHORTCUTS, 'allComponents', null)).deepUnpack<[string[]]>()
  const shortcuts: Record<'present' | 'earlier', KdeShortcut[]> = { present: [], earlier: [] }
  for (const path of paths.filter((candidate) => candidate.endsWith(OWN_NAME))) {
    const program = { ...KDE_SHORTCUTS, path, interface: 'org.kde.kglobalaccel.Component' }
    const [isActive] = (await callBus(program, 'isActive', null)).deepUnpack<[boolean]>()
    const [its] = (await callBus(program, 'allShortcutInfos', null)).deepUnpack<[KdeShortcut[]]>()
    shortcuts[isActive ? 'present' : 'earlier'].push(...its)
  }
  return shortcuts
}

/** A connection of its own: the portal wants to hear our name before anything else. */
async function connect(): Promise<Gio.DBusConnection> {
  const address = Gio.dbus_address_get_for_bus_sync(Gio.BusType.SESSION, null)
  const { AUTHENTICATION_CLIENT, MESSAGE_BUS_CONNECTION } = Gio.DBusConnectionFlags
  const flags = AUTHENTICATION_CLIENT | MESSAGE_BUS_CONNECTION
  const bus = await new Promise<Gio.DBusConnection>((resolve, reject) =>
    Gio.DBusConnection.new_for_address(address, flags, null, null, (_source, result) => {
      try {
        resolve(Gio.DBusConnection.new_for_address_finish(result))
      } catch (error) {
        reject(error as Error)
      }
    }),
  )
  const name = IS_GNOME ? NAME_FOR_GNOME : OWN_NAME
  await callBus(REGISTRY, 'Register', new GLib.Variant('(sa{sv})', [name, {}]), bus).catch(() => undefined)
  return bus
}

let lastToken = 0

/** The portal answers by a signal, perhaps after it has asked the user. Null when they have refused. */
async function ask(
  bus: Gio.DBusConnection,
  method: string,
  parametersWith: (options: Record<string, GLib.Variant>) => GLib.Variant,
): Promise<Record<string, GLib.Variant> | null> {
  const token = `kovra${++lastToken}`
  const caller = bus.get_unique_name()!.slice(1).replaceAll('.', '_')
  const request = `${PORTAL.path}/request/${caller}/${token}`
  let subscription = 0
  const answer = new Promise<Record<string, GLib.Variant> | null>((resolve) => {
    const { NONE } = Gio.DBusSignalFlags
    const source = 'org.freedesktop.portal.Request'
    subscription = bus.signal_subscribe(PORTAL.name, source, 'Response', request, null, NONE, (...signal) => {
      const [code, results] = signal[5].deepUnpack<[number, Record<string, GLib.Variant>]>()
      // GNOME 48 calls it a refusal when its user agreed earlier, but names the keys.
      resolve(code === 0 || results.shortcuts?.n_children() ? results : null)
    })
  })
  const options = {
    handle_token: new GLib.Variant('s', token),
    // KDE keeps the keys under this name where it doesn't know the program's. Under another they would be taken.
    session_handle_token: new GLib.Variant('s', OWN_NAME),
  }
  try {
    await callBus(SHORTCUTS, method, parametersWith(options), bus)
    return await answer
  } finally {
    bus.signal_unsubscribe(subscription)
  }
}

const MODIFIERS: Record<string, string> = { Primary: 'CTRL', Shift: 'SHIFT', Alt: 'ALT', Super: 'LOGO' }

/** "<Primary><Shift>n" is "CTRL+SHIFT+n" there. */
const triggerOf = (accelerator: string): string =>
  accelerator.replace(/<(\w+)>/g, (_, name: string) => `${MODIFIERS[name]}+`)
