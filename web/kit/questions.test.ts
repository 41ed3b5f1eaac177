// @vitest-environment jsdom
import { defineComponent, nextTick } from 'vue'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { dialogService } from './dialog/dialogService'
import { $alert, $confirm } from './message-box/confirmAndAlert'
import { messageBoxConfirm, messageBoxPrompt } from './message-box/messageBox'

/**
 * Finds a button by its visible text or, for one that shows none, by its label. The text is
 * trimmed and must match in full.
 */
const button = (text: string) =>
  [...document.querySelectorAll<HTMLButtonElement>('button')].find(
    (found) => found.textContent?.trim() === text || found.getAttribute('aria-label') === text,
  )!
const click = async (text: string) => {
  await nextTick()
  button(text).click()
}
const pressEscape = async () => {
  await nextTick()
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
}
/**
 * Setting the value by script fires no event, so one is sent by hand. The tick after it lets the
 * buttons be drawn anew before a test reads whether they are disabled.
 */
const type = async (text: string) => {
  await nextTick()
  const input = document.querySelector('input')!
  input.value = text
  input.dispatchEvent(new Event('input'))
  await nextTick()
}

// The service ends its own dialogs first, while their elements still exist. Emptying the body then
// takes away message boxes that were left unanswered.
afterEach(() => {
  dialogService.destroyAll()
  document.body.innerHTML = ''
})

describe('the message box', () => {
  test.each([
    ['确定', true, 'confirm'],
    ['取消', false, 'cancel'],
    ['关闭', false, 'close'],
  ])('%s answers %o, or the name of the action', async (label, value, action) => {
    const plain = messageBoxConfirm('?')
    await click(label)
    expect(await plain).toBe(value)
    // The first box is still fading out here, for 200 ms. Asking again removes it at once, so the
    // click cannot land on its button.
    const named = messageBoxConfirm('?', { returnAction: true })
    await click(label)
    expect(await named).toBe(action)
  })

  test('a new text can be saved as it was typed, the old one and blanks cannot', async () => {
    const answer = messageBoxPrompt('', { inputValue: '读书' })
    // Only the last text passes: its trailing blank makes it differ from the old name, and it
    // comes back with that blank, untrimmed.
    for (const [text, isRefused] of [
      ['读书', true],
      ['  ', true],
      ['读书 ', false],
    ] as const) {
      await type(text)
      expect(button('保存').disabled).toBe(isRefused)
    }
    await click('保存')
    expect(await answer).toBe('读书 ')
  })

  test('a second question takes the place of the first', async () => {
    const first = vi.fn()
    // This promise never settles once the second question replaces it. Awaiting it would hang the
    // test, so a spy watches it instead.
    void messageBoxConfirm('一').then(first)
    await nextTick()
    const second = messageBoxConfirm('二')
    await nextTick()
    expect(document.querySelectorAll('.message-box')).toHaveLength(1)
    await click('确定')
    expect(await second).toBe(true)
    expect(first).not.toHaveBeenCalled()
  })

  test('what stands in the message may hold the confirm button back', async () => {
    // It emits while it is being drawn and shows nothing. The box therefore learns of the flag in
    // the middle of its own drawing, and the second tick below leaves time for the button to
    // follow.
    const Choice = defineComponent({
      emits: ['confirm-disabled'],
      setup:
        (_, { emit }) =>
        () =>
          emit('confirm-disabled', true),
    })
    void messageBoxConfirm('', { messageComponent: Choice })
    await nextTick()
    await nextTick()
    expect(button('确定').disabled).toBe(true)
  })

  test('$confirm and $alert reject with the name of what declined them', async () => {
    const callback = vi.fn()
    // The title may be given as a string with the options behind it. The class for the button is
    // passed on under the name that the message box knows.
    const question = $confirm('?', '标题', { callback, confirmButtonClass: 'red' })
    await nextTick()
    expect(document.querySelector('.message-box-title')?.textContent).toBe('标题')
    expect(button('确定').className).toContain('red')
    await click('取消')
    await expect(question).rejects.toBe('cancel')
    expect(callback).toHaveBeenCalledWith('cancel')

    const notice = $alert('!')
    // Escape counts as "close" and not as "cancel", even for a notice that has only one button.
    await pressEscape()
    await expect(notice).rejects.toBe('close')
  })
})

describe('the dialog service', () => {
  test('confirm is true for its button alone; show rejects when it is dismissed', async () => {
    // Both are taken off the service and called alone, so they must not depend on `this`.
    const { confirm, show } = dialogService
    const agreed = confirm('?')
    await click('确定')
    expect(await agreed).toBe(true)
    const dismissed = confirm('?')
    await pressEscape()
    expect(await dismissed).toBe(false)
    // The same Escape that makes confirm answer false makes show reject with an error, so callers
    // of show need a catch.
    const shown = show({ title: '?' })
    await pressEscape()
    await expect(shown).rejects.toThrow('Dialog closed')
  })

  test('buttons of the caller answer with their action; one may stay, one may refuse', async () => {
    const later = { text: '以后', action: 'later' }
    // The handler that returns false keeps the dialog open and the promise pending, which is why a
    // second button can still answer. The index counts from 0.
    const answer = dialogService.show({ buttons: [{ text: '不行', onClick: () => false }, later] })
    await click('不行')
    await click('以后')
    expect(await answer).toMatchObject({ action: 'later', button: later, index: 1 })

    // With `resolve: false` the press does settle the question, as false, but the dialog stays in
    // the page.
    const kept = dialogService.confirm({ buttons: [{ text: '试听', resolve: false }] })
    await click('试听')
    expect(await kept).toBe(false)
    // The dialog answered before may still be on its way out, so this waits until one is left and
    // then checks that it is the kept one.
    await vi.waitFor(() => expect(document.querySelectorAll('.dialog-container')).toHaveLength(1))
    expect(button('试听')).toBeTruthy()
  })

  test('prompt answers what was typed, by Enter too', async () => {
    const answer = dialogService.prompt({ title: '名字', defaultValue: '旧' })
    await type('新')
    // The event does not bubble, so it has to be sent to the field itself. The answer is an object
    // with action and value, where messageBoxPrompt gives the bare text.
    document.querySelector('input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
    expect(await answer).toEqual({ action: 'confirm', value: '新' })
  })

  test('nobody leaves a loading dialog before it is closed', async () => {
    // Neither Escape nor the backdrop ends it; the handle returned here is what does. The element
    // leaves the page a little later, hence the wait at the end.
    const { close } = dialogService.loading('正在导出')
    await pressEscape()
    document.querySelector<HTMLElement>('.dialog-backdrop')!.click()
    await nextTick()
    expect(document.querySelector('.dialog-loading-content')?.textContent).toBe('正在导出')
    close()
    await vi.waitFor(() => expect(document.querySelector('.dialog-container')).toBeNull())
  })
})
