import { appendFileSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'

/** Writes an error of the start itself, before any log exists. A failure to write changes nothing. */
export type LogBootError = (error: unknown) => void

export const bootErrorLog =
  (userDataFolder: string): LogBootError =>
  (error) => {
    try {
      mkdirSync(userDataFolder, { recursive: true, mode: 0o700 })
      const text = error instanceof Error ? (error.stack ?? error.message) : String(error)
      const path = join(userDataFolder, 'boot-recovery-error.log')
      appendFileSync(path, `${new Date().toISOString()}\n${text}\n`, { mode: 0o600 })
    } catch {
      // Nowhere left to write to.
    }
  }
