import type { TextValues } from '@common/texts/define'
import { unescapeHtml } from '@web/services/text'
import type { AdvancedSearchQuery } from '@web/store'
import { CONTENTS, DATE_PRESETS, hasTagFilter, SOURCES, TAG_MODES } from './searchQuery'

export interface QueryChip {
  id: string
  label: string
  /** The fields of the query as they are once the chip is removed. */
  without: Partial<AdvancedSearchQuery>
}

type Translate = (key: string, values: TextValues) => string

/** One chip for each filter in force. */
export function filterChips(query: AdvancedSearchQuery, t: Translate): QueryChip[] {
  const { date, datePreset, contain, tags, other, memoFrom } = query
  const chips: QueryChip[] = []
  if (date.length) {
    const range = date.map((day) => day.split('-').map(Number).join('.')).join(' - ')
    const label = datePreset && datePreset !== 'custom' ? t(DATE_PRESETS[datePreset], {}) : range
    chips.push({ id: 'date', label, without: { date: [], datePreset: null } })
  }
  if (contain !== 'all' && hasTagFilter(query)) {
    const [mode, tag] = [t(TAG_MODES[contain], {}), unescapeHtml(tags[0] ?? '')]
    const merged = t('components.Querybar.tagChipMerged', { mode, tag, count: tags.length - 1 })
    const label = tags.length > 1 ? merged : tag ? `${mode}：#${tag}` : mode
    chips.push({ id: 'tag', label, without: { contain: 'all', tag: '', tags: [] } })
  }
  for (const value of other) {
    const without = { other: other.filter((kept) => kept !== value) }
    chips.push({ id: `other:${value}`, label: t(CONTENTS[value], {}), without })
  }
  for (const value of memoFrom) {
    const without = { memoFrom: memoFrom.filter((kept) => kept !== value) }
    chips.push({ id: `memoFrom:${value}`, label: t(SOURCES[value], {}), without })
  }
  return chips
}
