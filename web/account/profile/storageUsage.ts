import { clamp } from '@common/numbers'

const MB = 1024 * 1024
const GB = 1024 * MB

const formatBytes = (bytes: number) =>
  bytes < GB ? `${(bytes / MB).toFixed(1)} MB` : `${(bytes / GB).toFixed(1)} GB`

/** The counts come as numbers or as texts. Without a limit, what is used is all there is to tell. */
export function storageUsage(info: { used_storage?: unknown; max_storage?: unknown } | null) {
  const limit = Number(info?.max_storage) || 0
  const used = Number(info?.used_storage) || 0
  const percent = limit ? clamp((used / limit) * 100, 0, 100) : 0
  return {
    hasLimit: limit > 0,
    percent,
    text: limit ? `${formatBytes(used)} / ${formatBytes(limit)}` : formatBytes(used),
    level: percent >= 90 ? 'danger' : percent >= 80 ? 'warning' : 'normal',
  } as const
}
