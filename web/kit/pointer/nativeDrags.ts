/**
 * Makes up for what WebKit does, and leaves out, when words or pictures are dragged:
 *
 * - It begins a new selection where the pointer leads them. An editor that moves the words would delete that one, and
 *   leave them where they were as well.
 * - Nobody hears that the press is over, and the next press comes without its `pointerdown`: a border that is dragged
 *   then, or a row that is sorted, would stay where it is.
 */
export function completeNativeDrags(): void {
  /** The press as it was last heard of, and whether it still lasts. */
  let press: PointerEvent | undefined
  let isDown = false

  const tell = (type: 'pointerdown' | 'pointercancel', target: EventTarget | null, event: MouseEvent) => {
    const { clientX, clientY, screenX, screenY, button, buttons, ctrlKey, shiftKey, altKey, metaKey } = event
    const { pointerId, pointerType, isPrimary } = press!
    const place = { clientX, clientY, screenX, screenY, button, buttons }
    const keys = { ctrlKey, shiftKey, altKey, metaKey }
    const ways = { bubbles: true, composed: true, cancelable: type === 'pointerdown' }
    const told = new PointerEvent(type, { ...ways, ...place, ...keys, pointerId, pointerType, isPrimary })
    return target?.dispatchEvent(told) ?? true
  }
  const endPress = (event: MouseEvent) => void (isDown && tell('pointercancel', press!.target, event))
  const keepSelection = (event: Event) => event.preventDefault()

  const listeners: { [Type in keyof WindowEventMap]?: (event: WindowEventMap[Type]) => void } = {
    pointerdown(event) {
      press = event
      isDown = true
    },
    pointerup: () => void (isDown = false),
    pointercancel: () => void (isDown = false),
    pointermove: (event) => void (event.buttons || endPress(event)),
    mousedown(event) {
      document.removeEventListener('selectstart', keepSelection, true)
      // A finger's press is over by now, and one button may be pressed while another is down.
      const isOnlyButton = (event.buttons & (event.buttons - 1)) === 0
      if (isDown || press?.pointerType !== 'mouse' || !isOnlyButton) return
      if (tell('pointerdown', event.target, event)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    dragstart: () => document.addEventListener('selectstart', keepSelection, true),
    dragend(event) {
      document.removeEventListener('selectstart', keepSelection, true)
      endPress(event)
    },
    drop: endPress,
  }
  for (const [type, listener] of Object.entries(listeners))
    window.addEventListener(type, listener as EventListener, true)
}
