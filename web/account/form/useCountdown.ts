import { onUnmounted, ref } from 'vue'

const USUAL_SECONDS = 60

/** The seconds until something may be asked for again. */
export function useCountdown() {
  const secondsLeft = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function stopCountdown() {
    clearInterval(timer)
    secondsLeft.value = 0
  }

  function startCountdown(seconds?: number) {
    stopCountdown()
    secondsLeft.value = Math.max(1, Math.floor(seconds || USUAL_SECONDS))
    // Windows in the background tick more slowly than the clock.
    const end = Date.now() + secondsLeft.value * 1000
    timer = setInterval(() => {
      secondsLeft.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (secondsLeft.value === 0) stopCountdown()
    }, 1000)
  }

  onUnmounted(stopCountdown)
  return { secondsLeft, startCountdown, stopCountdown }
}
