/**
 * The host's log: each line goes to the file of its category. A file is rolled every day, and when it grows too large;
 * what was rolled is compressed: "app.2026-01-31.log.gz".
 */
import { readdir, rm, stat } from 'node:fs/promises'
import { join, parse } from 'node:path'
import { inspect } from 'node:util'
import type { RotatingFileStream } from 'rotating-file-stream'
import { twoDigits } from '@common/numbers'
import { maskSecrets } from '@common/secrets'
import { folderNames } from '../folders'

type Level = 'debug' | 'info' | 'warn' | 'error'

const MOST_BYTES = 10_000_000
const ROLLED_FILES_KEPT = 10

/** All other categories share one file, and are printed too. */
const OWN_FILES: Readonly<Record<string, string>> = {
  message: 'main-message.log',
  renderer: 'renderer.log',
  tray: 'tray.log',
}
const SHARED_FILE = 'app.log'

/** Null until logging starts, and in tests: lines then go nowhere. */
let openFile: ((name: string) => RotatingFileStream) | null = null
const openFiles = new Map<string, RotatingFileStream>()

export const getLogPath = (userDataFolder: string): string => join(userDataFolder, folderNames.log)

/** Loads the log library only now: the windows already open meanwhile. */
export async function startLogging(folder: string): Promise<void> {
  const { createStream } = await import('rotating-file-stream')
  openFile = (name) => {
    const file = createStream((time, index) => (time ? rolledName(name, time as Date, index) : name), {
      path: folder,
      size: `${MOST_BYTES}B`,
      interval: '1d',
      // A file of an earlier day is rolled under that day's name.
      intervalBoundary: true,
      initialRotation: true,
      compress: 'gzip',
      mode: 0o600,
    })
    // The next line tries again: a full disk doesn't stay full.
    file.on('error', () => openFiles.delete(name))
    file.on('rotated', () => void removeOldest(folder, name).catch(() => undefined))
    return file
  }
}

/** A second one of the same day is "app.2026-01-31.1.log.gz". */
function rolledName(name: string, day: Date, index = 1): string {
  const date = [day.getFullYear(), day.getMonth() + 1, day.getDate()].map(twoDigits).join('-')
  return `${parse(name).name}.${date}${index > 1 ? `.${index - 1}` : ''}.log.gz`
}

async function removeOldest(folder: string, name: string): Promise<void> {
  const rolled = (await readdir(folder)).filter(
    (other) => other.startsWith(`${parse(name).name}.`) && other.endsWith('.gz'),
  )
  const aged = await Promise.all(
    rolled.map(async (other) => ({ other, time: (await stat(join(folder, other))).mtimeMs })),
  )
  const old = aged.sort((a, b) => b.time - a.time).slice(ROLLED_FILES_KEPT)
  await Promise.all(old.map(({ other }) => rm(join(folder, other), { force: true })))
}

/** Writes out what is buffered. */
export async function stopLogging(): Promise<void> {
  openFile = null
  const files = [...openFiles.values()]
  openFiles.clear()
  await Promise.all(
    files.map(
      (file) =>
        new Promise<void>((resolve) =>
          file
            .on('close', resolve)
            .on('error', () => resolve())
            .end(),
        ),
    ),
  )
}

export function formatLine(time: Date, level: Level, category: string, values: readonly unknown[]): string {
  const message = values.map((value) => (typeof value === 'string' ? value : describe(value))).join(' ')
  return maskSecrets(`[${time.toISOString()}] [${level.toUpperCase()}] ${category} - ${message}`)
}

const describe = (value: unknown): string =>
  value instanceof Error
    ? inspect(value)
    : inspect(value, { depth: 100, showHidden: true, breakLength: Infinity })

/** The log of one category, with named timers. */
export class EnhancedLogger {
  private readonly timers = new Map<string, number>()

  constructor(private readonly category = 'default') {}

  log = (...values: unknown[]): void => this.write('info', values)
  info = (...values: unknown[]): void => this.write('info', values)
  warn = (...values: unknown[]): void => this.write('warn', values)
  error = (...values: unknown[]): void => this.write('error', values)
  debug = (...values: unknown[]): void => this.write('debug', values)

  time(label = 'default'): void {
    this.timers.set(label, Date.now())
    this.info(`Timer '${label}' started`)
  }

  timeEnd(label = 'default'): number | undefined {
    const elapsed = this.timeLog(label)
    this.timers.delete(label)
    return elapsed
  }

  timeLog(label = 'default', ...values: unknown[]): number | undefined {
    const start = this.timers.get(label)
    if (start === undefined) {
      this.warn(`Timer '${label}' does not exist`)
      return undefined
    }
    const elapsed = Date.now() - start
    this.info(`Timer '${label}': ${elapsed}ms`, ...values)
    return elapsed
  }

  getActiveTimers = (): string[] => [...this.timers.keys()]
  clearAllTimers = (): void => this.timers.clear()

  private write(level: Level, values: unknown[]): void {
    if (!openFile) return
    const line = `${formatLine(new Date(), level, this.category, values)}\n`
    const name = OWN_FILES[this.category] ?? SHARED_FILE
    if (name === SHARED_FILE) process.stdout.write(line)
    const file = openFiles.get(name) ?? openFile(name)
    openFiles.set(name, file)
    file.write(line)
  }
}

/** For host code that wants a category of its own. */
export const createLogger = (category?: string): EnhancedLogger => new EnhancedLogger(category)

/** The log that every page's console is copied to. All windows share its timers. */
export const rendererLogger = new EnhancedLogger('renderer')
