/** For whoever looks into how long something takes: a stopwatch, and a duration as usage events name it. */

const BUCKETS = [3, 5, 10, 30, 60, 120, 180, 300, 6000]

/** 2.5 seconds are "3s", 61 are "2m". */
export function durationBucket(ms: number): string {
  const seconds = BUCKETS.find((end) => ms < end * 1000)
  if (!seconds) return '10m'
  return seconds < 60 ? `${seconds}s` : `${seconds / 60}m`
}

const starts = new Map<string, number>()

export const PerfTimer = {
  start: (label: string): void => void starts.set(label, performance.now()),
  /** Answers the milliseconds since the start, and tells the log; 0 for what was never started. */
  end(label: string): number {
    const start = starts.get(label)
    if (start === undefined) return 0
    starts.delete(label)
    const duration = performance.now() - start
    console.log(`[性能监控] ${label} 耗时: ${duration.toFixed(2)}ms`)
    return duration
  },
}

/** The log tells how long the task took, also when it fails. */
export async function timed<Result>(label: string, task: () => Promise<Result>): Promise<Result> {
  PerfTimer.start(label)
  try {
    return await task()
  } finally {
    PerfTimer.end(label)
  }
}
