import type { Socket } from 'node:net'

export interface Place {
  /** Whether it is still ours. After a crash two processes may both find it empty: the later one has it. */
  isHeld(): boolean
  release(): void
}

export function takePlace(
  folder: string,
  options?: {
    /** Hears whoever comes while we hold the place. By default they are sent away. */
    welcome?: (socket: Socket) => void
    /** Speaks with the holder; answers false when nobody is there any more. */
    knock?: (address: string) => Promise<boolean>
    /** Where the system has no such folders, the place's name is made of this. */
    key?: string
  },
): Promise<Place | null>

export function openPlace(folder: string, key?: string): { address: string; close: () => void }
