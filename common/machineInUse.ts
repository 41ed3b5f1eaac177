/**
 * Where a home folder lies on a network, kovra can be opened on two machines at once, and they would damage each other's
 * databases: a socket is heard on its own machine alone. So the data folder names the machine that uses it. For Node.js
 * programs only.
 */
import { readFileSync, statfsSync, writeFileSync } from 'node:fs'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { remove } from './remove.mjs'

const fileIn = (folder: string) => join(folder, 'open-on.json')

interface Machine {
  name: string
  system: string
}

/** How Linux marks the disks of a network: those of NFS, SMB (both kinds), Ceph, Lustre, GPFS and BeeGFS. */
const NETWORK_DISKS = [0x6969, 0xff534d42, 0xfe534d42, 0xc36400, 0xbd00bd0, 0x47504653, 0x19830326]

/** Only Linux has it. */
const systemId = () => readFileSync('/etc/machine-id', 'utf8').trim()

/** The other machine on which the folder is open, or was not closed, and the file that says so. */
export function openElsewhere(folder: string): { machine: string; file: string } | null {
  const path = fileIn(folder)
  try {
    const { name, system } = JSON.parse(readFileSync(path, 'utf8')) as Machine
    // Some networks give a machine another name, and some systems have a new id after each start.
    const isHere = name === hostname() || system === systemId()
    // A disk of this machine can come from another one, or have been used by another system, but is open here alone.
    return isHere || !NETWORK_DISKS.includes(statfsSync(folder).type) ? null : { machine: name, file: path }
  } catch {
    return null
  }
}

/** Answers what takes the name away again. */
export function nameMachine(folder: string): () => void {
  const path = fileIn(folder)
  try {
    const machine: Machine = { name: hostname(), system: systemId() }
    writeFileSync(path, JSON.stringify(machine), { mode: 0o600 })
  } catch {
    // On a full disk kovra opens all the same.
  }
  return () => remove(path)
}
