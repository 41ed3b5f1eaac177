import { expect, test } from 'vitest'
import { openMemoryDesktop } from './memory'

const open = (role: 'main' | 'pinned-memo') =>
  openMemoryDesktop().createWindow({ role, title: 'kovra', bounds: {}, background: '#ffffff' })

test('a hidden window is known as hidden at once, and its listeners hear it after the call', async () => {
  const window = open('main')
  const heard: boolean[] = []
  window.on('state', ({ state, previous }) => heard.push(previous.isVisible, state.isVisible))
  window.show()
  window.hide()
  expect(window.state.isVisible).toBe(false)
  expect(heard).toEqual([])
  await Promise.resolve()
  expect(heard).toEqual([false, true, true, false])
})

test('a page may use only the channels of its window', async () => {
  const main = open('main')
  const pinned = open('pinned-memo')
  const heard: string[] = []
  for (const window of [main, pinned])
    window.on('message', ({ channel, answer }) => {
      heard.push(`${window.role} ${channel}`)
      answer?.('yes')
    })
  main.command('restartApp')
  pinned.command('restartApp')
  pinned.command('no such channel')
  expect(heard).toEqual(['main restartApp'])
  await expect(main.request('getAppStartup')).resolves.toBe('yes')
  await expect(pinned.request('getAppStartup')).rejects.toThrow('no answer')
})

test('a closed window takes no more orders', async () => {
  const window = open('main')
  let closings = 0
  window.on('closed', () => closings++)
  window.destroy()
  window.show()
  window.destroy()
  await Promise.resolve()
  expect([window.isClosed, window.state.isVisible, closings]).toEqual([true, false, 1])
})
