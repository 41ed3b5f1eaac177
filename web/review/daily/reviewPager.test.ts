import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createReviewPager } from './reviewPager'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function pager({ hasSlept = false } = {}) {
  const moves: number[] = []
  const { flip, handleWheel } = createReviewPager((by) => moves.push(by) > 0)
  function turn(deltaX: number, deltaY = 0, times = 1) {
    for (let turned = 0; turned < times; turned++) {
      const timeStamp = hasSlept ? 0 : Date.now()
      handleWheel({ deltaX, deltaY, shiftKey: false, timeStamp, preventDefault() {} })
      vi.advanceTimersByTime(20)
    }
  }
  return { moves, flip, turn }
}

test('five quick presses flip twice', () => {
  const { moves, flip } = pager()
  for (let press = 0; press < 5; press++) flip(1)
  expect(moves).toEqual([1])
  vi.runAllTimers()
  expect(moves).toEqual([1, 1])
})

test('a long swipe flips once, a tremor at its end not at all, and turning round flips back', () => {
  const { moves, turn } = pager()
  turn(0, 200, 3)
  turn(30, 0, 40)
  turn(-5)
  turn(30, 0, 10)
  expect(moves).toEqual([1])
  turn(-30, 0, 3)
  expect(moves).toEqual([1, -1])
  vi.runAllTimers()
  turn(-90)
  expect(moves).toEqual([1, -1, -1])
})

test('each swipe flips, also once the computer has slept', () => {
  const { moves, turn } = pager({ hasSlept: true })
  turn(30, 0, 40)
  vi.runAllTimers()
  vi.advanceTimersByTime(200)
  turn(30, 0, 40)
  expect(moves).toEqual([1, 1])
})
