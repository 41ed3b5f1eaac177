/** How large the floating panel may be and where it may stand, in whole pixels of the window. */
import { AGENT_PANEL_MAX_WIDTH, AGENT_PANEL_MIN_WIDTH } from '@web/shell/home/layoutMetrics'

export interface Size {
  width: number
  height: number
}
export interface Position {
  left: number
  top: number
}

export const PANEL_DEFAULT_SIZE: Size = { width: 400, height: 640 }
const PANEL_MIN_HEIGHT = 420
const PANEL_MAX_HEIGHT = 820
/** Stays free beside the largest panel. */
const PANEL_VIEWPORT_GUTTER = 48
/** The least distance from each edge of the window. */
const PANEL_DRAG_GUTTER = 8

/** Where the bounds cross, the upper one holds. */
const clamp = (value: number, least: number, most: number) =>
  Math.round(Math.min(Math.max(value, least), most))

export function clampPanelSize({ width, height }: Size, window: Size): Size {
  const upper = (most: number, room: number) =>
    Math.max(2 * PANEL_DRAG_GUTTER, Math.min(most, room - PANEL_VIEWPORT_GUTTER))
  return {
    width: clamp(width, AGENT_PANEL_MIN_WIDTH, upper(AGENT_PANEL_MAX_WIDTH, window.width)),
    height: clamp(height, PANEL_MIN_HEIGHT, upper(PANEL_MAX_HEIGHT, window.height)),
  }
}

export function clampPanelPosition({ left, top }: Position, panel: Size, window: Size): Position {
  const within = (value: number, room: number) =>
    clamp(value, PANEL_DRAG_GUTTER, Math.max(PANEL_DRAG_GUTTER, room - PANEL_DRAG_GUTTER))
  return { left: within(left, window.width - panel.width), top: within(top, window.height - panel.height) }
}

export const clampDockWidth = (width: number): number =>
  clamp(width, AGENT_PANEL_MIN_WIDTH, AGENT_PANEL_MAX_WIDTH)
