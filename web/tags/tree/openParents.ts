import { useRootStore } from '@web/store'
import { tagPrefixes } from '../tagPath'

/** Opens what is above a tag, so that its row can be seen. */
export function openParents(path: string): void {
  const root = useRootStore()
  for (const parent of tagPrefixes(path).slice(0, -1)) root.addExpandedTagValue(parent)
}
