/**
 * The sheets of one page, the lowest first. An entry is live until it is to close, then closing until its
 * sheet has left the screen. A closing one never comes back: asked for again, its type gets a new entry.
 */
import { shallowReactive } from 'vue'
import {
  emitEditorFloatingLayerClose,
  releaseLayerZIndex,
  reserveLayerZIndex,
  zIndexAbovePopups,
} from '@web/kit'
import type { SheetRequest } from './SheetManager'
import type { SheetType } from './sheetTypes'

export interface SheetStackEntry {
  readonly id: number
  readonly type: SheetType
  closing: boolean
  props: SheetRequest['props'] & { zIndex: number }
}

interface StackOptions {
  /** Whether a sheet is on the screen: one that is still loading cannot say that it has left. */
  isDrawn: (type: SheetType) => boolean
  /** The last sheet is gone. */
  onEmpty: () => void
}

export function createSheetStack({ isDrawn, onEmpty }: StackOptions) {
  const entries = shallowReactive<SheetStackEntry[]>([])
  let waiting: SheetRequest[] = []
  let lastId = 0

  const isIn = (type: SheetType) => entries.some((entry) => entry.type === type)
  const liveEntry = (type: SheetType) => entries.find((entry) => entry.type === type && !entry.closing)
  const layerKey = (id: number) => `sheet:${id}`

  function close(entry: SheetStackEntry) {
    if (entry.closing) return
    entry.closing = true
    if (!isDrawn(entry.type)) remove(entry)
  }

  function closeType(type: SheetType) {
    const entry = liveEntry(type)
    if (entry) close(entry)
  }

  /** Takes a sheet away that has left the screen, and opens what waited for that. */
  function remove(entry: SheetStackEntry) {
    const place = entries.indexOf(entry)
    if (place < 0) return
    entries.splice(place, 1)
    releaseLayerZIndex(layerKey(entry.id))
    if (entries.length === 0) onEmpty()
    const requests = waiting
    waiting = []
    requests.forEach(open)
  }

  function open(request: SheetRequest) {
    const { type, props, forceOpen, isSecondClick, closeBeforeOpen = [] } = request
    const others = closeBeforeOpen.filter(isIn)
    if (others.length > 0) {
      waiting.push({ ...request, closeBeforeOpen: others })
      return others.forEach(closeType)
    }

    const known = liveEntry(type)
    if (known?.props.openChainId === props.openChainId) return
    if (known && !forceOpen) return isSecondClick ? undefined : close(known)

    const id = known?.id ?? ++lastId
    // Above all that is open already, menus and questions included.
    const zIndex = reserveLayerZIndex(layerKey(id), zIndexAbovePopups(props.zIndex))
    if (known) known.props = { ...known.props, ...props, zIndex }
    else entries.push(shallowReactive({ id, type, closing: false, props: { ...props, zIndex } }))
    emitEditorFloatingLayerClose({ source: 'sheet-open', type })
  }

  /** Drops what is not on the screen yet. */
  function dropLate() {
    waiting = []
    entries.filter(({ type }) => !isDrawn(type)).forEach(close)
  }

  return {
    entries: entries as readonly SheetStackEntry[],
    open,
    close,
    closeType,
    dropLate,
    closeAll: () => [...entries].forEach(close),
    remove,
  }
}
