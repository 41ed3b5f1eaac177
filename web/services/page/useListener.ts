import { onScopeDispose } from 'vue'

type PageEvents = WindowEventMap & DocumentEventMap

/** Hears the window, the document or an element for as long as the component lives: `useListener(window, 'resize', fit)`. */
export function useListener<Type extends keyof PageEvents>(
  target: Window | Document | HTMLElement,
  type: Type,
  listener: (event: PageEvents[Type]) => unknown,
  options?: AddEventListenerOptions,
): void {
  target.addEventListener(type, listener as EventListener, options)
  onScopeDispose(() => target.removeEventListener(type, listener as EventListener, options))
}
