/** Paints the whole map as a framed poster. Lengths are poster pixels; the picture has twice as many. */
import wordmark from '@web/icons/logoText.svg?raw'
import type { CardPalette } from '../cognitiveMapSchemes'
import {
  drawPeakIcon,
  MAP_FONT,
  traceCircle,
  traceCross,
  traceLoop,
  verticalGradient,
  withAlpha,
} from '../drawing/shapes'
import { boundsOf, getCurrentMonth, relativeHeight, type CognitiveMapModel, type Spot } from '../mapModel'

const W = 1080
const MIDDLE = W / 2
const FRAME = 35
const INNER_FRAME = FRAME + 14
const MAP_TOP = FRAME + 5
/**
 * `width` and `height` are poster pixels; `line` is in the drawing's own units and is scaled with
 * it, to about 2.4 pixels.
 */
const WORDMARK = { width: 56, height: 16.8, scale: 0.7, line: 3.45 }

export interface PosterOptions {
  ratio: '3:4' | '9:16'
  showPeakLabels: boolean
  showStats: boolean
  showKovra: boolean
}

/**
 * The texts arrive ready to paint; nothing here translates or shortens them.
 */
export interface Poster extends PosterOptions {
  model: CognitiveMapModel
  card: CardPalette
  title: string
  statistics: string
  userName: string
}

type Context = CanvasRenderingContext2D
type PosterLayout = ReturnType<typeof computePosterLayout>

/**
 * Splits the height into the map and a band for the texts, and fits the map's units to the poster.
 * At 3:4 with statistics the map gets 1440 - 40 - 310 - 35 = 1055 pixels.
 */
function computePosterLayout({ model, ratio, showStats }: Poster) {
  const H = ratio === '9:16' ? 1920 : 1440
  const mapH = H - MAP_TOP - (showStats ? 310 : 260) - FRAME
  // The outer contour lines are fitted too, so that the frame cuts no hill in two.
  const { left, top, width, height } = boundsOf([
    ...model.pts,
    ...model.contours.flatMap(({ points }) => points),
  ])
  const padding = Math.max(width, height) * 0.06
  // The tighter side decides. A map of 100 by 50 units gets a padding of 6, so its width allows
  // 1050 / 112 = 9.375 pixels for a unit, less than its height would.
  const scale = Math.min((W - 30) / (width + 2 * padding), (mapH - 10) / (height + 2 * padding))
  const toCanvas = ({ x, y }: Spot): Spot => ({
    x: MIDDLE + (x - left - width / 2) * scale,
    y: MAP_TOP + mapH / 2 + (y - top - height / 2) * scale,
  })
  // `dataY` lies 60 pixels above the map's lower edge, so the texts' backdrop overlaps the map. A
  // grid step is 50 world units, turned into map units by `SPREAD`.
  return { H, mapH, dataY: MAP_TOP + mapH - 60, gridStep: (50 * scale) / model.SPREAD, toCanvas }
}

function paintPaper(context: Context, { H, mapH, gridStep }: PosterLayout, { card }: Poster) {
  context.fillStyle = card.bg
  context.fillRect(0, 0, W, H)
  if (card.vignetteColor) {
    // At a height of 1440 the outer radius is 1008 and the inner 302; the colour starts 70% of the
    // way between them, about 796 pixels from the centre.
    const [y, radius] = [MAP_TOP + 0.45 * mapH, 0.7 * H]
    const vignette = context.createRadialGradient(MIDDLE, y, 0.3 * radius, MIDDLE, y, radius)
    vignette.addColorStop(0.7, 'transparent')
    vignette.addColorStop(1, card.vignetteColor)
    context.fillStyle = vignette
    context.fillRect(0, 0, W, H)
  }
  // A finer grid would blur into a tint. Leaving here also keeps a step near zero out of the loops
  // below.
  if (gridStep <= 8) return
  context.fillStyle = card.gridLine
  // The crosses gather in one path and are stroked together at the end; `fillRect` leaves that
  // path alone.
  context.beginPath()
  for (let y = MAP_TOP; y < MAP_TOP + mapH; y += gridStep) context.fillRect(0, y - 0.5, W, 1)
  // The remainder puts one line exactly on the middle: with a step of 100 the lines stand at 40,
  // 140 and so on through 540.
  for (let x = MIDDLE % gridStep; x < W; x += gridStep) {
    context.fillRect(x - 0.5, MAP_TOP, 1, mapH)
    for (let y = MAP_TOP; y < MAP_TOP + mapH; y += gridStep) traceCross(context, x, y, 4)
  }
  context.strokeStyle = card.gridCross
  context.stroke()
}

/**
 * Later layers cover earlier ones: contours from the lowest band up, then dots, then peaks with
 * their labels.
 */
function paintMap(context: Context, { toCanvas }: PosterLayout, { model, card, showPeakLabels }: Poster) {
  context.lineJoin = card.contourRoundJoin ? 'round' : 'miter'
  for (const { points, band } of model.contours) {
    // Uses the corners as sent, not the smoothed ones. The loop is converted first, because the
    // gradient's top and height are poster pixels.
    const [loop, level, gradient] = [points.map(toCanvas), relativeHeight(model, band), card.contourGradient]
    const { top, height } = boundsOf(loop)
    context.strokeStyle = gradient
      ? verticalGradient(context, top, height, gradient.lite(level), gradient.dark(level))
      : card.contourStroke(level)
    context.lineWidth = card.contourWidth(level)
    traceLoop(context, loop)
    context.stroke()
  }
  // Of the outlines around the labels.
  context.lineJoin = 'round'
  // Read once, so that all dots are judged by the same month. A point without a date counts as an
  // older one.
  const month = getCurrentMonth()
  for (const point of model.pts) {
    const isCurrent = point.date.startsWith(month)
    context.fillStyle = isCurrent ? card.dotCurrent : card.dotOther
    traceCircle(context, toCanvas(point), isCurrent ? 2.5 : 1.8)
    context.fill()
  }
  for (const peak of model.peaks) {
    // The size grows from 8.6 for a share of 0 to 15.05 for the densest peak.
    const [spot, size] = [toCanvas(peak), 2.15 * (4 + 3 * peak.share)]
    // Saving and restoring keeps the icon's shadow off its label and off what is painted later.
    context.save()
    if (card.peakShadow)
      Object.assign(context, { shadowColor: card.peakShadow.color, shadowBlur: card.peakShadow.blur })
    drawPeakIcon(context, spot, size, card.peakFill(peak.share))
    context.restore()
    if (!showPeakLabels) continue
    context.font = `400 ${Math.round(14 + 5 * peak.share)}px ${MAP_FONT}`
    Object.assign(context, {
      textAlign: 'center',
      textBaseline: 'top',
      lineWidth: 4,
      strokeStyle: card.bg,
      fillStyle: card.peakLabelFill,
    })
    // The outline in the paper's colour goes first; painted after the fill it would eat into the
    // letters.
    context.strokeText(peak.name, spot.x, spot.y + 0.42 * size + 5)
    context.fillText(peak.name, spot.x, spot.y + 0.42 * size + 5)
  }
}

function paintTexts(context: Context, { H, dataY }: PosterLayout, poster: Poster) {
  const { card } = poster
  // The map fades out over 70 pixels into the paper's colour, and the solid rectangle below hides
  // the rest of it behind the texts.
  context.fillStyle = verticalGradient(
    context,
    dataY - 40,
    70,
    withAlpha(card.bg, 0),
    withAlpha(card.bg, 0.95),
  )
  context.fillRect(0, dataY - 40, W, 70)
  context.fillStyle = card.bg
  context.fillRect(0, dataY + 30, W, H)
  function write(text: string, y: number, font: string, fillStyle: string) {
    Object.assign(context, {
      textAlign: 'center',
      textBaseline: 'middle',
      font: `${font} ${MAP_FONT}`,
      fillStyle,
    })
    context.fillText(text, MIDDLE, y)
  }
  write('C O G N I T I V E   M A P', dataY + 50, '600 48px', card.headingInk)
  context.fillStyle = card.ruleInk
  // Two short rules flank the title, at 370 to 440 and 640 to 710, centred on its line. A title
  // wider than 200 pixels would run into them.
  for (const x of [MIDDLE - 170, MIDDLE + 100]) context.fillRect(x, dataY + 109, 70, 2)
  write(poster.title, dataY + 110, '400 24px', card.titleInk)
  // The layout reserves 50 more pixels below the map for this line.
  if (poster.showStats) write(poster.statistics, dataY + 170, '300 20px', card.statsInk)
}

/**
 * Relies on the "middle" baseline that `paintTexts` left set, so it has to run after it; the
 * wordmark is centred on the same `y`.
 */
function drawPosterFooter(context: Context, { H }: PosterLayout, { card, userName, showKovra }: Poster) {
  const y = H - INNER_FRAME - 50
  Object.assign(context, { font: `600 20px ${MAP_FONT}`, textAlign: 'left', fillStyle: card.footerInk })
  // Measured after the font is set, since widths depend on it.
  const [name, separator] = [context.measureText(userName).width, context.measureText(' · ').width]
  // Centres name, separator and wordmark as one row. Widths of 100, 14 and 56 start it at 540 - 85
  // = 455.
  const left = MIDDLE - (name + (showKovra ? separator + WORDMARK.width : 0)) / 2
  context.fillText(userName, left, y)
  if (!showKovra) return
  context.fillStyle = card.footerSep
  context.fillText(' · ', left + name, y)
  const letters = new Path2D()
  // The space before `d` keeps attributes such as `id` from matching. The paths are stroked as
  // lines, not filled.
  for (const [, path] of wordmark.matchAll(/ d="([^"]+)"/g)) letters.addPath(new Path2D(path))
  context.save()
  // Moving comes before scaling, so the offset is still in poster pixels.
  context.translate(left + name + separator, y - WORDMARK.height / 2)
  context.scale(WORDMARK.scale, WORDMARK.scale)
  Object.assign(context, { strokeStyle: card.footerInk, lineWidth: WORDMARK.line, lineCap: 'round' })
  context.stroke(letters)
  context.restore()
}

/** Answers the PNG as a data address, which the window's own menu can save and copy too. */
export function renderStarmapPoster(poster: Poster): string {
  const layout = computePosterLayout(poster)
  const context = Object.assign(document.createElement('canvas'), {
    width: 2 * W,
    height: 2 * layout.H,
  }).getContext('2d')
  if (!context) throw new Error('share render failed')
  // From here on each painter works in poster pixels while the canvas holds twice as many.
  context.scale(2, 2)
  // The order matters: the texts' backdrop covers the lower map, and the footer goes on top of
  // that backdrop.
  for (const paint of [paintPaper, paintMap, paintTexts, drawPosterFooter]) paint(context, layout, poster)
  const { bg, frameOuter, frameInner, frameInnerWidth } = poster.card
  // `paintMap` left round joins, which would round the frame's corners.
  context.lineJoin = 'miter'
  // The first stroke is 98 pixels wide on the canvas edge, so its inner half lays a clean margin
  // of 49 over whatever the map painted there. The two frame lines then go on top of it.
  for (const [inset, lineWidth, strokeStyle] of [
    [0, 2 * INNER_FRAME, bg],
    [FRAME, 4, frameOuter],
    [INNER_FRAME, frameInnerWidth, frameInner],
  ] as const)
    Object.assign(context, { lineWidth, strokeStyle }).strokeRect(
      inset,
      inset,
      W - 2 * inset,
      layout.H - 2 * inset,
    )
  return context.canvas.toDataURL('image/png')
}
