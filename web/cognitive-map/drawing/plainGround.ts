/** The flat map on a plain canvas, for where there is no WebGL. */
import { clamp } from '@common/numbers'
import { boundsOf, getCurrentMonth, relativeHeight } from '../mapModel'
import { freshContext, type Ground, type MapScene } from './ground'
import { drawOrigin, traceCircle, traceCross, traceLoop, verticalGradient } from './shapes'

/** Radius in world units, and the opacity of a dot from before this month. */
const RESTING_DOTS = { radius: 2, opacity: 0.3 }
/**
 * Used from the first change of the alphas onwards; the dots don't go back to their resting look.
 */
const TIMELINE_DOTS = { radius: 3, opacity: 0.15 }
const THIS_MONTH_OPACITY = 0.6

export function createPlainGround(scene: MapScene): Ground {
  const canvas = document.createElement('canvas')
  const { model, camera } = scene
  let dots = RESTING_DOTS

  function draw() {
    const context = freshContext(canvas, camera)
    const { lens, width, height } = camera
    const origin = camera.project({ x: 0, y: 0 })!
    // The distance between crosses follows the zoom within limits: 30 pixels at a zoom of 1, 12 at
    // 0.2, and 120 from 4 upwards.
    const tile = clamp(camera.zoom * 30, 12, 120)
    context.beginPath()
    // Starting at the remainder ties the crosses to the land: with the origin at 95 and tiles of
    // 30, the first stands at 5. They share one path and one stroke.
    for (let x = origin.x % tile; x < width; x += tile)
      for (let y = origin.y % tile; y < height; y += tile) traceCross(context, x, y, tile / 10)
    context.strokeStyle = 'rgba(255,255,255,0.12)'
    context.lineWidth = tile / 60
    context.stroke()

    for (const { render_points, band } of model.contours) {
      const loop = render_points.map((spot) => camera.project(spot, 0, lens)!)
      // The bounds are those of the projected loop, in pixels, so the fade runs from its own top
      // to its own bottom.
      const [level, box] = [relativeHeight(model, band), boundsOf(loop)]
      context.strokeStyle = verticalGradient(
        context,
        box.top,
        box.height,
        `rgba(255,255,255,${0.2 + 0.35 * level})`,
        `rgba(255,255,255,${0.02 + 0.05 * level})`,
      )
      context.lineWidth = 0.5 + 0.6 * level
      traceLoop(context, loop)
      context.stroke()
    }

    // With a scale of 4 and a SPREAD of 2, a radius of 2 becomes 4 pixels.
    const radius = (dots.radius * lens.scale) / model.SPREAD
    const currentMonth = getCurrentMonth()
    context.fillStyle = '#888'
    model.pts.forEach((point, index) => {
      const spot = camera.project(point, 0, lens)!
      // An alpha only decides whether the dot is shown; its opacity comes from its date.
      if (!scene.alphas[index] || spot.x < 0 || spot.y < 0 || spot.x > width || spot.y > height) return
      context.globalAlpha = point.date.startsWith(currentMonth) ? THIS_MONTH_OPACITY : dots.opacity
      traceCircle(context, spot, radius)
      context.fill()
    })
    if (scene.showsOrigin) drawOrigin(context, origin, '#00c8ff', 'static (0,0)', -10)
  }
  // Nothing needs uploading, because draw reads the alphas from the scene each time.
  return { canvas, draw, adoptAlphas: () => void (dots = TIMELINE_DOTS) }
}
