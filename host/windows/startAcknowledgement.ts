import type { BootRecovery } from '../recovery/bootState'

/** How long the main window must have stood before the start counts as good. */
const GOOD_START_AFTER = 5_000
/** A client that ran this long has started well, whatever became of its window. */
const GOOD_RUN = 60_000

/** Tells the record of failed starts that this one reached a working window. */
export class StartAcknowledgement {
  private readonly startedAt = Date.now()
  private timer: NodeJS.Timeout | null = null
  private isWindowShown = false
  private isDone = false

  constructor(private readonly boot: BootRecovery) {}

  windowShown(): void {
    if (this.isWindowShown) return
    this.isWindowShown = true
    this.timer = setTimeout(() => this.acknowledge(), GOOD_START_AFTER)
  }

  beforeQuit(): void {
    if (this.timer) clearTimeout(this.timer)
    if (this.isWindowShown || Date.now() - this.startedAt >= GOOD_RUN) this.acknowledge()
  }

  private acknowledge(): void {
    this.isDone ||= this.boot.acknowledgeBoot()
  }
}
