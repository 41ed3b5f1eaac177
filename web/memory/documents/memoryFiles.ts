import { pageStorage } from '@web/store'

/** "user.md" is the profile, "memory.md" the memory. */
export type MemoryFile = 'user' | 'memory'

/** An edit outlasts closing the settings and quitting, until it is saved or cancelled. */
export function draftOf(file: MemoryFile) {
  const key = `draft:memory-${file}`
  return { read: () => pageStorage.get(key), write: (text: string | null) => pageStorage.set(key, text) }
}
