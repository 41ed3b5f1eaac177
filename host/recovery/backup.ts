import { existsSync } from 'node:fs'
import { cp, mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { messageOf } from '@common/errors'
import type { RecoveryResult } from '@common/host/messages'
import { twoDigits } from '@common/numbers'
import type { HostConfiguration } from '../configuration'
import { folderNames } from '../folders'
import type { BootRecovery } from './bootState'
import type { LogBootError } from './errorLog'

/** What the user could miss: copied first, and deleted only when every copy is whole. */
const DATA_IN_USE = [folderNames.pageStorage, 'config.json']
/** What comes back by itself. */
const CACHES = [folderNames.pageCache, folderNames.images]

const NOTES =
  '此目录由 kovra 在恢复模式中自动复制，用于排查和恢复本地数据。\n' +
  'This folder was copied automatically by kovra recovery mode for troubleshooting and restoring local data.\n'

export interface BackupOptions {
  configuration: Pick<HostConfiguration, 'userDataFolder' | 'version'>
  boot: BootRecovery
  logBootError: LogBootError
}

/** Copies the data in use into a folder of its own, then deletes it, so that the next start is a first one. */
export async function backupAndWipe(options: BackupOptions): Promise<RecoveryResult> {
  const { configuration, boot, logBootError } = options
  const { userDataFolder } = configuration
  const backupDir = join(userDataFolder, folderNames.backups, backupName(new Date()))
  try {
    const errors = await copyInto(backupDir, options)
    if (errors.length > 0) return { ok: false, error: errors.join('; '), isDataIntact: true }
  } catch (error) {
    logBootError(error)
    return { ok: false, error: messageOf(error), isDataIntact: true }
  }
  try {
    for (const item of [...DATA_IN_USE, ...CACHES])
      await rm(join(userDataFolder, item), { recursive: true, force: true })
  } catch (error) {
    logBootError(error)
    return { ok: false, error: messageOf(error) }
  }
  return boot.acknowledgeBoot() ? { ok: true, backupDir } : { ok: false, error: 'reset failed' }
}

/** Answers what could not be copied. */
async function copyInto(backupDir: string, options: BackupOptions): Promise<string[]> {
  const { configuration, boot } = options
  const { userDataFolder, version } = configuration
  const done: string[] = []
  const errors: string[] = []
  // Fails when the folder exists: two backups must never mix.
  await mkdir(join(userDataFolder, folderNames.backups), { recursive: true, mode: 0o700 })
  await mkdir(backupDir, { mode: 0o700 })
  for (const item of DATA_IN_USE) {
    const source = join(userDataFolder, item)
    if (!existsSync(source)) {
      done.push(`${item}:absent`)
      continue
    }
    try {
      await cp(source, join(backupDir, item), { recursive: true, preserveTimestamps: true })
      done.push(item)
    } catch (error) {
      errors.push(`${item}: ${messageOf(error)}`)
    }
  }
  try {
    await writeFile(join(backupDir, 'notes.txt'), NOTES)
    done.push('notes')
  } catch (error) {
    errors.push(`notes: ${messageOf(error)}`)
  }
  const meta = {
    appVersion: version,
    platform: process.platform,
    failCount: boot.readBootState()?.failCount ?? null,
    createdAt: new Date().toISOString(),
    ok: done,
    errors,
  }
  try {
    await writeFile(join(backupDir, 'meta.json'), JSON.stringify(meta, null, 2))
  } catch (error) {
    errors.push(`meta: ${messageOf(error)}`)
  }
  return errors
}

/** "20250131-094500", in local time. */
function backupName(now: Date): string {
  return (
    `${now.getFullYear()}${twoDigits(now.getMonth() + 1)}${twoDigits(now.getDate())}` +
    `-${twoDigits(now.getHours())}${twoDigits(now.getMinutes())}${twoDigits(now.getSeconds())}`
  )
}
