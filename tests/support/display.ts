/** A desktop of its own for a test: screen, window manager, message bus and an empty home folder. */
import { execFile } from 'node:child_process'
import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { run, until } from './processes'

export interface TestDisplay {
  home: string
  /** For every program that shall appear on this desktop. */
  environment: NodeJS.ProcessEnv
  /** Saves the whole screen as a PNG file. */
  screenshot(file: string): Promise<void>
  /**
   * Runs one of the small X programs: real keys and clicks with xdotool, window lists with wmctrl. Keys and buttons are
   * held as long as a person holds them.
   */
  command(program: string, ...args: string[]): Promise<string>
  /** The number of the window that has the keys. For a moment, as one follows another, there may be none. */
  activeWindow(): Promise<string>
  /** Presses real keys for each letter of a text. */
  type(text: string): Promise<unknown>
  /** Gives the keyboard these layouts, "ru,us" for instance. The first one is in force. */
  chooseKeyboard(layouts: string): Promise<void>
  /**
   * Presses real keys one after another: "ctrl+Return". Where the keyboard has no Latin letters, "ctrl+z" is the key in
   * the place of Z.
   */
  press(...keys: string[]): Promise<unknown>
  stop(): Promise<void>
}

/** How long a person holds a button of the mouse, and a key. Much goes wrong only while one is held. */
const BUTTON_MS = 90
const KEY_MS = 70
/** The tools hold each key for half of this. */
const KEY_DELAY = ['--delay', String(2 * KEY_MS)]
/** The wheel turns by buttons too, which nobody can hold. */
const FIRST_OF_WHEEL = 4

const WITHOUT_LATIN = /^(ru|ua|gr|il|ara)\b/
/** The codes of an American keyboard's letters: each row has its own first one. */
const LETTER_ROWS = { qwertyuiop: 24, asdfghjkl: 38, zxcvbnm: 52 }

const codeOf = (letter: string) =>
  Object.entries(LETTER_ROWS)
    .filter(([row]) => row.includes(letter))
    .map(([row, first]) => String(first + row.indexOf(letter)))[0]!

const held = (milliseconds: number) => ['sleep', String(milliseconds / 1000)]

/** The steps of xdotool as a hand does them. */
function atHandSpeed([step, ...rest]: readonly string[]): string[] {
  if (step === undefined) return []
  if (step === 'key') return [step, ...KEY_DELAY, ...rest]
  if (step === 'keydown') return [step, rest[0]!, ...held(KEY_MS), ...atHandSpeed(rest.slice(1))]
  if (step === 'mousedown') return [step, rest[0]!, ...held(BUTTON_MS), ...atHandSpeed(rest.slice(1))]
  if (step !== 'click') return [step, ...atHandSpeed(rest)]
  const end = rest.findIndex((word, place) => !word.startsWith('--') && !rest[place - 1]?.startsWith('--'))
  const [options, button, others] = [rest.slice(0, end), rest[end]!, rest.slice(end + 1)]
  if (Number(button) >= FIRST_OF_WHEEL) return [step, ...rest.slice(0, end + 1), ...atHandSpeed(others)]
  const times = options.includes('--repeat') ? Number(options[options.indexOf('--repeat') + 1]) : 1
  const press = ['mousedown', button, ...held(BUTTON_MS), 'mouseup', button, ...held(BUTTON_MS)]
  return [...Array<string[]>(times).fill(press).flat(), ...atHandSpeed(others)]
}

export async function startDisplay({ size = '1400x1000' } = {}): Promise<TestDisplay> {
  const home = await mkdtemp(join(tmpdir(), 'kovra-home-'))
  const runtimeFolder = join(home, '.run')
  await mkdir(runtimeFolder, { mode: 0o700 })

  // Without "-noreset" the screen starts anew, and ends its programs, when there is none for a moment.
  const screenOptions = ['-screen', '0', `${size}x24`, '-nolisten', 'tcp', '-noreset']
  const screen = run('Xvfb', ['-displayfd', '1', ...screenOptions])
  const [, number] = await screen.waitFor(/^(\d+)\n/m)
  const bus = run('dbus-daemon', ['--session', '--nofork', '--print-address=1'])
  const [, address] = await bus.waitFor(/^(unix:.*)\n/m)

  const { PATH, LANG } = process.env
  const environment: NodeJS.ProcessEnv = {
    PATH,
    LANG: LANG ?? 'C.UTF-8',
    HOME: home,
    XDG_RUNTIME_DIR: runtimeFolder,
    DISPLAY: `:${number}`,
    DBUS_SESSION_BUS_ADDRESS: address,
    NO_AT_BRIDGE: '1',
    // An input method that is installed on the machine, for Chinese for instance, would take the keys.
    GTK_IM_MODULE: 'gtk-im-context-simple',
    // Else each new home folder has all media plugins looked through again.
    GST_REGISTRY: join(tmpdir(), 'kovra-tests-gstreamer.bin'),
  }
  const windowManager = run('openbox', [], { env: environment })
  const command = async (program: string, ...args: string[]) => {
    const steps = program === 'xdotool' ? atHandSpeed(args) : args
    return (await promisify(execFile)(program, steps, { env: environment })).stdout
  }
  await until('the window manager', async () =>
    (await command('xprop', '-root', '_NET_SUPPORTING_WM_CHECK')).includes('window id'),
  )

  let hasLatin = true
  return {
    home,
    environment,
    command,
    activeWindow: () =>
      until('an active window', () =>
        command('xdotool', 'getactivewindow').then(
          (number) => number.trim(),
          () => null,
        ),
      ),
    type: (text) => command('xdotool', 'type', ...KEY_DELAY, text),
    async chooseKeyboard(layouts) {
      await command('setxkbmap', layouts)
      hasLatin = !WITHOUT_LATIN.test(layouts)
    },
    press: (...keys) =>
      command('xdotool', 'key', ...(hasLatin ? keys : keys.map((key) => key.replace(/\b[a-z]$/, codeOf)))),
    async screenshot(file) {
      await command('import', '-window', 'root', file)
    },
    async stop() {
      for (const program of [windowManager, bus, screen]) await program.stop()
      await rm(home, { recursive: true, force: true, maxRetries: 3 })
    },
  }
}
