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
}

const log = new EnhancedLogger('performanceMonitor')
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

/** Times the start of the client, step by step, and writes a report of it into the log. */
export class PerformanceMonitor {
  private readonly start = Date.now()
  private readonly checkpoints: Checkpoint[] = []

  logPerformance(name: string): void {
    const timestamp = Date.now()
    const checkpoint = { name, timestamp, elapsed: timestamp - this.start, memory: memoryUse() }
    this.checkpoints.push(checkpoint)
    console.log(`[PERF] ${name}: ${checkpoint.elapsed}ms | Memory: ${checkpoint.memory.rss}MB RSS`)
  }

  private getStepDuration(index: number): number {
    const checkpoint = this.checkpoints[index]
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

    const steps = this.checkpoints.map((checkpoint, index) => ({
      ...checkpoint,
      duration: this.getStepDuration(index),
    }))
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
