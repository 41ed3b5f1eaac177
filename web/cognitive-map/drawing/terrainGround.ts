/** The terrain in WebGL: four draw calls, whatever the number of memos. Only this file loads the 3D library. */
import {
  BufferAttribute,
  BufferGeometry,
  Camera,
  Color,
  DoubleSide,
  LinearSRGBColorSpace,
  LineSegments,
  Mesh,
  Points,
  Scene,
  ShaderMaterial,
  Vector2,
  Vector4,
  WebGLRenderer,
  type ShaderMaterialParameters,
} from 'three'
import { clamp } from '@common/numbers'
import { relativeHeight } from '../mapModel'
import type { Ground, MapScene } from './ground'
import { CELLS } from './heightField'

/** `Camera.project`, for every layer. Each vertex has one number of its own, its `strength`. */
const VERTEX_SHADER = `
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

const fragmentShader = (colour: string) => `
  uniform vec3 ink, paper;
  uniform vec2 range;
  uniform float lift;
  varying float own;
  void main() { gl_FragColor = ${colour}; }`
const LINE = 'vec4(ink, mix(range.x, range.y, own))'
const LAND = 'vec4(mix(paper, ink, own * mix(range.x, range.y, lift)), 1.)'
const DOT = 'vec4(ink, own * range.y * (1. - smoothstep(.25, .5, length(gl_PointCoord - .5))))'

/** The more dots there are, the finer each is. In pixels, at a zoom of 1. */
const dotSizeFor = (count: number) => clamp(13 / count ** 0.21, 1.1, 5)

function geometryOf(positions: ArrayLike<number>, strengths: ArrayLike<number>) {
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(Float32Array.from(positions), 3))
    .setAttribute('strength', new BufferAttribute(Float32Array.from(strengths), 1))
}

/** Lit from the north-west, as on a printed map. It lies a little below the lines, which it hides behind a ridge. */
function landOf({ field: { heights, left, top, cell, bandHeight }, model }: MapScene) {
  const [positions, light, triangles]: [number[], number[], number[]] = [[], [], []]
  heights.forEach((height, at) => {
    positions.push(left + (at % CELLS) * cell, top + Math.floor(at / CELLS) * cell, height - bandHeight * 0.8)
    const rise = (stride: number) => ((heights[at + stride] ?? 0) - (heights[at - stride] ?? 0)) / (2 * cell)
    const level = height / (bandHeight * (model.maxLevel + 1))
    light.push(level * (0.55 + 0.5 * Math.tanh(rise(1) * 1.1 + rise(CELLS) * 0.3)))
    if (heights[at + CELLS + 1]! + height > 0)
      triangles.push(at, at + 1, at + CELLS, at + 1, at + CELLS + 1, at + CELLS)
  })
  return geometryOf(positions, light).setIndex(triangles)
}

function ringsOf({ model, field }: MapScene) {
  const [positions, levels]: [number[], number[]] = [[], []]
  for (const { render_points, band } of model.contours)
    render_points.forEach((to, at) => {
      for (const { x, y } of [render_points.at(at - 1)!, to]) {
        positions.push(x, y, field.ringHeight(band))
        levels.push(relativeHeight(model, band))
      }
    })
  return geometryOf(positions, levels)
}

/** Small crosses that fade with their distance from the land. */
function gridOf({ field: { left, top, span } }: MapScene) {
  const [positions, strengths]: [number[], number[]] = [[], []]
  const [reach, step] = [30, span / 22]
  const arm = step / 12
  for (let column = -reach; column <= reach; column++)
    for (let row = -reach; row <= reach; row++) {
      const [x, y] = [left + span / 2 + column * step, top + span / 2 + row * step]
      positions.push(x - arm, y, 0, x + arm, y, 0, x, y - arm, 0, x, y + arm, 0)
      const strength = Math.max(0, 1 - (Math.hypot(column, row) / reach) ** 2)
      strengths.push(strength, strength, strength, strength)
    }
  return geometryOf(positions, strengths)
}

/** Throws where there is no WebGL. */
export function createTerrain3D(scene: MapScene): Ground {
  const { model, camera, field } = scene
  const renderer = new WebGLRenderer({ antialias: true })
  renderer.outputColorSpace = LinearSRGBColorSpace
  const shared = {
    centre: { value: new Vector2() },
    screen: { value: new Vector2() },
    angles: { value: new Vector4() },
    paper: { value: new Color() },
    scale: { value: 1 },
    eye: { value: 1 },
    lift: { value: 1 },
    dotSize: { value: 1 },
  }
  const materialOf = (
    colour: string,
    more: ShaderMaterialParameters = { transparent: true, depthWrite: false },
  ) =>
    new ShaderMaterial({
      vertexShader: VERTEX_SHADER,
      fragmentShader: fragmentShader(colour),
      uniforms: { ...shared, ink: { value: new Color() }, range: { value: new Vector2() } },
      ...more,
    })

  const places = model.pts.flatMap((point) => [point.x, point.y, field.heightAt(point)])
  const land = new Mesh(landOf(scene), materialOf(LAND, { side: DoubleSide }))
  const grid = new LineSegments(gridOf(scene), materialOf(LINE))
  const rings = new LineSegments(ringsOf(scene), materialOf(LINE))
  // No ridge hides a dot: whatever can be picked can be seen.
  const dots = new Points(
    geometryOf(places, scene.alphas),
    materialOf(DOT, { transparent: true, depthTest: false }),
  )
  const layers = [land, grid, rings, dots]
  layers.forEach((layer, renderOrder) => Object.assign(layer, { renderOrder, frustumCulled: false }))
  const [world, unusedEye] = [new Scene().add(...layers), new Camera()]

  function paint(
    { material: { uniforms } }: (typeof layers)[number],
    colour: string,
    from: number,
    to: number,
  ) {
    const [ink, range] = [uniforms.ink!.value as Color, uniforms.range!.value as Vector2]
    ink.setStyle(colour, LinearSRGBColorSpace)
    range.set(from, to)
  }

  let size = ''
  function draw() {
    const { palette } = scene
    const { lens, width, height, lift } = camera
    const wanted = [width, height, devicePixelRatio].join()
    if (size !== wanted) renderer.setDrawingBufferSize(width, height, devicePixelRatio)
    size = wanted
    shared.centre.value.set(camera.centre.x, camera.centre.y)
    shared.screen.value.set(width, height)
    shared.angles.value.set(lens.turnCos, lens.turnSin, lens.tiltCos, lens.tiltSin)
    shared.scale.value = lens.scale
    shared.eye.value = lens.distance
    // A trace of height keeps the lines of the flat map above its land.
    shared.lift.value = Math.max(lift, 0.005)
    shared.dotSize.value = dotSizeFor(model.pts.length) * Math.sqrt(camera.zoom) * devicePixelRatio
    renderer.setClearColor(shared.paper.value.setStyle(palette.fallbackBackground, LinearSRGBColorSpace))
    const lineAlpha = lift > 0.5 ? palette.contourAlpha : palette.contourFlatAlpha
    paint(land, palette.contourColor, 0.12, 0.26)
    paint(grid, palette.gridColor, 0, palette.gridOpacity)
    paint(rings, palette.contourColor, lineAlpha(0), lineAlpha(1))
    paint(dots, palette.pointColor, 0, Math.min(1.2, 90 / Math.sqrt(model.pts.length)))
    renderer.render(world, unusedEye)
  }
  renderer.domElement.addEventListener('webglcontextrestored', draw)

  return {
    canvas: renderer.domElement,
    draw,
    adoptAlphas() {
      const strengths = dots.geometry.getAttribute('strength') as BufferAttribute
      strengths.set(scene.alphas).needsUpdate = true
    },
    dispose() {
      for (const { geometry, material } of layers) {
        geometry.dispose()
        material.dispose()
      }
      renderer.domElement.removeEventListener('webglcontextrestored', draw)
      renderer.dispose()
      renderer.forceContextLoss()
    },
  }
}
