/*
 * Collects named checkpoints with their time and memory use, and turns them into a report for the
 * log. `measure` puts one checkpoint before a step and one after it, both through
 * `logPerformance`, which can also be called on its own. The report is built from the gaps between
 * neighbouring checkpoints. Apart from that, an interval samples the memory and warns when it is
 * high; its samples do not enter the report.
 */
import { messageOf } from '@common/errors'
import { EnhancedLogger } from '../log/logging'

interface MemoryUse {
  rss: number
  heapUsed: number
  heapTotal: number
  external: number
}

interface Checkpoint {
  name: string
  timestamp: number
  /** Since the monitor was made. */
  elapsed: number
  memory: MemoryUse
  /** Only of a measured step. */
  duration?: number
  error?: string
}

const SAMPLE_INTERVAL = 30_000
const SAMPLES_KEPT_FOR = 600_000
/** In bytes. More deserves a warning. */
const MUCH_MEMORY = 200 * 1024 * 1024

const log = new EnhancedLogger('performanceMonitor')
/**
 * Rounds to whole MiB, so 1.5 MiB becomes 2. That is good enough to show, but too coarse for
 * comparing with a limit in bytes.
 */
const toMiB = (bytes: number): number => Math.round(bytes / 1024 / 1024)

function memoryUse(): MemoryUse {
  const { rss, heapUsed, heapTotal, external } = process.memoryUsage()
  return {
    rss: toMiB(rss),
    heapUsed: toMiB(heapUsed),
    heapTotal: toMiB(heapTotal),
    external: toMiB(external),
  }
}

/**
 * Times the start of the client, step by step, and writes a report of it into the log. Whoever looks for a leak can
 * have it watch the memory too: nothing starts that by itself.
 */
export class PerformanceMonitor {
  private readonly start = Date.now()
  private readonly checkpoints: Checkpoint[] = []
  private sampler: NodeJS.Timeout | null = null
  private samples: { time: number; memory: MemoryUse }[] = []

  logPerformance(name: string, more: Pick<Checkpoint, 'duration' | 'error'> = {}): Checkpoint {
    const timestamp = Date.now()
    const checkpoint = { name, timestamp, elapsed: timestamp - this.start, memory: memoryUse(), ...more }
    this.checkpoints.push(checkpoint)
    console.log(`[PERF] ${name}: ${checkpoint.elapsed}ms | Memory: ${checkpoint.memory.rss}MB RSS`)
    return checkpoint
  }

  /** Times a step of its own. A failure is noted, and stays the caller's. */
  async measure<Args extends readonly unknown[], Result>(
    name: string,
    step: (...args: Args) => Promise<Result>,
    ...args: Args
  ): Promise<Result> {
    // The start checkpoint's own timestamp is the zero point of the duration, so both checkpoints
    // of a step refer to the same moment.
    const { timestamp } = this.logPerformance(`${name} - start`)
    try {
      const result = await step(...args)
      this.logPerformance(`${name} - completed`, { duration: Date.now() - timestamp })
      return result
    } catch (error) {
      this.logPerformance(`${name} - failed`, {
        duration: Date.now() - timestamp,
        error: messageOf(error),
      })
      throw error
    }
  }

  startMemoryMonitoring(): void {
    // `??=` keeps a timer that already runs, so repeated calls do not double the samples. `unref`
    // lets the process end although the timer is still set.
    this.sampler ??= setInterval(() => this.sampleMemory(), SAMPLE_INTERVAL).unref()
  }

  stopMemoryMonitoring(): void {
    if (this.sampler) clearInterval(this.sampler)
    // Without the null, `??=` would take the cleared timer for a running one and monitoring could
    // not start again.
    this.sampler = null
  }

  private sampleMemory(): void {
    const time = Date.now()
    const memory = memoryUse()
    // Adds the new sample and drops those that are 600,000 ms old or older. With one every 30
    // seconds, about 20 remain, aged 0 to 570 seconds.
    this.samples = [...this.samples, { time, memory }].filter(
      (sample) => time - sample.time < SAMPLES_KEPT_FOR,
    )
    // Reads the use again in bytes, because the rounded figure would show 200.4 MiB as 200.
    // Exactly 200 MiB does not warn.
    if (process.memoryUsage.rss() <= MUCH_MEMORY) return
    log.warn(`[MEMORY WARNING] RSS usage: ${memory.rss}MB`)
    // Only there when Node.js was started with "--expose-gc".
    if (!globalThis.gc) return
    log.info('[MEMORY] Triggering garbage collection...')
    void globalThis.gc()
  }

  private getStepDuration(index: number): number {
    const checkpoint = this.checkpoints[index]
    // The first checkpoint is measured from the monitor's start. Checkpoints 120 ms and 300 ms
    // after it give 120 and 180; an index without a checkpoint gives 0.
    return checkpoint ? checkpoint.timestamp - (this.checkpoints[index - 1]?.timestamp ?? this.start) : 0
  }

  printPerformanceReport(): void {
    log.info(this.report().join('\n'))
  }

  private report(): string[] {
    const end = '==================================='
    const head = ['', '========== 性能监控报告 =========', `总启动时间: ${Date.now() - this.start}ms`]
    const [first] = this.checkpoints
    const last = this.checkpoints.at(-1)
    if (!first || !last) return [...head, '暂无性能检查点数据', end]

    // `duration` comes after the spread, so the gap replaces the duration that `measure` noted.
    // The gaps add up to the `elapsed` of the last checkpoint.
    const steps = this.checkpoints.map((checkpoint, index) => ({
      ...checkpoint,
      duration: this.getStepDuration(index),
    }))
    // `toSorted` returns a copy, which leaves `steps` in order of time for the table.
    const longest = steps.toSorted((a, b) => b.duration - a.duration).slice(0, 3)
    const growth = last.memory.rss - first.memory.rss
    return [
      ...head,
      '',
      '阶段耗时 | Step | Total | RSS | Heap (Used/Total)',
      '-----------------------------------',
      ...steps.map(
        ({ name, duration, elapsed, memory }, index) =>
          `${index + 1}. ${name} | ${duration}ms | ${elapsed}ms | ${memory.rss}MB | ${memory.heapUsed}MB/${memory.heapTotal}MB`,
      ),
      '',
      'Top 3 最耗时阶段:',
      ...longest.map(({ name, duration }, index) => `${index + 1}. ${name} (${duration}ms)`),
      '',
      '内存使用分析:',
      `初始内存: ${first.memory.rss}MB`,
      `最终内存: ${last.memory.rss}MB`,
      `内存增长: ${growth > 0 ? '+' : ''}${growth}MB`,
      end,
      '',
    ]
  }
}
