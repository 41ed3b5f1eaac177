// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { protectText } from './protectedText'

test('keys change the text that has the focus, never one behind a menu', () => {
  protectText()
  document.body.innerHTML = '<div contenteditable="true" tabindex="0"><p>memo</p></div><button>menu</button>'
  const typed = () =>
    document.querySelector('p')!.dispatchEvent(new Event('beforeinput', { bubbles: true, cancelable: true }))
  document.querySelector('div')!.focus()
  expect(typed()).toBe(true)
  document.querySelector('button')!.focus()
  expect(typed()).toBe(false)
})
