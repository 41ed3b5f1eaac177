/** The place and size of the floating panel. Until the user moves or resizes it, the style sheet decides both. */
import { computed, type Ref, shallowRef } from 'vue'
import { isNumber, isRecord } from '@common/checks'
import { followPointer } from '@web/kit'
import { asJson, storedValue } from '@web/store'
import { clampPanelPosition, clampPanelSize, PANEL_DEFAULT_SIZE, type Position, type Size } from './geometry'

export type ResizeAxes = 'x' | 'y' | 'xy'

/** A press on the header that travels less is a click. */
const PANEL_DRAG_THRESHOLD = 4

const storedNumbers = <Value>(key: string, ...fields: string[]) =>
  storedValue(
    key,
    asJson(
      (value): value is Value | null => isRecord(value) && fields.every((field) => isNumber(value[field])),
      () => null,
    ),
  )
const storedSize = storedNumbers<Size>('agent_chat_panel_size', 'width', 'height')
const storedPosition = storedNumbers<Position>('agent_chat_panel_position', 'left', 'top')

const windowSize = (): Size => ({ width: innerWidth, height: innerHeight })

export function useFloatingPanel(panel: Readonly<Ref<HTMLElement | null>>) {
  const panelSize = shallowRef(storedSize.read())
  const panelPosition = shallowRef(storedPosition.read())

  const resizeTo = (size: Size) => (panelSize.value = clampPanelSize(size, windowSize()))
  const moveTo = (position: Position, size: Size) =>
    (panelPosition.value = clampPanelPosition(position, size, windowSize()))

  function persist(): void {
    storedSize.write(panelSize.value)
    storedPosition.write(panelPosition.value)
  }

  /** As it is laid out: the animation of its opening does not count. */
  function measure(): Position & Size {
    const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = panel.value!
    return { left, top, width, height }
  }

  function fitFloatingPanelToViewport(): void {
    if (!panel.value) return
    const size = panelSize.value ? resizeTo(panelSize.value) : measure()
    if (panelPosition.value) moveTo(panelPosition.value, size)
    persist()
  }

  /** The right and the bottom edge stay where they are. */
  function onResizeStart(press: PointerEvent, axes: ResizeAxes): void {
    const start = measure()
    followPointer(press, {
      move(dx, dy) {
        const size = resizeTo({
          width: start.width - (axes.includes('x') ? dx : 0),
          height: start.height - (axes.includes('y') ? dy : 0),
        })
        const left = start.left + start.width - size.width
        if (panelPosition.value) moveTo({ left, top: start.top + start.height - size.height }, size)
      },
      end: persist,
    })
  }

  function onResizeReset(): void {
    panelSize.value = null
    if (panelPosition.value) moveTo(panelPosition.value, clampPanelSize(PANEL_DEFAULT_SIZE, windowSize()))
    persist()
  }

  function onDragStart(press: PointerEvent): void {
    const start = measure()
    let hasStarted = false
    followPointer(press, {
      move(dx, dy) {
        hasStarted ||= Math.hypot(dx, dy) >= PANEL_DRAG_THRESHOLD
        if (hasStarted) moveTo({ left: start.left + dx, top: start.top + dy }, start)
      },
      end: persist,
    })
  }

  const style = computed(() => {
    const [size, position] = [panelSize.value, panelPosition.value]
    return {
      ...(size && { width: `${size.width}px`, height: `${size.height}px` }),
      ...(position && { inset: `${position.top}px auto auto ${position.left}px` }),
    }
  })

  return { style, fitFloatingPanelToViewport, onResizeStart, onResizeReset, onDragStart }
}
