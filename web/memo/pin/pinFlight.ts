/** Shows where a memo goes that loses its pin: a copy of its card flies into the basket's ball. */
import { nextTick } from 'vue'
import { clamp } from '@common/numbers'
import { animate, prefersReducedMotion } from '@web/services'

const FLIGHT_MS = 400
const SETTLE_MS = 320
const FADE_MS = 160
const PULSE_MS = 300
/** Just below the ball. */
const FLIGHT_LAYER = 899

/** The card of a memo, unless it is scrolled away or something lies over it. */
function cardOnScreen(slug: string): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>('.memo[data-slug]')].find((card) => {
    if (card.dataset.slug !== slug) return false
    const { left, top, width, height, bottom } = card.getBoundingClientRect()
    if (!width || bottom <= 0 || top >= innerHeight) return false
    const y = clamp(top + Math.min(height / 2, 24), 0, innerHeight - 1)
    return card.contains(document.elementFromPoint(left + width / 2, y))
  })
}

/** The copy stands in two layers: each moves it along one axis, at a pace of its own, which makes a curve. */
function layCopyOver(card: HTMLElement) {
  const box = card.getBoundingClientRect()
  const outer = Object.assign(document.createElement('div'), { className: 'memo-pin-flight', inert: true })
  const inner = outer.appendChild(document.createElement('div'))
  const copy = inner.appendChild(card.cloneNode(true) as HTMLElement)
  copy.removeAttribute('data-slug')
  copy.classList.remove('memo')
  outer.style.cssText = `position: fixed; z-index: ${FLIGHT_LAYER}; pointer-events: none;
    left: ${box.left}px; top: ${box.top}px; width: ${box.width}px; height: ${box.height}px`
  inner.style.height = '100%'
  copy.style.cssText = 'height: 100%; margin: 0; overflow: hidden'
  document.body.append(outer)
  return { box, outer, inner, copy }
}

function fly({ box, outer, inner, copy }: ReturnType<typeof layCopyOver>, ball: DOMRect) {
  const x = ball.left + ball.width / 2 - (box.left + box.width / 2)
  const y = ball.top + ball.height / 2 - (box.top + box.height / 2)
  const scale = Math.max(0.04, ball.width / box.width)
  const timing = (curve: string) =>
    ({ duration: FLIGHT_MS, easing: `cubic-bezier(${curve})`, fill: 'forwards' }) as const
  const shrinking = [
    { transform: 'scale(1)', opacity: 1, borderRadius: '8px' },
    { transform: `scale(${Math.max(3 * scale, 0.25)})`, opacity: 1, offset: 0.7 },
    { transform: `scale(${scale})`, opacity: 0, borderRadius: '24px' },
  ]
  return Promise.all([
    animate(outer, { transform: ['none', `translateX(${x}px)`] }, timing('0.5, 0, 0.75, 0.7')),
    animate(inner, { transform: ['none', `translateY(${y}px)`] }, timing('0.25, 0.6, 0.45, 1')),
    animate(copy, shrinking, timing('0.4, 0, 0.6, 1')),
  ])
}

const drawn = () => nextTick().then(() => new Promise(requestAnimationFrame))

/** Call it while the lists still show the cards as they were; then `play` or `cancel` it. */
export function preparePinFlight(previousSlug: string, pinnedSlug: string) {
  const card = cardOnScreen(previousSlug)
  const flight = card && layCopyOver(card)
  const pinnedWas = cardOnScreen(pinnedSlug)?.getBoundingClientRect()
  const cancel = () => flight?.outer.remove()

  /** The lists are read anew first, which takes some frames. */
  async function settle(was: DOMRect) {
    for (const end = performance.now() + FLIGHT_MS; performance.now() < end; await drawn()) {
      const pinned = cardOnScreen(pinnedSlug)
      const way = was.top - (pinned?.getBoundingClientRect().top ?? was.top)
      if (Math.abs(way) < 1) continue
      const timing = { duration: SETTLE_MS, easing: 'cubic-bezier(0.2, 0.9, 0.25, 1.08)' }
      if (pinned) void animate(pinned, { transform: [`translateY(${way}px)`, 'none'] }, timing)
      return
    }
  }

  async function play() {
    if (!flight && !pinnedWas && !document.querySelector('[data-memo-float-ball]')) return
    await drawn()
    const mayMove = !prefersReducedMotion()
    const ball = mayMove ? document.querySelector('[data-memo-float-ball]') : null
    if (mayMove && pinnedWas) void settle(pinnedWas)
    if (flight) {
      const fading = { opacity: [1, 0], scale: [1, 0.96] }
      if (ball) await fly(flight, ball.getBoundingClientRect())
      else await animate(flight.copy, fading, { duration: FADE_MS, easing: 'ease-out' })
    }
    if (ball) void animate(ball, { scale: [1, 1.14, 0.97, 1] }, { duration: PULSE_MS, easing: 'ease-out' })
  }

  return { cancel, play: () => void play().finally(cancel) }
}
