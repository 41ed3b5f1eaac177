import { createHash, randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { isText } from '@common/checks'
import type { StoreManager } from '../settings'

/** Tells machines apart without naming them: others get a digest, unless they ask for the raw value. */
export function readMachineId(store: StoreManager, isRaw: boolean): string {
  const id = systemId() ?? ownId(store)
  return isRaw ? id : createHash('sha256').update(id).digest('hex')
}

function systemId(): string | null {
  try {
    return readFileSync('/etc/machine-id', 'utf8').trim() || null
  } catch {
    return null
  }
}

/** For systems that offer none. */
function ownId(store: StoreManager): string {
  const stored = store.get('machineIdFallbackRaw', '', isText)
  if (stored) return stored
  const id = randomBytes(16).toString('hex')
  store.set('machineIdFallbackRaw', id)
  return id
}
