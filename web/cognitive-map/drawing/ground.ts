import type { MapPalette } from '../cognitiveMapSchemes'
import type { CognitiveMapModel } from '../mapModel'
import type { Camera } from './camera'
import type { HeightField } from './heightField'

/** What all layers of the picture read. The view changes it, and asks them to draw. */
export interface MapScene {
  model: CognitiveMapModel
  field: HeightField
  camera: Camera
  palette: MapPalette
  /** One for each point; 0 hides it. */
  alphas: Float32Array
  /** For debugging: each layer marks where it takes the origin to be. */
  showsOrigin?: boolean
}

/** The lower layer: grid, land, contour lines and dots. */
export interface Ground {
  canvas: HTMLCanvasElement
  draw(): void
  adoptAlphas?(): void
  dispose?(): void
}

/** Clears a canvas for drawing in CSS pixels. */
export function freshContext(canvas: HTMLCanvasElement, { width, height }: Camera): CanvasRenderingContext2D {
  const [columns, rows] = [Math.round(width * devicePixelRatio), Math.round(height * devicePixelRatio)]
  if (canvas.width !== columns || canvas.height !== rows)
    Object.assign(canvas, { width: columns, height: rows })
  const context = canvas.getContext('2d')!
  context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0)
  context.clearRect(0, 0, width, height)
  context.globalAlpha = 1
  context.lineJoin = 'round'
  return context
}
