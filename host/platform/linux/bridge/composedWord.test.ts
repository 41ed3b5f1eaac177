// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { keepComposedWord } from './composedWord'

test('a word that a click breaks off is written once, also if the input method hands it over late, and none that was given up', () => {
  vi.useFakeTimers()
  let text = ''
  // A word that the module inserts lands in the same text as one that the input method hands over,
  // so a word written twice would show.
  document.execCommand = (_name, _shows, word) => !!(text += word)
  keepComposedWord()
  const compose = (data: string) => window.dispatchEvent(new CompositionEvent('compositionupdate', { data }))
  const end = (data = '') => window.dispatchEvent(new CompositionEvent('compositionend', { data }))
  const click = () => window.dispatchEvent(new Event('pointerdown'))
  const letGo = (key: string) => () => window.dispatchEvent(new KeyboardEvent('keyup', { key }))
  // dispatchEvent answers false when a listener has prevented the event, and then nothing is
  // written, as in a browser. The compositionend that follows carries the word, which clears what
  // was held for a click.
  const handOver = (data: string) => {
    const event = new InputEvent('beforeinput', {
      data,
      inputType: 'insertFromComposition',
      cancelable: true,
    })
    if (window.dispatchEvent(event)) text += data
    end(data)
  }
  const written = (...steps: (() => void)[]) => {
    text = ''
    for (const step of steps) step()
    return text
  }

  // As the input methods of Chinese, Korean and Vietnamese, and fcitx, were seen to do it.
  expect(written(() => compose('你好'), end, end, click, click)).toBe('你好')
  // The click has already written the word, so the late handover of the same word is stopped.
  expect(
    written(
      () => compose('글'),
      end,
      click,
      () => handOver('글'),
    ),
  ).toBe('글')
  // Here the handover comes first and passes, and the click finds nothing left to insert.
  expect(
    written(
      () => compose('글'),
      end,
      () => handOver('글'),
      click,
    ),
  ).toBe('글')
  expect(
    written(
      () => compose('xie'),
      () => handOver('xie'),
      click,
    ),
  ).toBe('xie')
  expect(written(() => compose('你好'), end, letGo('Escape'), click)).toBe('')
  // The last letter's key is heard late on a busy machine.
  expect(written(() => compose('你好'), end, letGo('o'), click)).toBe('你好')
  // 1000 ms is past the 300 ms in which a click still counts as the one that broke the word off.
  expect(
    written(
      () => compose('苹果'),
      end,
      () => vi.advanceTimersByTime(1000),
      click,
    ),
  ).toBe('')
})
