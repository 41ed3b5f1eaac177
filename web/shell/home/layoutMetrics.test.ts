// @vitest-environment jsdom
import { expect, test } from 'vitest'
import {
  agentDockWidth,
  dockFitsLayout,
  fitWindowWidth,
  layoutWidth,
  sidebarRailWidth,
} from './layoutMetrics'

test('the agent docks where the memos keep their least width beside it', () => {
  const fits = (width: number) => {
    layoutWidth.value = width
    return dockFitsLayout.value
  }
  // Nothing is known before the first measuring.
  expect([fits(0), fits(719), fits(720)]).toEqual([true, false, true])
  // Until here the rail is 0 wide, so the least width is 360 + 8 + 340 + 12 = 720.
  sidebarRailWidth.value = 288
  agentDockWidth.value = 400
  // The rail adds 288 to 720. The window is fitted to the panel's own 400 instead of 340: 1068.
  expect([fits(1007), fits(1008), fitWindowWidth.value]).toEqual([false, true, 1068])
})
