/*
 * Each frame shows a random emoji and sets a timer for the next, until the planned waits add up to
 * the whole roll; the last one shown is chosen. While `rolling_emoji` holds text, `roll` does
 * nothing.
 */
import { ref } from 'vue'
import { useTimer } from '@web/services'

const ROLL_MS = 550
const FIRST_FRAME_MS = 28
const LAST_FRAME_MS = 110
const LANDED_MS = 280

/** Picks an emoji at random, and shows others on the way, ever more slowly. */
export function useRollingEmoji(emojis: () => readonly { emoji: string }[], choose: (emoji: string) => void) {
  const rolling_emoji = ref('')
  const just_landed = ref(false)
  const timer = useTimer()

  const any = () => emojis()[Math.floor(Math.random() * emojis().length)]!.emoji

  function showFrame(elapsed: number) {
    rolling_emoji.value = any()
    just_landed.value = elapsed >= ROLL_MS
    if (just_landed.value) {
      choose(rolling_emoji.value)
      timer.start(() => (rolling_emoji.value = ''), LANDED_MS)
      return
    }
    // The wait grows with the square of the share elapsed: 28 ms at 0, 48.5 ms halfway.
    const wait = FIRST_FRAME_MS + (LAST_FRAME_MS - FIRST_FRAME_MS) * (elapsed / ROLL_MS) ** 2
    timer.start(() => showFrame(elapsed + wait), wait)
  }

  return {
    rolling_emoji,
    just_landed,
    roll: () => void (emojis().length && !rolling_emoji.value && showFrame(0)),
  }
}
