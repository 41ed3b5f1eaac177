/** The measured page: the terrain while it turns. The floor is a bare scene of as many points, of the same size. */
import {
  BufferGeometry,
  OrthographicCamera,
  Points,
  PointsMaterial,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three'
import { defaultPalette } from '@web/cognitive-map/cognitiveMapSchemes'
import { createMapView } from '@web/cognitive-map/drawing/mapView'
import { createTerrain3D } from '@web/cognitive-map/drawing/terrainGround'
import { buildMapModel } from '@web/cognitive-map/mapModel'
import type { Position } from '../service/map/layout'
import { reliefOf } from '../service/map/relief'

const SIZE = 100_000
const SUBJECTS = 24
const FRAMES = 30
const [WIDTH, HEIGHT] = [900, 600]

const positions = Array.from({ length: SIZE }, (_, index): Position => {
  const [subject, angle] = [index % SUBJECTS, Math.random() * 2 * Math.PI]
  const [far, near] = [9 * Math.sqrt(subject), 2.5 * Math.sqrt(-2 * Math.log(1 - Math.random()))]
  return [
    far * Math.cos(subject * 2.4) + near * Math.cos(angle),
    far * Math.sin(subject * 2.4) + near * Math.sin(angle),
  ]
})

/** The middle one of the times from a frame to the next. Reading a pixel waits until all is drawn. */
async function timeOfFrame(canvas: HTMLCanvasElement, turnTo: (angle: number) => void): Promise<number> {
  const context = canvas.getContext('webgl2')!
  const times: number[] = []
  for (let frame = 0; frame < FRAMES; frame++) {
    const start = performance.now()
    turnTo(frame / 10)
    await new Promise(requestAnimationFrame)
    context.readPixels(0, 0, 1, 1, context.RGBA, context.UNSIGNED_BYTE, new Uint8Array(4))
    times.push(performance.now() - start)
  }
  return times.sort((a, b) => a - b)[FRAMES >> 1]!
}

async function measureMap(container: HTMLElement): Promise<number> {
  const { contours, summits } = await reliefOf(positions)
  const view = createMapView({
    container,
    mapModel: buildMapModel({
      points: positions.map(([x, y]) => ({ slug: '', date: '', x, y })),
      contours,
      peaks: summits.map(({ x, y, density }) => ({ x, y, density, name: 'subject' })),
    }),
    palette: defaultPalette,
    pointAlphas: new Float32Array(SIZE).fill(0.55),
    mode: 'terrain',
    createTerrain: createTerrain3D,
    onPickPoint() {},
    onCameraChange() {},
  })
  for (const layer of container.querySelectorAll('canvas')) layer.style.position = 'absolute'
  return timeOfFrame(container.querySelector('canvas')!, view.setBearing).finally(view.dispose)
}

function measureBare(container: HTMLElement): Promise<number> {
  const renderer = new WebGLRenderer({ antialias: true })
  renderer.setDrawingBufferSize(WIDTH, HEIGHT, devicePixelRatio)
  container.append(renderer.domElement)
  const dots = new Points(
    new BufferGeometry().setFromPoints(positions.map(([x, y]) => new Vector3(x, y, 0))),
    new PointsMaterial({ size: 2, transparent: true, opacity: 0.5 }),
  )
  const [scene, eye] = [new Scene().add(dots), new OrthographicCamera(-75, 75, 50, -50, -1, 1)]
  return timeOfFrame(renderer.domElement, (angle) => {
    dots.rotation.z = angle
    requestAnimationFrame(() => renderer.render(scene, eye))
  })
}

async function measure() {
  const container = document.getElementById('app')!
  container.style.cssText = `position: relative; width: ${WIDTH}px; height: ${HEIGHT}px`
  const [ms, floorMs] = [await measureMap(container), await measureBare(container)]
  const measures = [{ name: 'a frame of the map', size: SIZE, ms, floorMs }]
  await fetch('/result', { method: 'POST', body: JSON.stringify(measures) })
}

measure().catch((error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }))
