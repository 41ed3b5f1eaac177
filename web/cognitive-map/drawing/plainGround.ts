/** The flat map on a plain canvas, for where there is no WebGL. */
import { boundsOf, clamp, relativeHeight } from '../mapModel'
import { dotSizeFor, freshContext, type Ground, type MapScene } from './ground'
import { traceCircle, traceCross, traceLoop, verticalGradient } from './shapes'

export function createPlainGround(scene: MapScene): Ground {
  const canvas = document.createElement('canvas')
  const { model, camera } = scene

  function draw() {
    const context = freshContext(canvas, camera)
    const { lens, width, height } = camera
    const origin = camera.project({ x: 0, y: 0 })!
    const tile = clamp(camera.zoom * 30, 12, 120)
    context.beginPath()
    for (let x = origin.x % tile; x < width; x += tile)
      for (let y = origin.y % tile; y < height; y += tile) traceCross(context, x, y, tile / 10)
    context.strokeStyle = 'rgba(255,255,255,0.12)'
    context.lineWidth = tile / 60
    context.stroke()

    for (const { render_points, band } of model.contours) {
      const loop = render_points.map((spot) => camera.project(spot, 0, lens)!)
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

    const radius = (dotSizeFor(model.pts.length) * Math.sqrt(camera.zoom)) / 2
    context.fillStyle = scene.palette.pointColor
    model.pts.forEach((point, index) => {
      const spot = camera.project(point, 0, lens)!
      if (!scene.alphas[index] || spot.x < 0 || spot.y < 0 || spot.x > width || spot.y > height) return
      context.globalAlpha = scene.alphas[index] * 0.7
      traceCircle(context, spot, radius)
      context.fill()
    })
  }
  return { canvas, draw }
}
