import { join } from 'node:path'
import { inspect } from 'node:util'
import type { Log4js, LoggingEvent } from 'log4js'
import { maskSecrets } from '@common/secrets'
import { folderNames } from '../folders'

type Level = 'debug' | 'info' | 'warn' | 'error'

const MAX_BYTES = 10_000_000
const ROLLED_FILES_KEPT = 10

/** Null until logging starts, and in tests: lines then go nowhere. */
let log4js: Log4js | null = null

export const logFolderOf = (userDataFolder: string): string => join(userDataFolder, folderNames.log)

/** Loads the log library only now: the windows already open meanwhile. */
export async function startLogging(folder: string): Promise<void> {
  const { default: library } = await import('log4js')
  const file = (name: string): { type: string; [option: string]: unknown } => ({
    type: 'dateFile',
    filename: join(folder, name),
    pattern: 'yyyy-MM-dd',
    keepFileExt: true,
    compress: true,
    maxLogSize: MAX_BYTES,
    numBackups: ROLLED_FILES_KEPT,
    layout: { type: 'kovra' },
  })
  library.addLayout('kovra', () => formatLine)
  library.configure({
    appenders: {
      console: { type: 'stdout', layout: { type: 'kovra' } },
      app: file('app.log'),
      message: file('main-message.log'),
      renderer: file('renderer.log'),
      tray: file('tray.log'),
    },
    categories: {
      default: { appenders: ['console', 'app'], level: 'all' },
      message: { appenders: ['message'], level: 'all' },
      renderer: { appenders: ['renderer'], level: 'all' },
      tray: { appenders: ['tray'], level: 'all' },
    },
  })
  log4js = library
}

/** Writes out what is buffered. */
export async function stopLogging(): Promise<void> {
  const library = log4js
  log4js = null
  if (library) await new Promise<void>((resolve) => library.shutdown(() => resolve()))
}

export function formatLine({ startTime, level, categoryName, data }: LoggingEvent): string {
  const message = data
    .map((value: unknown) => (typeof value === 'string' ? value : describe(value)))
    .join(' ')
  return maskSecrets(`[${startTime.toISOString()}] [${level.levelStr}] ${categoryName} - ${message}`)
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

  private write(level: Level, values: unknown[]): void {
    log4js?.getLogger(this.category)[level](values[0], ...values.slice(1))
  }
}

/** The log that every page's console is copied to. All windows share its timers. */
export const rendererLogger = new EnhancedLogger('renderer')
