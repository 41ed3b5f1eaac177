import { cp } from 'node:fs/promises'
import type { DesktopInstallation } from '../desktop'

export interface MemoryInstallation extends DesktopInstallation {
  readonly startedInstallers: string[]
}

/** A client that is installed in a real folder. Its administrator knows one command, a copy, and always agrees. */
export function openMemoryInstallation(resourcesFolder: string): MemoryInstallation {
  const startedInstallers: string[] = []
  return {
    resourcesFolder,
    arch: 'arm64',
    startedInstallers,
    runInstaller: async (path) => void startedInstallers.push(path),
    runAsAdministrator: (_name, _program, [source, target]) => cp(source!, target!, { recursive: true }),
  }
}
