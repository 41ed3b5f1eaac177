import { onScopeDispose } from 'vue'
import type { BusEvents } from '../eventBus'
import { eventBus } from '../pageServices'

type Handlers = { [Name in keyof BusEvents]?: (payload: BusEvents[Name]) => unknown }

/** Hears events of the page for as long as the component lives: `useBusEvents({ 'sync-finish': reload })`. */
export function useBusEvents(handlers: Handlers): void {
  for (const [name, handler] of Object.entries(handlers) as [keyof BusEvents, () => void][]) {
    eventBus.on(name, handler)
    onScopeDispose(() => eventBus.off(name, handler))
  }
}
