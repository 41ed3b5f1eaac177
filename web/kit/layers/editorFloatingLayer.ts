import type { BusEvents } from '@web/services/eventBus'
import { eventBus } from '@web/services/pageServices'

type Closing = BusEvents['editor-floating-layer-close']

/** Closes the lists of suggestions that editors have open, before something else covers them. */
export const emitEditorFloatingLayerClose = (closing: Closing) =>
  eventBus.emit('editor-floating-layer-close', closing)

/** Answers a function that ends the listening. */
export function onEditorFloatingLayerClose(handler: (closing: Closing) => void): () => void {
  eventBus.on('editor-floating-layer-close', handler)
  return () => eventBus.off('editor-floating-layer-close', handler)
}
