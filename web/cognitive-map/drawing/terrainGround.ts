/** The terrain in WebGL: four draw calls, whatever the number of memos. */
import { clamp } from '@common/numbers'
import { relativeHeight } from '../mapModel'
import type { Ground, MapScene } from './ground'
import { CELLS } from './heightField'

/** `Camera.project`, for every layer. Each vertex has one number of its own, its `strength`. */
const VERTEX_SHADER = `
  precision highp float;
  attribute vec3 position;
  uniform vec2 centre, screen;
  uniform vec4 angles;
  uniform float scale, eye, lift, dotSize;
  attribute float strength;
  varying float own;
  void main() {
    vec2 from = position.xy - centre;
    float up = position.z * lift;
    float forward = from.x * angles.y + from.y * angles.x;
    float depth = 1. - (forward * angles.w + up * angles.z) * scale / eye;
    vec2 seen = vec2(from.x * angles.x - from.y * angles.y, up * angles.w - forward * angles.z);
    gl_Position = vec4(seen * scale * 2. / screen, (depth * 20.1 - 4.) / 19.9, depth);
    gl_PointSize = dotSize * (.7 + .6 * strength) / depth + 1.;
    own = strength;
  }`

/**
 * The colour is an expression in the shader language, put in as it stands. The range holds two
 * numbers whose meaning depends on that expression.
 */
const fragmentShader = (colour: string) => `
  precision highp float;
  uniform vec3 ink, paper;
  uniform vec2 range;
  uniform float lift;
  varying float own;
  void main() { gl_FragColor = ${colour}; }`
const LINE = 'vec4(ink, mix(range.x, range.y, own))'
/**
 * Opaque: the paper is tinted with ink by the light of the vertex, and the second number of the
 * range takes over from the first as the land rises.
 */
const LAND = 'vec4(mix(paper, ink, own * mix(range.x, range.y, lift)), 1.)'
/**
 * Makes a round dot of a square point: full up to a quarter of its width from the middle, gone at
 * half. Only the second number of the range is used.
 */
const DOT = 'vec4(ink, own * range.y * (1. - smoothstep(.25, .5, length(gl_PointCoord - .5))))'

/** The more dots there are, the finer each is. In pixels, at a zoom of 1. */
const dotSizeFor = (count: number) => clamp(13 / count ** 0.21, 1.1, 5)

/**
 * One strength belongs to each vertex, so the positions must be three times as many; the number of
 * strengths also tells how many vertices are drawn.
 */
interface Geometry {
  /** Three numbers for each vertex. */
  positions: readonly number[]
  strengths: ArrayLike<number>
  /** The vertices of each triangle. Other geometries are drawn vertex by vertex. */
  triangles?: readonly number[]
}

/** Lit from the north-west, as on a printed map. It lies a little below the lines, which it hides behind a ridge. */
function landOf({ field: { heights, left, top, cell, bandHeight }, model }: MapScene): Geometry {
  const [positions, light, triangles]: [number[], number[], number[]] = [[], [], []]
  heights.forEach((height, at) => {
    positions.push(left + (at % CELLS) * cell, top + Math.floor(at / CELLS) * cell, height - bandHeight * 0.8)
    // The slope across two cells, from the neighbour before to the one after; beyond the grid the
    // land counts as 0.
    const rise = (stride: number) => ((heights[at + stride] ?? 0) - (heights[at - stride] ?? 0)) / (2 * cell)
    const level = height / (bandHeight * (model.maxLevel + 1))
    // The tanh keeps the factor between 0.05 and 1.05, with 0.55 on level ground. Land that rises
    // towards the right or the bottom faces the light and gets brighter.
    light.push(level * (0.55 + 0.5 * Math.tanh(rise(1) * 1.1 + rise(CELLS) * 0.3)))
    // Squares whose two opposite corners are at 0 are left out, so no sheet surrounds the land. In
    // the last row the sum is NaN, which fails the test as well.
    if (heights[at + CELLS + 1]! + height > 0)
      triangles.push(at, at + 1, at + CELLS, at + 1, at + CELLS + 1, at + CELLS)
  })
  return { positions, strengths: light, triangles }
}

function ringsOf({ model, field }: MapScene): Geometry {
  const [positions, levels]: [number[], number[]] = [[], []]
  for (const { render_points, band } of model.contours)
    render_points.forEach((to, at) => {
      // WebGL draws separate segments here, so each point comes twice: a loop of 4 points takes 8
      // vertices. At index 0, at(-1) supplies the last point and closes the loop.
      for (const { x, y } of [render_points.at(at - 1)!, to]) {
        positions.push(x, y, field.ringHeight(band))
        levels.push(relativeHeight(model, band))
      }
    })
  return { positions, strengths: levels }
}

/** Small crosses that fade with their distance from the land. */
function gridOf({ field: { left, top, span } }: MapScene): Geometry {
  const [positions, strengths]: [number[], number[]] = [[], []]
  const [reach, step] = [30, span / 22]
  const arm = step / 12
  for (let column = -reach; column <= reach; column++)
    for (let row = -reach; row <= reach; row++) {
      const [x, y] = [left + span / 2 + column * step, top + span / 2 + row * step]
      positions.push(x - arm, y, 0, x + arm, y, 0, x, y - arm, 0, x, y + arm, 0)
      // Full in the middle, 0.75 at half the reach, and 0 from 30 steps on, so the corners of the
      // square don't show.
      const strength = Math.max(0, 1 - (Math.hypot(column, row) / reach) ** 2)
      strengths.push(strength, strength, strength, strength)
    }
  return { positions, strengths }
}

/**
 * The numbers for each vertex. The order matters as well: it gives the attribute locations, 0 and
 * 1, which the buffers in layerOf follow.
 */
const ATTRIBUTES = { position: 3, strength: 1 }

function programOf(gl: WebGL2RenderingContext, colour: string): WebGLProgram {
  const program = gl.createProgram()
  const sources = [
    [gl.VERTEX_SHADER, VERTEX_SHADER],
    [gl.FRAGMENT_SHADER, fragmentShader(colour)],
  ] as const
  for (const [type, source] of sources) {
    const shader = gl.createShader(type)!
    gl.shaderSource(shader, source)
    gl.compileShader(shader)
    gl.attachShader(program, shader)
    // Only marks the shader for deletion; it lives on as long as the program holds it.
    gl.deleteShader(shader)
  }
  // Locations take effect at linking, so they have to be bound before it.
  Object.keys(ATTRIBUTES).forEach((name, place) => gl.bindAttribLocation(program, place, name))
  gl.linkProgram(program)
  // On a lost context linking fails too, but that is no error of the shaders: the layers are
  // uploaded again once it is restored.
  if (!gl.getProgramParameter(program, gl.LINK_STATUS) && !gl.isContextLost())
    throw new Error(`The map can't be drawn: ${gl.getProgramInfoLog(program)}`)
  return program
}

type Uniforms = Readonly<Record<string, readonly number[]>>

/** Uploads a layer. What it returns draws it, with these values for the shaders. */
function layerOf(gl: WebGL2RenderingContext, shape: number, colour: string, geometry: Geometry) {
  const { positions, strengths, triangles } = geometry
  const program = programOf(gl, colour)
  const vertices = gl.createVertexArray()
  // Bound before the buffers, because it records the attribute pointers and the triangle buffer.
  // Drawing then only has to bind it again.
  gl.bindVertexArray(vertices)
  const buffers = [positions, strengths].map((numbers, place) => {
    const buffer = gl.createBuffer()
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer)
    gl.bufferData(gl.ARRAY_BUFFER, Float32Array.from(numbers), gl.DYNAMIC_DRAW)
    gl.enableVertexAttribArray(place)
    gl.vertexAttribPointer(place, Object.values(ATTRIBUTES)[place]!, gl.FLOAT, false, 0, 0)
    return buffer
  })
  if (triangles) {
    gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, gl.createBuffer())
    // Sixteen bits are enough for the 25,599 of the last cell. A grid with more than 65,535
    // vertices would need wider indices here and in drawElements.
    gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, Uint16Array.from(triangles), gl.STATIC_DRAW)
  }
  return {
    draw(uniforms: Uniforms) {
      gl.useProgram(program)
      for (const [name, values] of Object.entries(uniforms)) {
        // The number of values chooses the setter: two go to uniform2fv. A name the program
        // doesn't use has no location, and WebGL ignores the call, so all layers can take the same
        // set.
        const set = `uniform${values.length as 1 | 2 | 3 | 4}fv` as const
        gl[set](gl.getUniformLocation(program, name), values)
      }
      gl.bindVertexArray(vertices)
      if (triangles) gl.drawElements(shape, triangles.length, gl.UNSIGNED_SHORT, 0)
      else gl.drawArrays(shape, 0, strengths.length)
    },
    // Overwrites the buffer in place without resizing it, so there must be no more values than at
    // the upload.
    setStrengths(changed: Float32Array) {
      gl.bindBuffer(gl.ARRAY_BUFFER, buffers[1]!)
      gl.bufferSubData(gl.ARRAY_BUFFER, 0, changed)
    },
  }
}

/** "#rrggbb" as shaders want it. */
const channelsOf = (colour: string) => [1, 3, 5].map((at) => parseInt(colour.slice(at, at + 2), 16) / 255)

function contextOf(canvas: HTMLCanvasElement): WebGL2RenderingContext {
  const gl = canvas.getContext('webgl2', { alpha: false, antialias: true })
  if (!gl) throw new Error('No WebGL')
  return gl
}

/** Throws where there is no WebGL. */
export function createTerrain3D(scene: MapScene): Ground {
  const { model, camera, field } = scene
  const canvas = document.createElement('canvas')
  const gl = contextOf(canvas)

  // Kept apart from the context, so that upload can build the layers a second time after a loss.
  const geometries = {
    land: landOf(scene),
    grid: gridOf(scene),
    rings: ringsOf(scene),
    dots: {
      positions: model.pts.flatMap((point) => [point.x, point.y, field.heightAt(point)]),
      strengths: scene.alphas,
    },
  }
  const upload = () => ({
    land: layerOf(gl, gl.TRIANGLES, LAND, geometries.land),
    grid: layerOf(gl, gl.LINES, LINE, geometries.grid),
    rings: layerOf(gl, gl.LINES, LINE, geometries.rings),
    dots: layerOf(gl, gl.POINTS, DOT, geometries.dots),
  })
  let layers = upload()

  function draw() {
    const { palette } = scene
    const { lens, width, height, lift } = camera
    const [columns, rows] = [Math.floor(width * devicePixelRatio), Math.floor(height * devicePixelRatio)]
    // Setting the size clears a canvas and allocates it anew, even if the size is the same, so it
    // is done only on a change.
    if (canvas.width !== columns || canvas.height !== rows)
      Object.assign(canvas, { width: columns, height: rows })
    const paper = channelsOf(palette.fallbackBackground)
    const shared: Uniforms = {
      centre: [camera.centre.x, camera.centre.y],
      screen: [width, height],
      angles: [lens.turnCos, lens.turnSin, lens.tiltCos, lens.tiltSin],
      scale: [lens.scale],
      eye: [lens.distance],
      // A trace of height keeps the lines of the flat map above its land.
      lift: [Math.max(lift, 0.005)],
      dotSize: [dotSizeFor(model.pts.length) * Math.sqrt(camera.zoom) * devicePixelRatio],
      paper,
    }
    const paint = (layer: keyof typeof layers, colour: string, ...range: [number, number]) =>
      layers[layer].draw({ ...shared, ink: channelsOf(colour), range })

    gl.viewport(0, 0, columns, rows)
    gl.clearColor(paper[0]!, paper[1]!, paper[2]!, 1)
    // The previous frame ended with depth writing off, and clear obeys that mask: without this
    // line the old depths would stay.
    gl.depthMask(true)
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT)
    // The vertex shader maps depths from 0.1 to 20 onto the visible range, with 1 at the centre of
    // the view on level 0; what lies outside is clipped.
    gl.enable(gl.DEPTH_TEST)
    gl.depthFunc(gl.LEQUAL)
    gl.disable(gl.BLEND)
    paint('land', palette.contourColor, 0.12, 0.26)

    // From here on the layers are translucent. Ridges still hide them, but they write no depth and
    // so don't cut holes into each other.
    gl.depthMask(false)
    gl.enable(gl.BLEND)
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA)
    // The palette gives the alpha at both ends of the range, and the shader blends between them by
    // the strength of each vertex.
    const lineAlpha = lift > 0.5 ? palette.contourAlpha : palette.contourFlatAlpha
    paint('grid', palette.gridColor, 0, palette.gridOpacity)
    paint('rings', palette.contourColor, lineAlpha(0), lineAlpha(1))
    // No ridge hides a dot: whatever can be picked can be seen.
    gl.disable(gl.DEPTH_TEST)
    // Many dots are drawn fainter: 0.9 for 10,000 and 0.45 for 40,000. Below 5,625 the cap of 1.2
    // holds, also for none at all, where the quotient is Infinity.
    paint('dots', palette.pointColor, 0, Math.min(1.2, 90 / Math.sqrt(model.pts.length)))
  }

  // A context can be lost at any time, when the computer wakes up for instance. It comes back empty.
  const listening = new AbortController()
  // Without preventDefault the browser would not restore the context.
  canvas.addEventListener('webglcontextlost', (event) => event.preventDefault(), listening)
  canvas.addEventListener(
    'webglcontextrestored',
    () => {
      // Programs and buffers are gone with the old context. The closures read this variable at
      // each call, so they find the new layers.
      layers = upload()
      draw()
    },
    listening,
  )

  return {
    canvas,
    draw,
    adoptAlphas: () => layers.dots.setStrengths(scene.alphas),
    dispose() {
      // Comes before the context is given up, so that this loss is neither held open for a restore
      // nor followed by a redraw.
      listening.abort()
      gl.getExtension('WEBGL_lose_context')?.loseContext()
    },
  }
}
