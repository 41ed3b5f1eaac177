/** Where a menu stands: beside its trigger, on the side that has room, and inside the window. */
import { clamp } from '@common/numbers'

export interface Box {
  left: number
  top: number
  width: number
  height: number
}

export interface Size {
  width: number
  height: number
}

type Side = 'bottom' | 'top' | 'left' | 'right'
export type MenuPlacement = Side | `${Side}-${'start' | 'end'}`

export interface Viewport {
  width: number
  /** The band that is really seen: an on-screen keyboard or a zoom may hide the rest. */
  top: number
  bottom: number
}

const GAP = 8
const MARGIN = 8
/** A side is left for the opposite one only when the menu with this much air fits there alone. */
const AIR = 24

const OPPOSITE: Record<Side, Side> = { bottom: 'top', top: 'bottom', left: 'right', right: 'left' }

function sideWithRoom(side: Side, trigger: Box, menu: Size, viewport: Viewport): Side {
  const room: Record<Side, number> = {
    bottom: viewport.bottom - trigger.top - trigger.height,
    top: trigger.top - viewport.top,
    right: viewport.width - trigger.left - trigger.width,
    left: trigger.left,
  }
  const needed = (side === 'bottom' || side === 'top' ? menu.height : menu.width) + AIR
  const other = OPPOSITE[side]
  return room[side] < needed && room[other] > needed ? other : side
}

/**
 * Fits one direction: when the wanted place passes an edge, the first other place that is free, else the
 * edge itself.
 */
function fit(wanted: number, length: number, edges: [number, number], atEnd: number, atStart: number) {
  const [start, end] = [edges[0] + MARGIN, edges[1] - MARGIN]
  let place = wanted
  if (place + length > end) place = atEnd >= start ? atEnd : end - length
  if (place < start) place = atStart >= start && atStart + length <= end ? atStart : start
  return length > end - start ? start : place
}

export function placeMenu(
  placement: MenuPlacement,
  trigger: Box,
  menu: Size,
  viewport: Viewport,
  offset = { x: 0, y: 0 },
) {
  const [wantedSide, alignment = 'center'] = placement.split('-') as [Side, ('start' | 'end')?]
  const side = sideWithRoom(wantedSide, trigger, menu, viewport)
  const right = trigger.left + trigger.width
  const bottom = trigger.top + trigger.height
  const along = (start: number, room: number, length: number) =>
    start + { start: 0, center: (room - length) / 2, end: room - length }[alignment]

  const isBeside = side === 'left' || side === 'right'
  const wanted = isBeside
    ? {
        left: side === 'right' ? right + GAP : trigger.left - menu.width - GAP,
        top: along(trigger.top, trigger.height, menu.height),
      }
    : {
        left: along(trigger.left, trigger.width, menu.width),
        top: side === 'bottom' ? bottom + GAP : trigger.top - menu.height - GAP,
      }

  const left = fit(wanted.left + offset.x, menu.width, [0, viewport.width], right - menu.width, trigger.left)
  const top = fit(
    wanted.top + offset.y,
    menu.height,
    [viewport.top, viewport.bottom],
    trigger.top - menu.height - GAP,
    bottom + GAP,
  )
  const share = (point: number, length: number) => clamp((point / length) * 100, 0, 100)
  return {
    left,
    top,
    isAbove: top < trigger.top,
    /** The menu grows out of the middle of its trigger. */
    origin: `${share(trigger.left + trigger.width / 2 - left, menu.width)}% ${share(trigger.top + trigger.height / 2 - top, menu.height)}%`,
  }
}

/** A submenu, relative to its row: at the right, else at the left, else where more of it is seen. */
export function placeSubmenu(row: Box, menu: Size, window: Size) {
  const needed = menu.width + 20
  const toRight = window.width - row.left - row.width
  const toLeft = row.left
  const isRight = toRight >= needed || (toLeft < needed && toRight >= toLeft)
  let left = isRight ? row.width + GAP : -(menu.width + GAP)
  if (isRight && toRight < menu.width) left = Math.max(GAP, toRight - menu.width)
  if (!isRight && toLeft < needed) left = -(Math.min(menu.width, toLeft - 10) + GAP)
  const isLow = window.height - row.top < menu.height + 20 && row.top > window.height - row.top
  const top = isLow ? Math.max(-(menu.height - row.height), -(row.top - 20)) : 0
  return { left, top: top - 4 }
}
