import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** Replaces a file as a whole: whoever reads it, or a crash in between, sees the old text or the new. */
export function writeSafely(path: string, text: string): void {
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 })
  const unfinished = `${path}.tmp`
  writeFileSync(unfinished, text, { mode: 0o600 })
  renameSync(unfinished, path)
}
