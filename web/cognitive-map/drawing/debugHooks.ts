/** Functions on the window with which a developer looks into the view without WebGL. */
import { pageStorage } from '@web/store'
import type { MapScene } from './ground'
import type { RenderMetrics } from './renderMetrics'

const RENDERER_KEY = 'device:cognitiveMap_rendererMode'

/** Those of the open map. The hooks below outlive it, and must not keep it in memory. */
let metrics: RenderMetrics | null = null

/**
 * Hands the record back, so that a hook can log and answer in one expression.
 */
function logged<Fields extends object>(name: string, record: Fields): Fields {
  console.info(`[CognitiveMap][${name}]`, record)
  return record
}

/**
 * These read the metrics at the time of the call, not of the installation, so one set serves
 * whichever map is open. With none open, the status answers null.
 */
const lastingHooks = {
  __kovraCognitiveMapRenderBenchmark(durationMs?: number, mode?: string) {
    metrics?.runRenderBenchmark(durationMs, mode)
    return { running: true, durationMs, mode: mode || 'full' }
  },
  __kovraCognitiveMapRendererStatus: () =>
    metrics &&
    logged('renderer_status', {
      requestedRendererMode: metrics.modes.rendererMode,
      activeRendererMode: metrics.modes.activeRendererMode,
    }),
  // Any value but 'canvas', even none, means 'webgl'. The choice is stored too, so it can be made
  // while no map is open.
  __kovraCognitiveMapRenderer(wanted?: string) {
    const mode = wanted === 'canvas' ? 'canvas' : 'webgl'
    if (metrics) metrics.modes.rendererMode = mode
    pageStorage.set(RENDERER_KEY, mode)
    return logged('renderer', { mode, note: 'reopen sheet to apply' }).mode
  },
}

/**
 * Installs both groups of hooks for one map. Those about layers close over its scene and have to
 * go when the signal aborts; the lasting ones stay and lose only their metrics.
 */
export function installDebugHooks(
  view: { scene: MapScene; metrics: RenderMetrics; container: HTMLElement; redraw(): void },
  signal: AbortSignal,
): void {
  const { scene, container } = view
  const layerHooks = {
    // The default is worked out at each call, so a call without an argument toggles the marks.
    __kovraCognitiveMapLayerDebug(isOn = !scene.showsOrigin) {
      scene.showsOrigin = Boolean(isOn)
      view.redraw()
      return scene.showsOrigin
    },
    __kovraCognitiveMapLayerMetrics: () =>
      logged('layer-metrics', {
        view: scene.camera.centre,
        scale: scene.camera.lens.scale / scene.model.SPREAD,
        origin: scene.camera.project({ x: 0, y: 0 }),
        boxes: [container, ...container.children].map((layer) => layer.getBoundingClientRect()),
      }),
  }
  metrics = view.metrics
  Object.assign(window, lastingHooks, layerHooks)
  signal.addEventListener('abort', () => {
    metrics = null
    for (const name of Object.keys(layerHooks)) Reflect.deleteProperty(window, name)
  })
}
