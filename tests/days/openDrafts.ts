/** Opens every unfinished text that a visible control leads to, as somebody does who looks for one. */
import type { User } from './user'

/** More are begun in no day. */
const MOST_DRAFTS = 30

export async function openDrafts(user: User): Promise<string[]> {
  const texts = [await user.read('.memo-list-editor .editor-text')]
  // An edit, or a note about a memo, waits behind a button on its card. Where there are both, one waits for the other.
  for (const place of ['home', 'pinned', 'bin'] as const) {
    await user.show(place)
    for (let draft; texts.length < MOST_DRAFTS && (draft = await user.finishDraft()) !== null;)
      texts.push(draft)
  }

  // What was asked stands in the conversation.
  await user.openAgent()
  texts.push(await user.read('.agent-composer-input'), await user.read('[data-testid=agent-chat-panel]'))
  return texts
}
