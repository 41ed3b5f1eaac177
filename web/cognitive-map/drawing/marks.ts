/** The upper layer of both views: peaks and their labels, halos, twinkles and fireflies. It also knows what is where. */
import { pointInPoly, type CognitiveMapContour, type Spot } from '../mapModel'
import { freshContext, type MapScene } from './ground'
import { drawOrigin, drawPeakIcon, MAP_FONT, traceCircle, traceLoop, withAlpha } from './shapes'

const TWINKLE_MS = 500
const MOST_TWINKLES = 400
const LABEL_TRIES = 36

interface Box extends Spot {
  width: number
  height: number
}
/**
 * Boxes are given by their centres, and touching edges don't count: widths of 40 and 60 overlap at
 * a distance of 49, not at 50. A box without size serves as a point.
 */
const overlap = (a: Box, b: Box) =>
  Math.abs(a.x - b.x) * 2 < a.width + b.width && Math.abs(a.y - b.y) * 2 < a.height + b.height

export function createMarks(scene: MapScene) {
  const canvas = document.createElement('canvas')
  const { model, camera, field } = scene
  // In the order of model.pts, so one index serves for the point, its height and its alpha.
  const heights = Float32Array.from(model.pts, field.heightAt)
  // Sorted in a copy, densest first. Both the choice of places for labels and the search for a
  // peak inside a ring rely on this order.
  const peaks = model.peaks.toSorted((a, b) => b.density - a.density)
  type Peak = (typeof peaks)[number]
  // Shared with the map view, which writes the active index and reads the hovered one. -1 stands
  // for none.
  const marked = { hovered: -1, active: -1 }
  let activePeak: Peak | undefined
  let ring: CognitiveMapContour | undefined
  // Rebuilt by each drawPeaks and read by hover, so the pointer meets the labels as they were last
  // drawn.
  let labels: { peak: Peak; top: Spot; box: Box }[] = []
  let twinkles: { index: number; start: number }[] = []
  let fireflies: { peak: Peak; angle: number; start: number; life: number }[] = []

  const topOf = (peak: Peak) => camera.project(peak, field.heightAt(peak))
  // Null for a dot with alpha 0, and also for index -1, whose alpha is undefined. Callers may
  // therefore pass an unset mark.
  const projectPoint = (index: number, lens = camera.lens) =>
    scene.alphas[index] ? camera.project(model.pts[index]!, heights[index], lens) : null

  /** The shown dot nearest to a pixel, or -1. */
  function pointAt(pixel: Spot, reach: number): number {
    const { lens } = camera
    // Distances are compared as squares, which saves the roots. With a reach of 18 the limit is
    // 324: a dot 10 across and 15 down (325) is missed. Of two equally near dots, the first wins.
    let [nearest, least] = [-1, reach ** 2]
    for (let index = 0; index < heights.length; index++) {
      const spot = projectPoint(index, lens)
      const far = spot ? (spot.x - pixel.x) ** 2 + (spot.y - pixel.y) ** 2 : Infinity
      if (far < least) [nearest, least] = [index, far]
    }
    return nearest
  }

  /** Marks what lies under the pointer, and answers whether that has changed. */
  function hover(pixel: Spot | null): boolean {
    const before = [marked.hovered, activePeak, ring]
    marked.hovered = pixel ? pointAt(pixel, 18) : -1
    activePeak = ring = undefined
    if (pixel) {
      // Where several contours enclose the spot, the last one in the model is taken.
      const ringAround = (spot: Spot) => model.contours.findLast(({ points }) => pointInPoly(spot, points))
      activePeak = labels.find(
        ({ top, box }) =>
          overlap(box, { ...pixel, width: 0, height: 0 }) ||
          Math.hypot(top.x - pixel.x, top.y - pixel.y) <= 12,
      )?.peak
      // The ring of a labelled peak is sought in land coordinates, but without a label the pixel
      // is compared with the loops as projected, since raised lines are seen away from their place
      // on the land.
      ring = activePeak
        ? ringAround(activePeak)
        : model.contours.findLast((contour) => pointInPoly(pixel, loopOf(contour)))
      // Inside a ring without a label under the pointer, the densest peak it encloses lights up.
      activePeak ??= ring && peaks.find((peak) => pointInPoly(peak, ring!.points))
    }
    // Three fireflies start when another peak becomes active, not at every move over the same one.
    // They fly at most 67.5 degrees from straight up, and live for 1.1 to 1.6 seconds.
    if (activePeak && activePeak !== before[1])
      for (let count = 0; count < 3; count++)
        fireflies.push({
          peak: activePeak,
          angle: (Math.random() - 0.5) * 0.75 * Math.PI,
          start: performance.now(),
          life: 1100 + 500 * Math.random(),
        })
    return [marked.hovered, activePeak, ring].some((now, at) => now !== before[at])
  }

  function loopOf({ render_points, band }: CognitiveMapContour): Spot[] {
    const { lens } = camera
    return render_points
      .map((spot) => camera.project(spot, field.ringHeight(band), lens))
      .filter((spot) => spot !== null)
  }

  function glow(
    context: CanvasRenderingContext2D,
    spot: Spot,
    radius: number,
    colour: string,
    alpha: number,
  ) {
    const gradient = context.createRadialGradient(spot.x, spot.y, 0, spot.x, spot.y, radius)
    gradient.addColorStop(0, withAlpha(colour, alpha))
    gradient.addColorStop(1, withAlpha(colour, 0))
    context.fillStyle = gradient
    traceCircle(context, spot, radius)
    context.fill()
  }

  function stroke(context: CanvasRenderingContext2D, colour: string, width: number) {
    context.strokeStyle = colour
    context.lineWidth = width
    context.stroke()
  }

  /** The highest peak chooses first. A label that finds no room waits for a closer zoom. */
  function drawPeaks(context: CanvasRenderingContext2D) {
    const { palette } = scene
    Object.assign(context, { textAlign: 'center', textBaseline: 'middle' })
    labels = []
    for (const peak of peaks) {
      const top = topOf(peak)
      // A peak that can't be projected gets neither icon nor label in this frame.
      if (!top) continue
      const colour = peak === activePeak ? palette.haloActiveColor : palette.labelColor
      glow(
        context,
        top,
        16 + 18 * peak.share,
        palette.glowColor,
        palette.glowOpacity * (peak === activePeak ? 0.6 : 0.2),
      )
      drawPeakIcon(context, { x: top.x, y: top.y - 3 }, 7 + 6 * peak.share, colour)
      const size = Math.round(12 + (camera.width < 600 ? 1 : 3) * peak.share)
      // The font has to be set before the name is measured, or the width would belong to another
      // size.
      context.font = `500 ${size}px ${MAP_FONT}`
      const [width, height] = [context.measureText(peak.name).width + 10, size + 8]
      // Tries places on a widening spiral: the first right above the peak, the fifth (turn 4) at a
      // radius of 13 pixels, the last at about 33. The absolute sine moves candidates up only, so
      // none falls below the first.
      const box = Array.from({ length: LABEL_TRIES }, (_, turn) => {
        const radius = turn && 3 + 5 * Math.sqrt(turn)
        return {
          x: top.x + Math.cos(turn * 1.25) * radius,
          y: top.y - 22 - 12 * camera.lift - Math.abs(Math.sin(turn * 1.25)) * radius,
          width,
          height,
        }
      }).find((candidate) => !labels.some((label) => overlap(label.box, candidate)))
      // The peak keeps its glow and icon, but without a box it can't be hovered as a label.
      if (!box) continue
      labels.push({ peak, top, box })
      traceLoop(context, [
        { x: top.x, y: top.y - 10 },
        { x: box.x, y: box.y + height / 2 },
      ])
      stroke(context, withAlpha(palette.leaderColor, palette.leaderAlpha), 1)
      Object.assign(context, { strokeStyle: palette.labelShadow, lineWidth: 3, fillStyle: colour })
      // The outline comes first, so that the fill covers its inner half and the letters keep their
      // weight.
      context.strokeText(peak.name, box.x, box.y)
      context.fillText(peak.name, box.x, box.y)
    }
  }

  /** Answers whether something still moves. */
  function draw(): boolean {
    const context = freshContext(canvas, camera)
    const { palette } = scene
    const now = performance.now()
    if (ring) {
      traceLoop(context, loopOf(ring))
      // A stroke leaves the path in place, so the wide faint line and the thin one follow the same
      // loop.
      stroke(context, withAlpha(palette.contourColor, palette.contourHighlightHaloAlpha / 2), 4)
      stroke(context, withAlpha(palette.contourColor, palette.contourHighlightAlpha), 1)
    }
    twinkles = twinkles.filter(({ start }) => now - start < TWINKLE_MS)
    for (const { index, start } of twinkles) {
      // What is left of the twinkle falls from 1 to 0: after 250 of the 500 ms it is 0.5, which
      // gives a radius of 5 and an alpha of 0.4.
      const [spot, left] = [projectPoint(index), 1 - (now - start) / TWINKLE_MS]
      if (spot) glow(context, spot, 3 + 4 * left, palette.twinkleColor, 0.8 * left)
    }
    drawPeaks(context)
    fireflies = fireflies.filter(({ start, life }) => now - start < life)
    for (const { peak, angle, start, life } of fireflies) {
      // The flight slows down towards 40 pixels without reaching them: about 25 after one second.
      const [top, way] = [topOf(peak), 40 * (1 - Math.exp((start - now) / 1000))]
      const spot = top && { x: top.x + Math.sin(angle) * way, y: top.y - Math.cos(angle) * way }
      if (spot) glow(context, spot, 4, palette.fireflyColor, (1 - (now - start) / life) ** 0.7)
    }
    for (const [index, radius, colour, alpha] of [
      [marked.hovered, 6.5, palette.haloHoverColor, palette.haloHoverOpacity],
      [marked.active, 8, palette.haloActiveColor, palette.haloActiveOpacity],
    ] as const) {
      const spot = projectPoint(index)
      if (!spot) continue
      glow(context, spot, radius * 2, colour, alpha / 2)
      traceCircle(context, spot, radius)
      stroke(context, withAlpha(colour, alpha), radius / 6)
    }
    if (scene.showsOrigin) drawOrigin(context, camera.project({ x: 0, y: 0 })!, '#ff00c8', 'vis (0,0)', 20)
    return twinkles.length + fireflies.length > 0
  }

  function twinkle(indices: number[]) {
    const start = performance.now()
    // Keeps the newest 400: if 300 are running and 150 arrive, the 50 oldest are dropped.
    twinkles = [...twinkles, ...indices.slice(0, MOST_TWINKLES).map((index) => ({ index, start }))].slice(
      -MOST_TWINKLES,
    )
  }

  return { canvas, marked, draw, hover, pointAt, projectPoint, twinkle }
}
