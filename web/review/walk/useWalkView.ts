/**
 * What is seen of a walk at this moment: where each node is, and where the camera. Whenever the layout changes, all
 * glide from where they are to their new places. The camera follows one node until the user moves it by hand.
 *
 * Nodes report their heights through one observer, so nothing is measured while they move.
 */
import {
  computed,
  type Directive,
  onMounted,
  onScopeDispose,
  type ShallowRef,
  shallowReactive,
  shallowRef,
  watch,
} from 'vue'
import { clamp } from '@common/numbers'
import { useWindowWidth, prefersReducedMotion } from '@web/services'
import { type Box, layOut, NARROW, type Point, WIDE } from './walkLayout'
import type { WalkNode, WalkTree } from './walkTree'

export interface Camera extends Point {
  scale: number
}

const GLIDE_MS = 400
const SMALLEST_SCALE = 0.3
const LARGEST_SCALE = 2
/** Stays free between the nodes and the window's edge. */
const EDGE = 12
/** Stands in until a node has been drawn. */
const USUAL_HEIGHT = 132

const ease = (t: number) => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2)
const mix = (from: number, to: number, part: number) => from + (to - from) * part
const between = (from: Point, to: Point, part: number) => ({
  x: mix(from.x, to.x, part),
  y: mix(from.y, to.y, part),
})

export function useWalkView(tree: WalkTree, area: Readonly<ShallowRef<HTMLElement | null>>) {
  const { isMobile } = useWindowWidth()
  const heights = shallowReactive(new Map<WalkNode, number>())
  const areaSize = shallowRef({ width: innerWidth, height: innerHeight })
  const targets = computed(() =>
    layOut(tree, isMobile.value ? NARROW : WIDE, (node) => heights.get(node) ?? USUAL_HEIGHT),
  )

  const followed = shallowRef<{ node: WalkNode; scale: number } | null>({ node: tree.root, scale: 1 })
  const cameraTarget = computed((): Camera | null => {
    const box = followed.value && targets.value.get(followed.value.node)
    if (!box) return null
    const { node, scale } = followed.value!
    const { width, height } = areaSize.value
    const x = width / 2 - (box.x + box.width / 2) * scale
    // A narrow window moves the node out of the middle, as far as that shows more of its related memos.
    const [child] = tree.childrenOf(node)
    const next = (child && targets.value.get(child)) ?? box
    const hidden = x + (next.x + next.width) * scale + EDGE - width
    return {
      x: x - clamp(hidden, 0, Math.max(x + box.x * scale - EDGE, 0)),
      y: height / 2 - (box.y + box.height / 2) * scale,
      scale,
    }
  })

  const camera = shallowRef(cameraTarget.value!)
  const boxes = shallowRef(new Map<WalkNode, Box>())
  let frame = 0

  function glide() {
    cancelAnimationFrame(frame)
    const [before, cameraBefore, begin] = [boxes.value, camera.value, performance.now()]
    const isStill = prefersReducedMotion()
    // A node that was not seen flies out of its parent.
    const startOf = (node: WalkNode): Point =>
      before.get(node) ?? (node.parent ? startOf(node.parent) : { x: 0, y: 0 })
    function draw() {
      const time = isStill ? 1 : Math.min((performance.now() - begin) / GLIDE_MS, 1)
      const part = ease(time)
      boxes.value = new Map(
        Array.from(targets.value, ([node, box]) => [node, { ...box, ...between(startOf(node), box, part) }]),
      )
      const goal = cameraTarget.value
      if (goal)
        camera.value = {
          ...between(cameraBefore, goal, part),
          scale: mix(cameraBefore.scale, goal.scale, part),
        }
      if (time < 1) frame = requestAnimationFrame(draw)
    }
    draw()
  }
  watch([targets, cameraTarget], glide, { immediate: true })

  const nodeOfElement = new WeakMap<Element, WalkNode>()
  const observer = new ResizeObserver((entries) => {
    for (const { target, contentRect } of entries) {
      const node = nodeOfElement.get(target)
      if (node) heights.set(node, contentRect.height)
      else areaSize.value = { width: contentRect.width, height: contentRect.height }
    }
  })
  const vMeasured: Directive<HTMLElement, WalkNode> = {
    mounted(element, { value }) {
      nodeOfElement.set(element, value)
      observer.observe(element)
    },
    beforeUnmount: (element) => observer.unobserve(element),
  }
  onMounted(() => observer.observe(area.value!))
  onScopeDispose(() => {
    observer.disconnect()
    cancelAnimationFrame(frame)
  })

  function moveCamera(to: Camera) {
    followed.value = null
    camera.value = to
  }

  return {
    boxes,
    camera,
    vMeasured,
    follow: (node: WalkNode, scale = followed.value?.scale ?? camera.value.scale) =>
      void (followed.value = { node, scale }),
    panBy: (x: number, y: number) =>
      moveCamera({ ...camera.value, x: camera.value.x + x, y: camera.value.y + y }),
    /** What lies under the anchor, a point of the area, stays there. */
    zoomTo(wanted: number, anchor: Point = { x: areaSize.value.width / 2, y: areaSize.value.height / 2 }) {
      const scale = clamp(wanted, SMALLEST_SCALE, LARGEST_SCALE)
      moveCamera({ ...between(anchor, camera.value, scale / camera.value.scale), scale })
    },
  }
}

export type WalkView = ReturnType<typeof useWalkView>
