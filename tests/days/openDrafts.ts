/** Opens every unfinished text that a visible control leads to, as somebody does who looks for one. */
import { finishDraft } from './acts/cards'
import { openAgent, PLACES } from './acts/places'
import { LOOK_MS, PATIENCE_MS, type User } from './user'

/** More are begun in no day. */
const MOST_DRAFTS = 30

export async function openDrafts(user: User): Promise<string[]> {
  const read = async (selector: string) => (await user.find(selector))?.text ?? ''
  await show(user, 'home')
  const texts = [await read('.memo-list-editor .editor-text')]
  // An edit, or a note about a memo, waits behind a button on its card. Where there are both, one waits for the other.
  for (const place of ['home', 'pinned', 'bin'] as const) {
    await show(user, place)
    for (let draft; texts.length < MOST_DRAFTS && (draft = await finishDraft(user)) !== null;)
      texts.push(draft)
  }

  // What was asked stands in the conversation.
  await openAgent(user)
  texts.push(await read('.agent-composer-input'), ...(await user.texts('.agent-message.is-user')))
  return texts
}

export async function show(user: User, place: 'home' | 'pinned' | 'bin'): Promise<void> {
  if (place === 'pinned') {
    // The first ones stand above the list, and this leads to the others.
    if (await user.press('.pinned-stack .more', { text: '更多', patience: LOOK_MS }))
      await user.waitFor(LOOK_MS, () => !!document.querySelector('.pinned-panel .memo-card'))
    return
  }
  await user.page.press('Escape')
  await PLACES[place](user)
  const isShown = await user.waitFor(
    PATIENCE_MS,
    (view) => !!document.querySelector(view),
    place === 'home' ? '.memo-list-editor' : '.recycle-tip',
  )
  if (!isShown) throw new Error(`The page does not lead to "${place}"`)
  await user.seesMemos()
}
