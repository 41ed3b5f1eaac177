/** How each of the two views zooms. A zoom of 1 is the view that the map starts with. */
import { clamp } from '@common/numbers'
import { boundsOf, type CognitiveMapModel } from '../mapModel'
import type { Camera } from './camera'

export interface ZoomRule {
  /** Pixels for a map unit at a zoom of 1. */
  baseScale(): number
  limited(zoom: number): number
  /** The zoom after a press of "+" (1) or "-" (-1). */
  stepped(direction: 1 | -1): number
  wheeled(deltaY: number, isFast: boolean): number
}

/** The terrain zooms by factors. */
export function terrainZoom(camera: Camera, land: { width: number; height: number }): ZoomRule {
  return {
    baseScale() {
      // The flat map is seen whole; the tilted land needs less height.
      const height = land.height * (1.1 - 0.22 * camera.lift)
      return Math.min(camera.width / (land.width * 1.08), Math.max(100, camera.height - 60) / height)
    },
    limited: (zoom) => clamp(zoom, 0.3, 12),
    stepped: (direction) => camera.zoom * 1.15 ** direction,
    wheeled: (deltaY, isFast) => camera.zoom * Math.exp(-deltaY * (isFast ? 0.005 : 0.002)),
  }
}

/** The plain view zooms by equal steps of its scale, which is in pixels for a world unit. */
export function plainZoom(camera: Camera, { pts, SPREAD }: CognitiveMapModel, isMobile: boolean): ZoomRule {
  const dots = boundsOf(pts)
  const limitedScale = (scale: number) => clamp(scale, 0.3, 4)
  /** A little closer than what shows all dots, and the more so the smaller the window is. */
  function firstScale() {
    const { width, height } = camera
    const fitted = limitedScale(Math.min(width / dots.width, height / dots.height) / SPREAD)
    if (isMobile) return limitedScale(fitted * 1.1)
    const roominess = clamp((Math.min(width, height) - 500) / 500, 0, 1)
    return clamp(fitted * (1.4 - 0.3 * roominess), 1, 4)
  }
  return {
    baseScale: () => firstScale() * SPREAD,
    limited: (zoom) => limitedScale(zoom * firstScale()) / firstScale(),
    stepped: (direction) => camera.zoom + (direction * 0.15) / firstScale(),
    wheeled: (deltaY, isFast) => camera.zoom - (deltaY * (isFast ? 0.005 : 0.003)) / firstScale(),
  }
}
