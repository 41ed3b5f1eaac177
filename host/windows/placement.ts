import type { Desktop, Display, Rectangle, Size } from '../platform/desktop'
import { isNumber, isRecord } from '@common/checks'

type Displays = Pick<Desktop, 'displays'>

export const isRectangle = (value: unknown): value is Rectangle =>
  isRecord(value) && [value.x, value.y, value.width, value.height].every(isNumber)

export const contains = (outer: Rectangle, inner: Rectangle): boolean =>
  inner.x >= outer.x &&
  inner.y >= outer.y &&
  inner.x + inner.width <= outer.x + outer.width &&
  inner.y + inner.height <= outer.y + outer.height

function overlap(a: Rectangle, b: Rectangle): Size {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  return { width: Math.max(width, 0), height: Math.max(height, 0) }
}

export function primaryOf(displays: readonly Display[]): Display {
  const primary = displays.find(({ isPrimary }) => isPrimary) ?? displays[0]
  if (!primary) throw new Error('The desktop has no display')
  return primary
}

export function centreOnPrimary(desktop: Displays, { width, height }: Size): Rectangle {
  const { workArea } = primaryOf(desktop.displays())
  return {
    x: workArea.x + Math.floor((workArea.width - width) / 2),
    // The top edge is the one to take hold of.
    y: workArea.y + Math.max(Math.floor((workArea.height - height) / 2), 0),
    width,
    height,
  }
}

/** A rectangle that isn't wholly on one display is centred on the primary one, in its own size. */
export const ensureVisibleBounds = (desktop: Displays, rectangle: Rectangle): Rectangle =>
  desktop.displays().some(({ bounds }) => contains(bounds, rectangle))
    ? rectangle
    : centreOnPrimary(desktop, rectangle)

/** What panels leave free on the display that shows most of the rectangle. */
export function workAreaOf(desktop: Displays, rectangle: Rectangle): Rectangle {
  const displays = desktop.displays()
  const sharedArea = (display: Display): number => {
    const { width, height } = overlap(display.bounds, rectangle)
    return width * height
  }
  const best = displays.toSorted((a, b) => sharedArea(b) - sharedArea(a))[0]
  return (best && sharedArea(best) > 0 ? best : primaryOf(displays)).workArea
}

/** Moves and shrinks a rectangle into its work area. */
export function clampToWorkArea(desktop: Displays, rectangle: Rectangle): Rectangle {
  const workArea = workAreaOf(desktop, rectangle)
  const width = Math.min(rectangle.width, workArea.width)
  const height = Math.min(rectangle.height, workArea.height)
  const fit = (value: number, start: number, room: number): number =>
    Math.round(Math.min(Math.max(value, start), start + room))
  return {
    x: fit(rectangle.x, workArea.x, workArea.width - width),
    y: fit(rectangle.y, workArea.y, workArea.height - height),
    width,
    height,
  }
}

/** How much of a window's top edge must show so that the user can take hold of it. */
const GRIP: Size = { width: 100, height: 20 }

/** Whether a window there could still be moved by the user: its display may be gone since. */
export function isWithinReach(desktop: Displays, rectangle: Rectangle): boolean {
  const topEdge = { ...rectangle, height: GRIP.height }
  return desktop.displays().some(({ workArea }) => {
    const { width, height } = overlap(workArea, topEdge)
    return width >= Math.min(GRIP.width, rectangle.width) && height >= GRIP.height / 2
  })
}
