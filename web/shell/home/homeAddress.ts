/** The filters of the memo list as they stand in the address of the home page. */
import type { LocationQuery, LocationQueryRaw } from 'vue-router'

/** The fields of the root store that the address tells. */
export interface HomeFilters {
  selected_tag: string | null
  pinned_selected_tag: string | null
  selected_source: string | null
  start_date: string | null
  end_date: string | null
  type: string | null
  query: string | null
}

/** Parameters that stay in the address whatever is chosen. */
const LASTING = ['hide_menu']

const textIn = (query: LocationQuery, name: string): string | null => {
  const value = query[name]
  return (Array.isArray(value) ? value.at(-1) : value)?.trim() || null
}

export function queryOfFilters(filters: HomeFilters, before: LocationQuery = {}): LocationQueryRaw {
  const tag = filters.selected_tag || filters.pinned_selected_tag
  const query = {
    tag,
    pin: tag && !filters.selected_tag ? '1' : null,
    source: filters.selected_source,
    start_date: filters.start_date,
    end_date: filters.end_date,
    type: filters.type,
    ...Object.fromEntries(LASTING.map((name) => [name, textIn(before, name)])),
    query: filters.query,
  }
  return Object.fromEntries(Object.entries(query).filter(([, value]) => value))
}

export function filtersOfQuery(query: LocationQuery): HomeFilters {
  const tag = textIn(query, 'tag')
  const isPinned = textIn(query, 'pin') !== null
  return {
    selected_tag: isPinned ? null : tag,
    pinned_selected_tag: isPinned ? tag : null,
    selected_source: textIn(query, 'source'),
    start_date: textIn(query, 'start_date'),
    end_date: textIn(query, 'end_date'),
    type: textIn(query, 'type'),
    query: textIn(query, 'query'),
  }
}
