/**
 * The live map: a ground (the terrain, or a plain canvas without WebGL), the marks above it, and one camera for
 * both. A frame is drawn only when something has changed or still moves.
 */
import type { MapPalette } from '../cognitiveMapSchemes'
import { boundsOf, clamp, type CognitiveMapModel, type Spot } from '../mapModel'
import { Camera } from './camera'
import { listenToGestures } from './gestures'
import type { Ground, MapScene } from './ground'
import { heightFieldOf } from './heightField'
import { createMarks } from './marks'
import { createPlainGround } from './plainGround'
import { createRenderMetrics } from './renderMetrics'

const FIRST_PITCH = 0.76
const GLIDE_MS = 500
const PICK_PIXELS = 20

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
  const metrics = createTerrain ? null : createRenderMetrics(model, () => ground.draw(), life.signal)
  const land = boundsOf([...model.pts, ...model.contours.flatMap(({ points }) => points)])
  const home = { x: land.left + land.width / 2, y: land.top + land.height / 2 }
  let frame = 0
  let isGroundStale = true
  let pointer: Spot | null | undefined
  let glide: { from: number; to: number; start: number } | null = null

  function drawFrame() {
    frame = 0
    const now = performance.now()
    if (glide) {
      const progress = Math.min(1, (now - glide.start) / GLIDE_MS)
      camera.lift = glide.to + (glide.from - glide.to) * (1 - progress) ** 3
      isGroundStale = true
      if (progress === 1) glide = null
    }
    if (pointer !== undefined && marks.hover(pointer))
      container.style.cursor = marks.marked.hovered < 0 ? '' : 'pointer'
    pointer = undefined
    if (isGroundStale) {
      // The flat map is seen whole; the tilted land needs less height.
      const height = land.height * (1.1 - 0.22 * camera.lift)
      camera.baseScale = Math.min(
        camera.width / (land.width * 1.08),
        Math.max(100, camera.height - 60) / height,
      )
      ground.draw()
      options.onCameraChange({
        zoomPercent: Math.round(camera.zoom * 100),
        bearingDeg: (camera.bearing * 180) / Math.PI,
        pitch01: camera.pitch01,
      })
    }
    isGroundStale = false
    if (marks.draw() || glide) drawMarks()
    metrics?.collectFrame(now)
  }
  function drawMarks() {
    frame ||= requestAnimationFrame(drawFrame)
  }
  function drawAll() {
    isGroundStale = true
    drawMarks()
  }
  function move(
    change: Partial<Pick<Camera, 'centre' | 'zoom' | 'bearing' | 'pitch01' | 'width' | 'height'>>,
  ) {
    Object.assign(camera, change)
    camera.bearing = Math.atan2(Math.sin(camera.bearing), Math.cos(camera.bearing))
    camera.pitch01 = clamp(camera.pitch01, 0, 1)
    // The land can't be pushed out of reach.
    const { x, y } = camera.centre
    camera.centre = {
      x: clamp(x, home.x - land.width, home.x + land.width),
      y: clamp(y, home.y - land.height, home.y + land.height),
    }
    drawAll()
  }

  function zoomBy(factor: number, at: Spot = { x: camera.width / 2, y: camera.height / 2 }) {
    const place = camera.groundAt(at)
    camera.zoom = clamp(camera.zoom * factor, 0.3, createTerrain ? 12 : 4)
    camera.hold(place, at)
    move({})
  }
  const resetView = () => move({ centre: home, zoom: 1, bearing: 0, pitch01: FIRST_PITCH })
  const measure = () => move({ width: container.clientWidth || 1, height: container.clientHeight || 1 })
  function setMode(mode: MapViewOptions['mode']) {
    const isAtOnce = matchMedia('(prefers-reduced-motion: reduce)').matches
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
        metrics?.beginDragPerfSampling()
        camera.hold(camera.groundAt(from), to)
        move({})
      },
      turn: (right, down) =>
        camera.lift &&
        move({ bearing: camera.bearing - right * 0.006, pitch01: camera.pitch01 - down * 0.004 }),
      zoom: zoomBy,
      tap: (at) => options.onPickPoint(marks.pointAt(at, PICK_PIXELS)),
      hover(at) {
        pointer = at
        drawMarks()
      },
      dragEnd: () => metrics?.flushDragPerfSampling('dragEnd'),
    },
    life.signal,
  )
  const sizes = new ResizeObserver(measure)
  sizes.observe(container)
  container.append(ground.canvas, marks.canvas)
  measure()
  resetView()
  setMode(options.mode)

  return {
    zoomBy,
    resetView,
    setMode,
    projectPoint: (index: number) => marks.projectPoint(index),
    setBearing: (bearing: number) => move({ bearing }),
    setPitch01: (pitch01: number) => move({ pitch01 }),
    setActivePoint(index: number) {
      marks.marked.active = index
      drawMarks()
    },
    setPointAlphas(alphas: Float32Array) {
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
      life.abort()
      sizes.disconnect()
      cancelAnimationFrame(frame)
      ground.dispose?.()
      container.replaceChildren()
    },
  }
}

export type MapView = ReturnType<typeof createMapView>
