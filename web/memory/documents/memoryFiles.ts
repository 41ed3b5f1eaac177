/** "user.md" is the profile, "memory.md" the memory. */
export type MemoryFile = 'user' | 'memory'

/** Where an edit is kept that is not saved yet. */
export const draftKeyOf = (file: MemoryFile): string => `draft:memory-${file}`
