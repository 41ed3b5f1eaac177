/** The measured page: the terrain while it turns. The floor is a bare scene of as many points, of the same size. */
import { mapThemes } from '@web/cognitive-map/cognitiveMapSchemes'
import { createMapView } from '@web/cognitive-map/drawing/mapView'
import { createTerrain3D } from '@web/cognitive-map/drawing/terrainGround'
import { buildMapModel } from '@web/cognitive-map/mapModel'
import type { Position } from '../service/map/layout'
import { reliefOf } from '../service/map/relief'

const SIZE = 100_000
const SUBJECTS = 24
const FRAMES = 30
const [WIDTH, HEIGHT] = [900, 600]

/**
 * The dots go in turn to 24 subjects, whose centres lie on a spiral: subject 0 at the origin,
 * subject 4 at a distance of 18, the last at about 43. `near` and `angle` together scatter them
 * around the centre in a normal distribution with a deviation of 2.5.
 */
const positions = Array.from({ length: SIZE }, (_, index): Position => {
  const [subject, angle] = [index % SUBJECTS, Math.random() * 2 * Math.PI]
  // `1 - Math.random()` is never 0, whose logarithm would put the dot at infinity.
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
    // The turn comes before the wait: callbacks of a frame run in the order they were asked for,
    // so what `turnTo` puts off until then is drawn before the pixel is read. The wait counts too:
    // at 60 frames a second even a quick drawing can take some 16.7 ms.
    turnTo(frame / 10)
    await new Promise(requestAnimationFrame)
    context.readPixels(0, 0, 1, 1, context.RGBA, context.UNSIGNED_BYTE, new Uint8Array(4))
    times.push(performance.now() - start)
  }
  // Of 30 sorted times this is the sixteenth, so a few slow frames, such as the first, hardly move
  // it.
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
    palette: mapThemes.dark,
    pointAlphas: new Float32Array(SIZE).fill(0.55),
    mode: 'terrain',
    createTerrain: createTerrain3D,
    onPickPoint() {},
    onCameraChange() {},
  })
  for (const layer of container.querySelectorAll('canvas')) layer.style.position = 'absolute'
  // The first canvas must be one that can give a WebGL 2 context, else there is no pixel to read.
  // Both methods are passed without their `view`, so they can't rely on `this`.
  return timeOfFrame(container.querySelector('canvas')!, view.setBearing).finally(view.dispose)
}

/** The least that a shader can do: it turns a dot and gives it a colour. */
const BARE_SHADERS = [
  `attribute vec2 spot;
  uniform vec2 turn;
  void main() {
    gl_Position = vec4(mat2(turn.x, turn.y, -turn.y, turn.x) * spot / vec2(75, 50), 0, 1);
    gl_PointSize = 2.;
  }`,
  'void main() { gl_FragColor = vec4(1, 1, 1, .5); }',
]

function measureBare(container: HTMLElement): Promise<number> {
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH * devicePixelRatio
  canvas.height = HEIGHT * devicePixelRatio
  container.append(canvas)
  const gl = canvas.getContext('webgl2', { antialias: true })!
  const program = gl.createProgram()
  BARE_SHADERS.forEach((source, place) => {
    const shader = gl.createShader(place ? gl.FRAGMENT_SHADER : gl.VERTEX_SHADER)!
    gl.shaderSource(shader, source)
    gl.compileShader(shader)
    gl.attachShader(program, shader)
  })
  gl.linkProgram(program)
  gl.useProgram(program)
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer())
  gl.bufferData(gl.ARRAY_BUFFER, Float32Array.from(positions.flat()), gl.STATIC_DRAW)
  // `spot` is the program's only attribute, so 0 is taken as its location. A second one would need
  // both locations bound or looked up.
  gl.enableVertexAttribArray(0)
  gl.vertexAttribPointer(0, 2, gl.FLOAT, false, 0, 0)
  gl.enable(gl.BLEND)
  gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA)
  return timeOfFrame(canvas, (angle) =>
    requestAnimationFrame(() => {
      gl.clear(gl.COLOR_BUFFER_BIT)
      gl.uniform2f(gl.getUniformLocation(program, 'turn'), Math.cos(angle), Math.sin(angle))
      gl.drawArrays(gl.POINTS, 0, SIZE)
    }),
  )
}

async function measure() {
  const container = document.getElementById('app')!
  container.style.cssText = `position: relative; width: ${WIDTH}px; height: ${HEIGHT}px`
  // The array is filled in order, so the view of the map is disposed of before the bare scene
  // starts to draw.
  const [ms, floorMs] = [await measureMap(container), await measureBare(container)]
  const measures = [{ name: 'a frame of the map', size: SIZE, ms, floorMs }]
  await fetch('/result', { method: 'POST', body: JSON.stringify(measures) })
}

measure().catch((error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }))
