/** What the parts of one conversation view share. It lives as long as the view, also while that shows "loading". */
import { inject, type InjectionKey, provide, shallowRef } from 'vue'
import type { Mention } from '../composer/sourceText'
import { useComposer } from '../composer/useComposer'
import type { AgentMessage } from '../messages/message'
import { useHistoryImages } from '../stream/useHistoryImages'
import { useMemoLabels } from '../text/useMemoLabels'

const createChatView = (focusComposer: () => Promise<void>) => ({
  composer: useComposer(),
  /** The "@" that is being typed in the composer. */
  mention: shallowRef<Mention | null>(null),
  /** What a developer's preview shows in place of the conversation. */
  preview: shallowRef<{ messages: AgentMessage[]; isProcessing: boolean } | null>(null),
  imageOf: useHistoryImages(),
  ...useMemoLabels(),
  focusComposer,
})

type ChatView = ReturnType<typeof createChatView>

const CHAT_VIEW: InjectionKey<ChatView> = Symbol('chat view')

export function provideChatView(focusComposer: () => Promise<void>): ChatView {
  const view = createChatView(focusComposer)
  provide(CHAT_VIEW, view)
  return view
}

export const useChatView = (): ChatView => inject(CHAT_VIEW)!
