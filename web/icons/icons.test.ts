// @vitest-environment jsdom
import { createApp, h } from 'vue'
import { expect, test, vi } from 'vitest'
import { registerIconSet, SvgIcon } from './index'
import { iconNames } from './registerIconSet'
import { spriteSymbol } from './spriteSymbol'

test('an icon file becomes a symbol whose inner ids are its own', () => {
  const file =
    '<svg width="28" height="28" viewBox="8 8 16 16" fill="none" xmlns="http://www.w3.org/2000/svg">' +
    '<g clip-path="url(#a)"><path fill="url(#b)" d="M0 0"/></g>' +
    '<defs><clipPath id="a"><path d="M0 0"/></clipPath><linearGradient id="b"/></defs></svg>'
  expect(spriteSymbol('live-Photo', file)).toEqual({
    id: 'icon-live-Photo',
    use: 'icon-live-Photo-usage',
    viewBox: '8 8 16 16',
    content:
      '<symbol viewBox="8 8 16 16" fill="none" xmlns="http://www.w3.org/2000/svg" id="icon-live-Photo">' +
      '<g clip-path="url(#icon-live-Photo_a)"><path fill="url(#icon-live-Photo_b)" d="M0 0"/></g>' +
      '<defs><clipPath id="icon-live-Photo_a"><path d="M0 0"/></clipPath>' +
      '<linearGradient id="icon-live-Photo_b"/></defs></symbol>',
  })
})

test('every icon of the folder stands once in the page', async () => {
  await registerIconSet()
  const ids = [...document.querySelectorAll('symbol')].map(({ id }) => id)
  expect(ids.sort()).toEqual(iconNames.map((name) => `icon-${name}`).sort())
  expect(ids).toContain('icon-icon-link')
  expect(document.querySelectorAll('symbol:not([viewBox])')).toHaveLength(0)
})

test('every icon that a view names is there', () => {
  const views = import.meta.glob<string>(['../**/*.{vue,ts}', '!../**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  })
  const NAMED = /[\s{](?:icon|icon-class)="([\w-]+)"|\b(?:icon|iconClass): '([\w-]+)'|#icon-([\w-]+)/g
  const missing = Object.entries(views).flatMap(([file, text]) =>
    [...text.matchAll(NAMED)]
      .map(([, attribute, value, reference]) => attribute ?? value ?? reference!)
      .filter((name) => !iconNames.includes(name))
      .map((name) => `${file}: ${name}`),
  )
  expect(missing).toEqual([])
})

function draw(props: object) {
  const onClick = vi.fn()
  const place = document.createElement('div')
  createApp({ render: () => h(SvgIcon, { iconClass: 'xmark', onClick, ...props }) }).mount(place)
  const root = place.firstElementChild as HTMLElement
  root.dispatchEvent(new MouseEvent('click'))
  return { root, icon: place.querySelector('svg')!, clicks: onClick.mock.calls.length }
}

test.each([
  ['a number means pixels', { size: 16 }, '16px'],
  ['so does a text of digits', { size: '16' }, '16px'],
  ['any other text stands as it is', { size: '1.2em' }, '1.2em'],
  ['no size leaves it to the style rules', {}, ''],
])('size of an icon: %s', (_, props, width) => {
  expect(draw(props).icon.style.width).toBe(width)
})

test('an icon reports one click, a disabled one none; in a square the square takes it', () => {
  expect(draw({}).clicks).toBe(1)
  expect(draw({ disabled: true }).clicks).toBe(0)
  const inSquare = draw({ bgSize: 24, className: 'close' })
  expect(inSquare.root.className).toBe('svg-icon-wrapper close-wrapper')
  expect(inSquare.root.style.width).toBe('24px')
  expect(inSquare.clicks).toBe(1)
  expect([...draw({ className: { active: true, big: false } }).icon.classList]).toEqual([
    'svg-icon',
    'active',
  ])
})
