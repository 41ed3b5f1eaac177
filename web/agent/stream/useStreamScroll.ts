/**
 * Keeps the newest words in view, and never takes the reading place from a user who scrolls.
 *
 * following -> (the user scrolls away) not following -> (they come back, send, or open a conversation) following.
 * Near the top, older turns are put in front without moving what is seen.
 */
import { nextTick, onBeforeUnmount, onMounted, type Ref, ref, watch } from 'vue'
import { prefersReducedMotion } from '@web/services'
import { useAgentChatStore } from '../store/agentChatStore'
import { useChatView } from '../view/chatView'
import { followAnchorTop } from './followTarget'
import { bottomOf, createScrollFollower } from './scrollFollower'

const JUMP_BUTTON_PX = 100
const NEAR_TOP_PX = 64
const SCROLL_KEYS = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']

export function useStreamScroll(stream: Readonly<Ref<HTMLElement | null>>, isLiveTurnPinned: () => boolean) {
  const chat = useAgentChatStore()
  const { preview } = useChatView()
  const showJumpToLatest = ref(false)
  let shouldFollowStream = true
  let lastPosition = 0
  /** The height of the stream when it scrolled last. */
  let lastHeight = 0
  let touchY = 0

  const getTarget = (element: HTMLElement) =>
    isLiveTurnPinned() ? followAnchorTop(element) : bottomOf(element)
  const follower = createScrollFollower({
    getElement: () => stream.value,
    reducedMotion: prefersReducedMotion,
    getTarget,
  })

  function jump(): void {
    shouldFollowStream = true
    showJumpToLatest.value = false
    follower.jump()
    lastPosition = stream.value?.scrollTop ?? 0
    void loadOlderIfNeeded()
  }

  function follow(): void {
    shouldFollowStream = true
    showJumpToLatest.value = false
    // Nobody would see the motion, and its frames would wait until the window shows.
    if (document.hidden && stream.value) stream.value.scrollTop = lastPosition = getTarget(stream.value)
    else follower.follow()
  }

  function updateJumpButton(element: HTMLElement): void {
    showJumpToLatest.value = getTarget(element) - element.scrollTop > JUMP_BUTTON_PX
  }

  async function loadOlderIfNeeded(): Promise<void> {
    const element = stream.value
    if (!element || element.scrollTop > NEAR_TOP_PX || (shouldFollowStream && bottomOf(element) > 8)) return
    if (!preview.value && (await chat.loadOlderMessages())) void nextTick(loadOlderIfNeeded)
  }

  // Measured at the last moment before the page is drawn: the user has gone on scrolling while it was loading.
  watch(
    () => chat.loadingOlder,
    async () => {
      const element = stream.value
      if (!element) return
      const toEnd = element.scrollHeight - element.scrollTop
      await nextTick()
      element.scrollTop = element.scrollHeight - toEnd
      lastPosition = element.scrollTop
    },
  )

  function onScroll(): void {
    const element = stream.value
    if (!element) return
    const position = element.scrollTop
    const hasMoved = Math.abs(position - lastPosition) >= 1
    lastPosition = position
    // The field below grows and shrinks with its text. Then the web view moves the stream, not the user.
    const isResized = element.clientHeight !== lastHeight
    lastHeight = element.clientHeight
    const isFollowers = !follower.isSettling() || Math.abs(position - follower.trackedPosition()!) <= 2
    if (!hasMoved || isResized || (follower.isFollowing() && isFollowers)) return
    follower.cancel()
    shouldFollowStream = Math.abs(position - getTarget(element)) <= 1
    updateJumpButton(element)
    void loadOlderIfNeeded()
  }

  function onResize(): void {
    if (shouldFollowStream) follow()
    else if (stream.value) updateJumpButton(stream.value)
  }

  const sizes = new ResizeObserver(onResize)
  onMounted(() => {
    sizes.observe(stream.value!)
    sizes.observe(stream.value!.firstElementChild!)
    jump()
  })
  onBeforeUnmount(() => {
    sizes.disconnect()
    follower.dispose()
  })
  watch(() => chat.sessionDetail, jump, { flush: 'post' })
  watch(
    () => chat.sending,
    (isSending) => isSending && follow(),
    { flush: 'post' },
  )

  return {
    showJumpToLatest,
    follow,
    onScroll,
    /** Whatever the user does to scroll stops the follower at once. */
    onWheel: ({ deltaY }: WheelEvent) => deltaY !== 0 && follower.cancel(),
    onPointerDown: ({ target }: PointerEvent) => target === stream.value && follower.cancel(),
    onKeydown: ({ key }: KeyboardEvent) => SCROLL_KEYS.includes(key) && follower.cancel(),
    onTouch({ type, touches }: TouchEvent) {
      const y = touches[0]?.clientY ?? touchY
      if (type === 'touchmove' && Math.abs(y - touchY) <= 2) return
      if (type === 'touchmove') follower.cancel()
      touchY = y
    },
  }
}
