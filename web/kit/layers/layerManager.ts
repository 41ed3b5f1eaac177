/**
 * The z-indices of everything that opens over the page. Each surface takes its own from one counter, so
 * the one opened last lies on top. The pop-ups of Element Plus (selects, date pickers, tooltips) are
 * numbered by a counter of theirs, which is kept above the surface that they open from.
 *
 * Views seldom need this: the surfaces of the kit call it themselves. `useSurface` does it for a view
 * that draws a surface of its own.
 */
import { useZIndex } from 'element-plus/es/hooks/use-z-index/index.mjs'

const FIRST_Z_INDEX = 3000
const STEP = 10
/** A pop-up's arrow and shadow take one level each. */
const ROOM_FOR_POPUPS = 2

export type LayerLevel = number | string | null | undefined

/** The counter from which Element Plus numbers its pop-ups. It can only be raised. */
export interface PopupCounter {
  current(): number
  raiseTo(zIndex: number): void
}

const wholeNumber = (value: LayerLevel): number | undefined => {
  if (value === null || value === undefined || String(value).trim() === '') return undefined
  const number = Math.round(Number(value))
  return Number.isFinite(number) ? number : undefined
}

export function createLayerManager(popups: PopupCounter) {
  let counter = FIRST_Z_INDEX
  const taken = new Map<string, number>()

  function nextZIndex(floor: LayerLevel) {
    const least = wholeNumber(floor)
    counter = least !== undefined && least > counter ? least : counter + STEP
    return counter
  }

  /** A new z-index above all taken before, or `floor` when that is higher. Replaces the key's own. */
  function reserveLayerZIndex(key: string, floor?: LayerLevel) {
    const zIndex = nextZIndex(floor)
    if (key) taken.set(key, zIndex)
    return zIndex
  }

  return {
    reserveLayerZIndex,
    /** The key's z-index while it holds one, else a new one. */
    allocateLayerZIndex: (key: string, floor?: LayerLevel) =>
      taken.get(key) ?? reserveLayerZIndex(key, floor),
    getLayerZIndex: (key: string) => taken.get(key),
    /** Forgets the key. The counter never goes down, so nothing opened later comes to lie below. */
    releaseLayerZIndex: (key: string) => void taken.delete(key),
    /** The value, or what lies above every pop-up that is open when that is higher. */
    zIndexAbovePopups: (value?: LayerLevel) =>
      Math.max(wholeNumber(value) ?? -Infinity, popups.current() + ROOM_FOR_POPUPS),
    /** Lets the pop-ups that open next lie above a surface with this z-index. */
    raisePopupZIndex(zIndex: LayerLevel) {
      const surface = wholeNumber(zIndex)
      if (surface !== undefined) popups.raiseTo(surface + ROOM_FOR_POPUPS)
    },
  }
}

const { currentZIndex, nextZIndex: takePopupZIndex } = useZIndex()

export const {
  allocateLayerZIndex,
  reserveLayerZIndex,
  getLayerZIndex,
  releaseLayerZIndex,
  zIndexAbovePopups,
  raisePopupZIndex,
} = createLayerManager({
  current: () => currentZIndex.value,
  raiseTo(zIndex) {
    while (currentZIndex.value < zIndex) takePopupZIndex()
  },
})
