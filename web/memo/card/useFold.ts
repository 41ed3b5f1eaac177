/**
 * Folds long memos. A folded text is a window of 160 px over the whole text, which is shifted up where the first
 * search hit would not be seen. Nothing is drawn anew for it, and nothing is measured while the list scrolls.
 */
import { computed, nextTick, ref, type ShallowRef, watch } from 'vue'
import { clamp } from '@common/numbers'
import { animate } from '@web/services'

const WINDOW_HEIGHT = 160
const FADE_HEIGHT = 36
/** Text that stays visible above the hit. */
const MARGIN_ABOVE_HIT = 60

/** Slugs of the memos that the user unfolded: a list that scrolls draws its cards anew, and they stay open. */
const unfolded = new Set<string>()

type ElementRef = Readonly<ShallowRef<HTMLElement | null>>

interface FoldOptions {
  /** The card. */
  card: ElementRef
  /** The window over the text. */
  container: ElementRef
  text: ElementRef
  slug: () => string | undefined
  needsFold: () => boolean
  searchText: () => string | undefined
  isExpanded: () => boolean
}

export function useFold({ card, container, text, slug, needsFold, searchText, isExpanded }: FoldOptions) {
  const showAllText = ref(isExpanded() || unfolded.has(slug() ?? ''))
  const memoHeight = ref(0)
  const highlightOffset = ref(0)

  const isLong = computed(() => memoHeight.value >= WINDOW_HEIGHT)
  const isClipped = computed(() => needsFold() && !showAllText.value)
  const isFolded = computed(() => isClipped.value && isLong.value)
  const hasBottomFold = computed(() => highlightOffset.value + WINDOW_HEIGHT < memoHeight.value)

  /** Where the text must begin for the first hit to be seen. */
  function offsetOfHit(): number {
    const hit = searchText() && isLong.value ? text.value?.querySelector('label.highlight') : null
    if (!hit) return 0
    const distance = hit.getBoundingClientRect().top - text.value!.getBoundingClientRect().top
    if (distance < WINDOW_HEIGHT - FADE_HEIGHT) return 0
    return clamp(distance - MARGIN_ABOVE_HIT, 0, memoHeight.value - WINDOW_HEIGHT)
  }
  const adjustForHighlight = () => void (highlightOffset.value = isFolded.value ? offsetOfHit() : 0)

  /** Lets the window grow or shrink to its new size. */
  async function glide(from: { height: number; offset: number }) {
    await nextTick()
    const { value: element } = container
    // Time variables are 0 for those who want no motion.
    const duration = element && parseFloat(getComputedStyle(element).getPropertyValue('--motion-fold'))
    if (!duration || !element.animate) return
    const timing = { duration, easing: 'cubic-bezier(0.4, 0, 0.2, 1)' }
    const isGrowing = !isFolded.value
    const to = isGrowing ? memoHeight.value : WINDOW_HEIGHT
    const [start, end] = isGrowing ? [0.6, 1] : [1, 1]
    if (text.value)
      void animate(
        text.value,
        [
          { transform: `translateY(${-from.offset}px)` },
          { transform: `translateY(${-highlightOffset.value}px)` },
        ],
        timing,
      )
    await animate(
      element,
      [
        { height: `${from.height}px`, maxHeight: 'none', overflow: 'clip', opacity: start },
        { height: `${to}px`, maxHeight: 'none', overflow: 'clip', opacity: end },
      ],
      timing,
    )
  }

  /** Without a motion. */
  function unfold() {
    unfolded.add(slug() ?? '')
    showAllText.value = true
    highlightOffset.value = 0
  }

  function showAll() {
    const from = { height: container.value?.offsetHeight ?? 0, offset: highlightOffset.value }
    unfold()
    return glide(from)
  }

  async function showSummary() {
    const from = { height: memoHeight.value, offset: 0 }
    unfolded.delete(slug() ?? '')
    showAllText.value = false
    adjustForHighlight()
    await glide(from)
    card.value?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  }

  /** The keyboard also reaches what the window hides. */
  function revealFocus(event: FocusEvent) {
    const target = event.target as HTMLElement
    if (!isFolded.value || !container.value || !text.value?.contains(target)) return
    const shown = container.value.getBoundingClientRect()
    const { top, bottom } = target.getBoundingClientRect()
    if (top < shown.top || bottom > shown.bottom) unfold()
  }

  function onHeight(height: number) {
    memoHeight.value = height
    adjustForHighlight()
  }
  watch(searchText, adjustForHighlight, { flush: 'post' })
  watch(isExpanded, (now) => (showAllText.value = now))

  return {
    highlightOffset,
    isLong,
    isClipped,
    isFolded,
    hasBottomFold,
    onHeight,
    revealFocus,
    unfold,
    showAll,
    showSummary,
  }
}
