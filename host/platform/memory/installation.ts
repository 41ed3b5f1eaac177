import { cp, rm } from 'node:fs/promises'
import type { DesktopInstallation, RunProgram } from '../desktop'

export interface MemoryInstallation extends DesktopInstallation {
  readonly startedInstallers: string[]
}

const COMMANDS: Record<string, (...args: string[]) => Promise<void>> = {
  xcopy: (source, target) => cp(source!, target!, { recursive: true }),
  cmd: (...args) => rm(args.at(-1)!, { recursive: true }),
}

const run: RunProgram = (program, args) => COMMANDS[program]!(...args)

/** A client that is installed in a real folder. Its user always gives an administrator's leave. */
export function openMemoryInstallation(resourcesFolder: string): MemoryInstallation {
  const startedInstallers: string[] = []
  return {
    resourcesFolder,
    arch: 'arm64',
    startedInstallers,
    runInstaller: async (path) => void startedInstallers.push(path),
    asAdministrator: (_name, work) => work(run),
  }
}
