/** What the memo list is narrowed to, as the address of the home page tells it. */
import type { LocationQuery, LocationQueryRaw } from 'vue-router'
import { unescapeHtml } from '@web/services/text'
import { isMainSource } from './sources'

/** The fields of the root store that stand in the address. */
export interface HomeFilters {
  selected_tag: string | null
  pinned_selected_tag: string | null
  selected_source: string | null
  start_date: string | null
  end_date: string | null
  type: string | null
  query: string | null
}

const textIn = (query: LocationQuery, name: string): string | null => {
  const value = query[name]
  return (Array.isArray(value) ? value.at(-1) : value)?.trim() || null
}

/** `before` is the query so far: the phone app's frame around the page stays. */
export function queryOfFilters(filters: HomeFilters, before: LocationQuery): LocationQueryRaw {
  const query = {
    tag: filters.selected_tag || filters.pinned_selected_tag,
    pin: !filters.selected_tag && filters.pinned_selected_tag ? '1' : null,
    source: filters.selected_source,
    start_date: filters.start_date,
    end_date: filters.end_date,
    type: filters.type,
    hide_menu: textIn(before, 'hide_menu'),
    query: filters.query,
  }
  return Object.fromEntries(Object.entries(query).filter(([, value]) => value))
}

/** What the home page reads itself, and what a sign-in brings along. */
const OF_THE_PAGE =
  /^(tag|pin|source|start_date|end_date|type|query|hide_menu|memo_id|s|token|refresh_token)$/

/** The address as it stands once its sheets have opened: the filters, and the parameters of the view that it names. */
export function settledQuery(filters: HomeFilters, before: LocationQuery): LocationQueryRaw {
  const isOfView = filters.selected_source !== null && filters.selected_source === textIn(before, 'source')
  const ofView = Object.entries(isOfView ? before : {}).filter(([name]) => !OF_THE_PAGE.test(name))
  return { ...queryOfFilters(filters, before), ...Object.fromEntries(ofView) }
}

export function filtersOfQuery(query: LocationQuery): HomeFilters {
  // Older links write tags as memos do: "R&amp;D".
  const tag = unescapeHtml(textIn(query, 'tag') ?? '') || null
  const isPinned = textIn(query, 'pin') !== null
  const source = textIn(query, 'source')
  return {
    selected_tag: isPinned ? null : tag,
    pinned_selected_tag: isPinned ? tag : null,
    selected_source: isMainSource(source) ? source : null,
    start_date: textIn(query, 'start_date'),
    end_date: textIn(query, 'end_date'),
    type: textIn(query, 'type'),
    query: textIn(query, 'query'),
  }
}
