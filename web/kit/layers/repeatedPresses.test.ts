// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest'
import { protectFromRepeatedPresses } from './repeatedPresses'
import { openSurface } from './surfaceStack'

protectFromRepeatedPresses()

let pressed: string[]
beforeEach(() => {
  pressed = []
  document.body.innerHTML = '<button>settings</button><button>delete</button>'
  for (const button of document.querySelectorAll('button'))
    for (const event of ['click', 'dblclick', 'keydown'])
      button.addEventListener(event, () => pressed.push(button.textContent))
})

const button = (name: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)!
const click = (name: string, detail: number, type = 'click') =>
  button(name).dispatchEvent(new MouseEvent(type, { bubbles: true, detail }))
const open = () => {
  const element = document.body.appendChild(document.createElement('div'))
  return openSurface({ element, zIndex: () => 1, onEscape: () => {}, focus: 'stays' })
}

test('the second half of a double click presses nothing that came or went with the first half', () => {
  click('settings', 1)
  const close = open()
  click('settings', 2)
  click('delete', 2)
  click('delete', 2, 'dblclick')
  expect(pressed).toEqual(['settings'])
  const down = new MouseEvent('mousedown', { bubbles: true, cancelable: true, detail: 2 })
  button('delete').dispatchEvent(down)
  expect(down.defaultPrevented).toBe(true)

  click('delete', 1)
  close()
  click('settings', 2)
  // Where the first click closed a menu on its way, the double click still is one.
  click('delete', 2, 'dblclick')
  expect(pressed).toEqual(['settings', 'delete', 'delete'])
})

test('the second half presses no button that has turned into another', () => {
  const send = button('settings')
  click('settings', 1)
  send.textContent = 'stop'
  click('stop', 2)
  click('stop', 1)
  expect(pressed).toEqual(['settings', 'stop'])
})

test('a double click takes one row out of a list, not the next one too; more clicks take more', () => {
  document.body.innerHTML = '<ul><li><button>first</button></li><li><button>second</button></li></ul>'
  for (const row of document.querySelectorAll('li')) row.onclick = () => row.remove()
  click('first', 1)
  click('second', 2)
  expect(document.querySelector('ul')!.textContent).toBe('second')
  click('second', 3)
  expect(document.querySelector('ul')!.textContent).toBe('')
})

test('a held key presses only what had the focus when it went down', () => {
  const hold = (name: string, key: string, repeat: boolean) =>
    button(name).dispatchEvent(new KeyboardEvent('keydown', { key, repeat, bubbles: true }))
  hold('settings', 'Enter', false)
  hold('settings', 'Enter', true)
  hold('delete', 'Enter', true)
  hold('delete', 'ArrowDown', true)
  expect(pressed).toEqual(['settings', 'settings', 'delete'])
})
