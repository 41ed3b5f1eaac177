import { onScopeDispose } from 'vue'

type PageEvents = WindowEventMap & DocumentEventMap

/** Hears the window or the document for as long as the component lives: `useListener(window, 'resize', fit)`. */
export function useListener<Type extends keyof PageEvents>(
  target: Window | Document,
  type: Type,
  listener: (event: PageEvents[Type]) => unknown,
  options?: AddEventListenerOptions,
): void {
  target.addEventListener(type, listener as EventListener, options)
  onScopeDispose(() => target.removeEventListener(type, listener as EventListener, options))
}
