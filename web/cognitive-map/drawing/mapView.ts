/**
 * The live map: a ground (the terrain, or a plain canvas without WebGL), the marks above it, and one camera for
 * both. A frame is drawn only when something has changed or still moves.
 */
import { clamp } from '@common/numbers'
import { prefersReducedMotion } from '@web/services'
import type { MapPalette } from '../cognitiveMapSchemes'
import { isMobile } from '../isMobile'
import { boundsOf, type CognitiveMapModel, type Spot } from '../mapModel'
import { Camera } from './camera'
import { installDebugHooks } from './debugHooks'
import { listenToGestures } from './gestures'
import type { Ground, MapScene } from './ground'
import { heightFieldOf } from './heightField'
import { createMarks } from './marks'
import { createPlainGround } from './plainGround'
import { createRenderMetrics } from './renderMetrics'
import { plainZoom, terrainZoom } from './zoomRules'

const FIRST_PITCH = 0.76
const GLIDE_MS = 500
const PICK_PIXELS = 20

/**
 * What onCameraChange reports: a zoom of 1 is 100 percent, the bearing lies between -180 and 180
 * degrees, and the pitch between 0 and 1.
 */
export interface Terrain3DCamera {
  zoomPercent: number
  bearingDeg: number
  pitch01: number
}

export interface MapViewOptions {
  container: HTMLElement
  mapModel: CognitiveMapModel
  palette: MapPalette
  pointAlphas: Float32Array
  mode: 'terrain' | 'flat'
  /** Without it the map is flat and needs no WebGL. */
  createTerrain?: (scene: MapScene) => Ground
  onPickPoint(index: number): void
  onCameraChange(camera: Terrain3DCamera): void
}

export function createMapView(options: MapViewOptions) {
  const { container, mapModel: model, createTerrain } = options
  const camera = new Camera()
  const scene: MapScene = {
    model,
    camera,
    field: heightFieldOf(model),
    palette: options.palette,
    alphas: options.pointAlphas,
  }
  const ground = (createTerrain ?? createPlainGround)(scene)
  const marks = createMarks(scene)
  const life = new AbortController()
  const metrics = createTerrain
    ? null
    : createRenderMetrics(model, { drawGround, drawMarks: marks.draw }, life.signal)
  const land = boundsOf(
    createTerrain ? [...model.pts, ...model.contours.flatMap(({ points }) => points)] : model.pts,
  )
  const zoomRule = createTerrain ? terrainZoom(camera, land) : plainZoom(camera, model, isMobile())
  const home = { x: land.left + land.width / 2, y: land.top + land.height / 2 }
  let frame = 0
  let isGroundStale = false
  let hasPanned = false
  // Undefined means that the pointer has not moved since the last frame, null that it is over
  // nothing; both differ in drawFrame, where only null clears the marks.
  let pointer: Spot | null | undefined
  let glide: { from: number; to: number; start: number } | null = null

  function drawGround() {
    const start = performance.now()
    ground.draw()
    metrics?.collectStaticRenderPerf(performance.now() - start)
  }
  function drawFrame() {
    // Cleared first, so that askForFrame can book the next frame from within this one.
    frame = 0
    const now = performance.now()
    if (glide) {
      const progress = Math.min(1, (now - glide.start) / GLIDE_MS)
      // Fast at first, then slower: going from 0 to 1, the lift is already 0.875 at half time.
      camera.lift = glide.to + (glide.from - glide.to) * (1 - progress) ** 3
      isGroundStale = true
      if (progress === 1) glide = null
    }
    // Runs before the marks are drawn, so it tests the pointer against the labels of the previous
    // frame, and this frame shows the outcome.
    if (pointer !== undefined && marks.hover(pointer))
      container.style.cursor = marks.marked.hovered < 0 ? '' : 'pointer'
    pointer = undefined
    if (isGroundStale) {
      camera.baseScale = zoomRule.baseScale()
      drawGround()
      options.onCameraChange({
        zoomPercent: Math.round(camera.zoom * 100),
        bearingDeg: (camera.bearing * 180) / Math.PI,
        pitch01: camera.pitch01,
      })
    }
    const marksStart = performance.now()
    // The call must stand before the glide: the other way round, the marks would not be drawn
    // while the land rises or sinks.
    if (marks.draw() || glide) askForFrame()
    metrics?.collectDragPerfFrame(marksStart, hasPanned ? 'pan' : 'manual')
    isGroundStale = hasPanned = false
  }
  function askForFrame() {
    // However many changes come in between two frames, one request serves them.
    frame ||= requestAnimationFrame(drawFrame)
  }
  function drawAll() {
    // Must be counted before the flag is set, or each call would look like one that found a redraw
    // already waiting.
    metrics?.countStaticSchedule(isGroundStale)
    isGroundStale = true
    askForFrame()
  }
  // Changes to the view pass through here, also those that gestures have already written to the
  // camera: an empty change still brings it back within its limits and asks for a redraw.
  function move(
    change: Partial<Pick<Camera, 'centre' | 'zoom' | 'bearing' | 'pitch01' | 'width' | 'height'>>,
  ) {
    Object.assign(camera, change)
    // Brings the angle back between -π and π: 3π/2 becomes -π/2.
    camera.bearing = Math.atan2(Math.sin(camera.bearing), Math.cos(camera.bearing))
    camera.pitch01 = clamp(camera.pitch01, 0, 1)
    // The land can't be pushed out of reach.
    const { x, y } = camera.centre
    // The centre may stray from the middle of the land by its full width or height: with a width
    // of 200 around x = 50, from -150 to 250.
    camera.centre = {
      x: clamp(x, home.x - land.width, home.x + land.width),
      y: clamp(y, home.y - land.height, home.y + land.height),
    }
    drawAll()
  }

  function zoomTo(zoom: number, at: Spot = { x: camera.width / 2, y: camera.height / 2 }) {
    // The place under the pixel has to be read at the old zoom; hold then puts it back under the
    // same pixel at the new one.
    const place = camera.groundAt(at)
    camera.zoom = zoomRule.limited(zoom)
    camera.hold(place, at)
    move({})
  }
  const zoomStep = (direction: 1 | -1) => zoomTo(zoomRule.stepped(direction))
  const resetView = () => move({ centre: home, zoom: 1, bearing: 0, pitch01: FIRST_PITCH })
  // A hidden container measures 0, and sizes are divided by later on, hence the 1.
  const measure = () => move({ width: container.clientWidth || 1, height: container.clientHeight || 1 })
  // Starts from the present lift, so a switch in the middle of a glide doesn't jump. A start at
  // -Infinity makes the progress 1 in the first frame, which ends the glide at once.
  function setMode(mode: MapViewOptions['mode']) {
    const isAtOnce = prefersReducedMotion()
    glide = {
      from: camera.lift,
      to: mode === 'terrain' ? 1 : 0,
      start: isAtOnce ? -Infinity : performance.now(),
    }
    drawAll()
  }

  listenToGestures(
    container,
    {
      pan(from, to) {
        hasPanned = true
        camera.hold(camera.groundAt(from), to)
        move({})
      },
      // A map that lies flat (lift 0) doesn't turn. On a raised one, 100 pixels to the right take
      // 0.6 radians off the bearing.
      turn: (right, down) =>
        camera.lift &&
        move({ bearing: camera.bearing - right * 0.006, pitch01: camera.pitch01 - down * 0.004 }),
      zoom: (factor, at) => zoomTo(camera.zoom * factor, at),
      zoomStep,
      wheel: (deltaY, isFast, at) => zoomTo(zoomRule.wheeled(deltaY, isFast), at),
      // A tap on empty land reports -1.
      tap: (at) => options.onPickPoint(marks.pointAt(at, PICK_PIXELS)),
      hover(at) {
        // Only the latest position is kept, so the search through the dots runs once a frame at
        // most, not once for each pointer event.
        pointer = at
        askForFrame()
      },
      dragging: () => metrics?.beginDragPerfSampling(),
      dragEnd: () => metrics?.flushDragPerfSampling('dragEnd'),
    },
    life.signal,
  )
  if (metrics) installDebugHooks({ scene, metrics, container, redraw: drawAll }, life.signal)
  const sizes = new ResizeObserver(measure)
  sizes.observe(container)
  container.append(ground.canvas, marks.canvas)
  measure()
  resetView()
  if (options.mode === 'terrain') setMode('terrain')

  return {
    zoomStep,
    resetView,
    setMode,
    projectPoint: (index: number) => marks.projectPoint(index),
    // In radians, unlike the degrees of onCameraChange: π/2 is reported as 90.
    setBearing: (bearing: number) => move({ bearing }),
    setPitch01: (pitch01: number) => move({ pitch01 }),
    // Only the marks are drawn again; the ground doesn't depend on the active point.
    setActivePoint(index: number) {
      marks.marked.active = index
      askForFrame()
    },
    setPointAlphas(alphas: Float32Array) {
      // Has to come before adoptAlphas, as the grounds and the marks read the alphas from the
      // scene.
      scene.alphas = alphas
      ground.adoptAlphas?.()
      drawAll()
    },
    setPalette(palette: MapPalette) {
      scene.palette = palette
      drawAll()
    },
    twinkleIndices: marks.twinkle,
    dispose() {
      // Ends the gestures and closes the log of a drag that is still going on.
      life.abort()
      sizes.disconnect()
      cancelAnimationFrame(frame)
      ground.dispose?.()
      container.replaceChildren()
    },
  }
}

export type MapView = ReturnType<typeof createMapView>
