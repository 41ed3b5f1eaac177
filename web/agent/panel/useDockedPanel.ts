/**
 * The panel as a column of the home page. Docking is the user's choice, and stays; whether the panel really stands
 * there depends on the room. The host makes that room by widening the window, and takes it back afterwards.
 */
import { computed, onUnmounted, type Ref, watch, watchEffect } from 'vue'
import { followPointer } from '@web/kit'
import { host, useBusEvents } from '@web/services'
import {
  AGENT_DOCK_RAIL_EXTRA,
  AGENT_PANEL_MAX_WIDTH,
  agentDocked,
  agentDockWidth,
  dockFitsLayout,
  fitWindowWidth,
  LAYOUT_GAP,
  layoutMeasured,
  layoutWidth,
  memoColumnMinWidth,
  refreshScreenWidth,
  requiredWindowWidth,
  screenFitsDock,
  sidebarRailWidth,
} from '@web/shell/home/layoutMetrics'
import { asNumber, storedValue, useRootStore } from '@web/store'
import { clampDockWidth } from './geometry'
import { useStoredSwitch } from './useStoredSwitch'

const DOCK_DEFAULT_WIDTH = 400
/**
 * Zero stands for no stored width.
 */
const storedWidth = storedValue('agent_chat_panel_dock_width', asNumber(0))

const railWidth = () => agentDockWidth.value + AGENT_DOCK_RAIL_EXTRA

/** What the docked panel takes of the window. */
function dockColumnWidth(): number {
  // A panel that does not fit takes no column, so there is nothing to give back.
  if (!dockFitsLayout.value) return 0
  const room = layoutWidth.value - sidebarRailWidth.value - memoColumnMinWidth() - LAYOUT_GAP
  // Before the layout is measured, the wanted width stands in for the room. With a rail of 440 and
  // room for 400 the column is 400 and the gap; negative room counts as zero.
  return (
    Math.max(0, Math.round(layoutMeasured.value ? Math.min(railWidth(), room) : railWidth())) + LAYOUT_GAP
  )
}

/** Docking by the user widens the window by the panel. One that was docked before only makes the window fit. */
function keepWindowWideEnough(isNarrow: () => boolean): void {
  // What the window still has to do for the last docking. It outlives a run of the watcher,
  // because the layout may not be measured yet.
  let owed: 'nothing' | 'fit' | 'growth' = 'nothing'
  watch(
    [agentDocked, isNarrow, requiredWindowWidth, layoutMeasured],
    ([isDocked], [wasDocked, wasNarrow]) => {
      if (!isDocked) {
        owed = 'nothing'
        // A window that is dragged narrower changes the measures all the time.
        if (wasDocked === false) return
        // In the first run wasDocked is undefined: the message then lifts the least width but
        // shrinks nothing.
        return host.send('main-window:dock-constraints', {
          minWidth: 0,
          shrinkBy: wasDocked ? dockColumnWidth() : 0,
        })
      }
      // Growth needs a known change from undocked to docked in a window that was not narrow. The
      // first run, or a return from the narrow layout, only asks for a fit.
      if (!wasDocked) owed = wasDocked === false && !wasNarrow ? 'growth' : 'fit'
      // The debt is kept; layoutMeasured is watched, so the watcher runs again once it turns true.
      if (!layoutMeasured.value) return
      host.send('main-window:dock-constraints', {
        minWidth: requiredWindowWidth.value,
        fitWidth: owed === 'nothing' ? 0 : fitWindowWidth.value,
        growBy: owed === 'growth' ? railWidth() + LAYOUT_GAP : 0,
      })
      // Paid once. Otherwise each later change of the measures would widen the window again.
      owed = 'nothing'
    },
    { immediate: true },
  )
}

export function useDockedPanel(panel: Readonly<Ref<HTMLElement | null>>, open: Readonly<Ref<boolean>>) {
  const root = useRootStore()
  const docked = useStoredSwitch('agent_chat_panel_docked')
  const dockedLayoutActive = computed(() => docked.value && dockFitsLayout.value && !root.is_mobile)
  // Only docking can be barred; a docked panel can be undocked on any screen.
  const dockDisabled = computed(() => host.kind === 'desktop' && !docked.value && !screenFitsDock.value)

  agentDockWidth.value = storedWidth.read() > 0 ? clampDockWidth(storedWidth.read()) : DOCK_DEFAULT_WIDTH
  // Runs at once and synchronously, so agentDocked is already set when the watcher below first
  // looks. A panel docked from before is thus not taken for one the user has just docked.
  watchEffect(() => (agentDocked.value = open.value && docked.value && !root.is_mobile), { flush: 'sync' })
  // The flag is shared with the home layout and would outlive the panel.
  onUnmounted(() => (agentDocked.value = false))
  keepWindowWideEnough(() => root.is_mobile)

  function toggleDocked(): void {
    // Renewed first, because dockDisabled rests on whether the screen has room.
    refreshScreenWidth()
    if (!dockDisabled.value) docked.value = !docked.value
  }

  let drag = { startWidth: 0, most: AGENT_PANEL_MAX_WIDTH }
  // Slack is how far the panel may still grow in this drag. Without it only the general bounds
  // hold, and a negative one counts as zero.
  function beginResize(slack = Infinity): void {
    const startWidth = panel.value?.offsetWidth ?? agentDockWidth.value
    drag = { startWidth, most: startWidth + Math.max(0, Math.round(slack)) }
  }
  // dx counts from the start of the drag, and moving left widens. From 400 with a slack of 50, a
  // dx of -80 asks for 480 and gets 450.
  const resizeBy = (dx: number) =>
    void (agentDockWidth.value = Math.min(clampDockWidth(drag.startWidth - dx), drag.most))
  const persistDockWidth = () => storedWidth.write(agentDockWidth.value)

  function onResizeStart(press: PointerEvent): void {
    beginResize()
    followPointer(press, { move: resizeBy, end: persistDockWidth })
  }

  // The stored width is removed, not overwritten, so the next start finds zero and takes the
  // default.
  function onResizeReset(): void {
    agentDockWidth.value = DOCK_DEFAULT_WIDTH
    storedWidth.remove()
  }

  useBusEvents({
    'agent-chat-panel:dock-resize'(step) {
      // Steps of a drag made elsewhere count only while the panel really stands as a column. Any
      // phase besides start, move and end resets the width.
      if (!dockedLayoutActive.value) return
      if (step.phase === 'start') beginResize(step.slack)
      else if (step.phase === 'move') resizeBy(step.dx)
      else if (step.phase === 'end') persistDockWidth()
      else onResizeReset()
    },
  })

  const style = computed(() => ({ width: `${agentDockWidth.value}px` }))

  return { style, docked, dockedLayoutActive, dockDisabled, toggleDocked, onResizeStart, onResizeReset }
}
