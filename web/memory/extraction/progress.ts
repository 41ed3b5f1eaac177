import { MEMORY_PHASES, type MemoryColdstartStatus } from '@common/memory'

const PERCENT: Record<string, number> = {
  none: 0,
  pending: 0,
  loading: 5,
  extracting: 25,
  merging: 80,
  completed: 100,
  failed: 0,
}

/** -1 outside the phases of an extraction. */
export const phaseOf = ({ status }: MemoryColdstartStatus): number =>
  MEMORY_PHASES.findIndex((phase) => phase === status)

export function percentOf({ status, batch_completed = 0, batch_total = 0 }: MemoryColdstartStatus): number {
  if (status !== 'extracting' || batch_total <= 0) return PERCENT[status || 'none'] ?? 10
  return Math.round(25 + Math.min(1, batch_completed / batch_total) * 55)
}

/** The steps so far, as keys of their texts. The last one is under way. */
export function stepsOf(status: MemoryColdstartStatus): string[] {
  const { memo_count, memory_count, batch_total } = status
  const extracting = batch_total ? 'extractingProgress' : 'extracting'
  return [
    'pending',
    memo_count ? 'loadingDone' : 'loading',
    status.status === 'merging' && memory_count ? 'extractedDone' : extracting,
    memory_count ? 'mergingProgress' : 'merging',
  ].slice(0, phaseOf(status) + 1)
}
