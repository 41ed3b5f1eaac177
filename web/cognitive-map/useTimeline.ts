/** Replays how the map grew: the dots appear in the order of their dates. */
import { onScopeDispose, ref } from 'vue'
import { clamp } from '@common/numbers'
import { getCurrentMonth } from './mapModel'

const TARGET_PLAYBACK_MS = 8000
/**
 * Caps on the time counted for one frame and on the time saved up, so that a stalled or hidden tab
 * does not make the replay leap ahead.
 */
const MAX_TIMELINE_DT_MS = 120
const MAX_TIMELINE_ACCUM_MS = 300
const MAX_TIMELINE_DAYS_PER_TICK = 5
const MAX_DAY_GROUPS = 100
const SLOWS_DOWN_FROM = 0.8

/** `onChange` gets the same alphas each time, refilled, and the points that playback has just shown. */
export function useTimeline(
  points: { date: string }[],
  onChange: (alphas: Float32Array, revealed: number[]) => void,
) {
  const dateOf = (index: number) => points[index]!.date
  // Indexes into `points`, oldest first; points without a date come before the rest, and equal
  // dates keep their given order.
  const sortedOrder = points
    .map((_, index) => index)
    .sort((a, b) => (dateOf(a) < dateOf(b) ? -1 : dateOf(a) > dateOf(b) ? 1 : a - b))
  const dates = sortedOrder.map(dateOf)
  // For each date, how many points are shown once it is complete: dates a, a, b give 2 and 3.
  const dayEnds = dates.flatMap((date, at) => (date === dates[at + 1] ? [] : at + 1))
  // Long histories are bundled: 250 days make groups of 3, hence 84 steps of about 95 ms. The last
  // day ends a group even if that group is short.
  const daysInGroup = Math.ceil(dayEnds.length / MAX_DAY_GROUPS)
  /** How many points are shown after each step of the playback. */
  const groupEnds = dayEnds.filter((_, day) => (day + 1) % daysInGroup === 0 || day === dayEnds.length - 1)
  const baseInterval = clamp(TARGET_PLAYBACK_MS / (groupEnds.length || 1), 15, 150)
  // Already in order, since `dates` is sorted. The length check drops the blank month of undated
  // points.
  const timelineMonths = [...new Set(dates.map((date) => date.slice(0, 7)))].filter(
    (month) => month.length === 7,
  )

  const pointAlphas = new Float32Array(points.length)
  // A count of points shown in date order, not an index into `points`.
  const timelineIndex = ref(0)
  const timelinePlaying = ref(false)
  const month = ref('')
  let frame = 0

  // Shows the first `count` points by date and hides the others. Alphas are stored under the
  // point's own index, which is what `onChange` receives.
  function show(count: number, revealed: number[] = []) {
    const currentMonth = getCurrentMonth()
    sortedOrder.forEach(
      (index, at) =>
        (pointAlphas[index] = at >= count ? 0 : dates[at]!.startsWith(currentMonth) ? 0.95 : 0.55),
    )
    timelineIndex.value = count
    // At a count of 0 the month is left alone, so the callers set it themselves.
    if (count) month.value = dates[count - 1]!.slice(0, 7)
    onChange(pointAlphas, revealed)
  }

  function pause() {
    timelinePlaying.value = false
    cancelAnimationFrame(frame)
  }

  // Pausing first keeps a pending frame from moving the position again.
  function seekTimeline(count: number) {
    pause()
    show(clamp(Math.round(count), 0, points.length))
  }

  function jumpToMonth(wanted: string) {
    month.value = wanted
    // Finds the last point up to the end of that month; if none is that early, -1 + 1 shows
    // nothing and the wanted month stays. Otherwise `show` sets the month of the last point shown,
    // which may be an earlier one.
    seekTimeline(dates.findLastIndex((date) => date.slice(0, 7) <= wanted) + 1)
  }

  function togglePlay() {
    if (timelinePlaying.value) return pause()
    if (timelineIndex.value === points.length) {
      month.value = ''
      show(0)
    }
    timelinePlaying.value = true
    // Resumes with the first group not yet complete: with ends 2, 5, 9 and 3 points shown, the
    // next step goes to 5.
    let group = groupEnds.findIndex((end) => end > timelineIndex.value)
    let lastTime: number | undefined
    let owed = 0
    frame = requestAnimationFrame(function animTick(time) {
      // The first frame has no predecessor and adds no time.
      owed = Math.min(owed + Math.min(time - (lastTime ?? time), MAX_TIMELINE_DT_MS), MAX_TIMELINE_ACCUM_MS)
      lastTime = time
      // Over the last fifth the interval grows towards double: at 90% `late` is 0.5 and the
      // interval 1.25 times as long.
      const late = Math.max(0, group / groupEnds.length - SLOWS_DOWN_FROM) / (1 - SLOWS_DOWN_FROM)
      const interval = baseInterval * (1 + late * late)
      const steps = Math.min(
        Math.floor(owed / interval),
        MAX_TIMELINE_DAYS_PER_TICK,
        groupEnds.length - group,
      )
      // Just the steps taken are paid for, so the remainder carries over and the pace does not
      // depend on the frame rate.
      owed = Math.min(owed - steps * interval, MAX_TIMELINE_DAYS_PER_TICK * interval)
      group += steps
      // The slice is taken before `show` moves `timelineIndex`, so it holds exactly the points
      // that are new in this frame.
      if (steps) show(groupEnds[group - 1]!, sortedOrder.slice(timelineIndex.value, groupEnds[group - 1]))
      if (group < groupEnds.length) frame = requestAnimationFrame(animTick)
      else pause()
    })
  }

  // Starts with the whole map, which calls `onChange` before `useTimeline` has returned.
  show(points.length)
  onScopeDispose(pause)
  return {
    pointAlphas,
    timelineIndex,
    timelinePlaying,
    timelineMonths,
    month,
    seekTimeline,
    jumpToMonth,
    togglePlay,
  }
}

export type Timeline = ReturnType<typeof useTimeline>
