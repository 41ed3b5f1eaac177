// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import AgentAvatar from './AgentAvatar.vue'
import { BODIES } from './artwork'
import { createAvatar, type AvatarOptions } from './avatarEngine'

// This page measures no paths: each is a circle, of a size of its own.
Object.assign(SVGElement.prototype, {
  // With a length of 2π, a distance along the path equals an angle in radians, so sampling the
  // whole length goes round the circle once.
  getTotalLength: () => 2 * Math.PI,
  getPointAtLength(this: Element, angle: number) {
    // A path text of 50 characters gives a radius of 5, so shapes with texts of different length
    // can be told apart by their outlines.
    const radius = this.getAttribute('d')!.length / 10
    return { x: 20 + radius * Math.cos(angle), y: 20 + radius * Math.sin(angle) }
  },
})

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Registers destroy at once, so that a failed assertion leaves no listeners or frames to the next
 * test.
 */
function openAvatar(options?: AvatarOptions) {
  const avatar = createAvatar(document.body, options)
  onTestFinished(() => avatar.destroy())
  // The body is inserted just before the dot, the last attachment, so these two end the root's own
  // paths. The white features sit in a nested group and aren't matched.
  const [body, dot] = [...avatar.element.querySelectorAll(':scope > g > path')].slice(-2) as [
    Element,
    Element,
  ]
  return { avatar, body, dot, leftEye: avatar.element.querySelector('g g path')! }
}

test('a morph that is interrupted goes on from the shape it has reached, and ends in the exact one', () => {
  const { avatar, body, dot } = openAvatar()
  // Skips the leading M and reads the x of the outline's first point.
  const firstX = () => parseFloat(body.getAttribute('d')!.slice(1))
  avatar.setState('thinking')
  vi.advanceTimersByTime(144)
  const reached = firstX()
  expect(dot.getAttribute('display')).toBeNull()
  avatar.setState('speaking')
  vi.advanceTimersToNextFrame()
  // One frame after the change the point may have moved by less than 0.05; a restart from either
  // state's full shape would show as a jump.
  expect(firstX()).toBeCloseTo(reached, 1)
  vi.advanceTimersByTime(300)
  // The final text is the artwork's own, not an outline rebuilt from sampled points.
  expect([body.getAttribute('d'), dot.getAttribute('display')]).toEqual([BODIES.keyboard, 'none'])
})

test('the eyes follow the pointer, and an avatar at rest writes nothing', () => {
  const { avatar, leftEye } = openAvatar()
  // jsdom does no layout, so the box is supplied. At 40 by 40 one pixel equals one unit of the
  // drawing, and the pointer at (500, 20) lies straight to the right of the centre.
  avatar.element.getBoundingClientRect = () => new DOMRect(0, 0, 40, 40)
  window.dispatchEvent(new MouseEvent('pointermove', { clientX: 500, clientY: 20 }))
  vi.advanceTimersByTime(1200)
  expect(leftEye.getAttribute('transform')).toMatch(/^translate\(15\.600 18\.500\)/)
  document.documentElement.dispatchEvent(new MouseEvent('pointerleave'))
  avatar.pulse('nod')
  vi.advanceTimersByTime(1000)
  // Once the gaze is back and the nod is over, the attribute is gone altogether, rather than left
  // with a transform that does nothing.
  expect(avatar.element.querySelector('[transform]')).toBeNull()

  const writes = new MutationObserver(() => {})
  writes.observe(avatar.element, { attributes: true, subtree: true })
  vi.advanceTimersByTime(200)
  // The callback can't run before this synchronous test ends, so the records are taken by hand.
  expect(writes.takeRecords()).toEqual([])
})

test('between two blinks no frame is asked for, until the pointer moves', () => {
  const { avatar } = openAvatar()
  avatar.element.getBoundingClientRect = () => new DOMRect(0, 0, 40, 40)
  // The spy comes after the constructor's own request, so the 0 below means that the first frame
  // asked for no other.
  const frames = vi.spyOn(globalThis, 'requestAnimationFrame')
  onTestFinished(() => frames.mockRestore())
  const framesIn = (ms: number) => {
    frames.mockClear()
    vi.advanceTimersByTime(ms)
    return frames.mock.calls.length
  }
  expect(framesIn(2000)).toBe(0)
  window.dispatchEvent(new MouseEvent('pointermove', { clientX: 500, clientY: 20 }))
  expect(framesIn(100)).toBeGreaterThan(2)
  expect(framesIn(3000)).toBeGreaterThan(10)
})

test('no frame is asked for without motion, out of view, or after the end', () => {
  const { avatar: still, body } = openAvatar({ motion: false, state: 'talking' })
  // 'talking' is accepted as another name for default2; an unknown name would have given
  // 'default'.
  expect(still.getState()).toBe('default2')
  still.setIdleEnabled(true)
  still.setState('searching')
  expect([body.getAttribute('d'), still.isIdleEnabled(), vi.getTimerCount()]).toEqual([BODIES.page, false, 0])
  // An inherited property name must not pass for a state. The constructor falls back on 'default',
  // whereas setState throws.
  expect(() => still.setState('toString')).toThrow('[kovra-avatar] unknown state: toString')

  const { avatar } = openAvatar()
  avatar.setPaused(true)
  expect(vi.getTimerCount()).toBe(0)
  avatar.destroy()
  // Resuming after destroy must not start the frames again.
  avatar.setPaused(false)
  expect(vi.getTimerCount()).toBe(0)
})

test('a click makes it smile for a moment, unless the answer moves on first', async () => {
  const state = ref('thinking')
  const app = createApp({ render: () => h(AgentAvatar, { state: state.value }) })
  const element = app.mount(document.createElement('div')).$el as HTMLElement
  // Waits for nextTick because Vue updates the attribute only after the current code has run.
  const shownAfter = async (act: () => unknown) => {
    act()
    await nextTick()
    return element.dataset.avatarState
  }
  expect(await shownAfter(() => element.click())).toBe('default3')
  expect(await shownAfter(() => vi.advanceTimersByTime(1400))).toBe('thinking')
  element.click()
  // The new state arrives during the second smile and ends it without waiting for the 1400 ms.
  expect(await shownAfter(() => (state.value = 'speaking'))).toBe('speaking')
  app.unmount()
  expect(vi.getTimerCount()).toBe(0)
})
