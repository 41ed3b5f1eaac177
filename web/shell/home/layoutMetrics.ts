/**
 * The widths that decide whether the agent's panel can stand beside the memo column, and how wide the window
 * must be for that. The layout of the home page measures, the panel reads.
 */
import { computed, ref } from 'vue'

export const AGENT_PANEL_MIN_WIDTH = 340
export const AGENT_PANEL_MAX_WIDTH = 560
/** What the docked panel takes beside its own width. */
export const AGENT_DOCK_RAIL_EXTRA = 12
export const LAYOUT_GAP = 8
const MEMO_COLUMN_MIN_WIDTH = 360

/** 0 while there is no sidebar beside the column. */
export const sidebarRailWidth = ref(0)
/** What the columns share; 0 while not measured. */
export const layoutWidth = ref(0)
/** What the window has beside them. */
export const windowChromeWidth = ref(0)
export const agentDockWidth = ref(400)
export const agentDocked = ref(false)

const availableScreenWidth = () => globalThis.screen?.availWidth || Infinity
const screenWidth = ref(availableScreenWidth())
export const refreshScreenWidth = (): void => void (screenWidth.value = availableScreenWidth())

export function memoColumnMinWidth(): number {
  const text = getComputedStyle(document.documentElement).getPropertyValue('--memo-column-min-width')
  const width = Number.parseFloat(text)
  return width > 0 ? width : MEMO_COLUMN_MIN_WIDTH
}

const widthWith = (panelWidth: number) =>
  sidebarRailWidth.value + memoColumnMinWidth() + LAYOUT_GAP + panelWidth + AGENT_DOCK_RAIL_EXTRA

export const layoutMeasured = computed(() => layoutWidth.value > 0)
export const dockFitsLayout = computed(
  () => !layoutMeasured.value || layoutWidth.value >= widthWith(AGENT_PANEL_MIN_WIDTH),
)
/** The least window in which the panel can dock. */
export const requiredWindowWidth = computed(() =>
  Math.ceil(widthWith(AGENT_PANEL_MIN_WIDTH) + windowChromeWidth.value),
)
/** The window that shows the panel as wide as it is. */
export const fitWindowWidth = computed(() =>
  Math.ceil(widthWith(agentDockWidth.value) + windowChromeWidth.value),
)
export const screenFitsDock = computed(() => screenWidth.value >= requiredWindowWidth.value)
