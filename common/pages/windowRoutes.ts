/**
 * What kind of page an address shows. Every window loads the same page; the route after "#" says
 * which part of it. The services and the shell both ask, before they start work that belongs to the
 * main window alone.
 */
const STANDALONE_MARKS = ['annual-report', 'annual_report', 'agent-help', '/labs/']
const MEMO_TOOLS = [
  'import',
  'export',
  'batch-restore',
  'control-char-clean',
  'quote-entity-clean',
  'restore',
  'images',
  'search',
]
const WINDOW_MARKS = ['#/tray', '/pin_window/', '#/agent_window']

// A tag or a search word in the query may read like a route, and must not stop the sync.
const withoutQuery = (address: string) => address.replace(/\?[^#]*/g, '')

const showsOneOf = (marks: readonly string[], address: string) => {
  const route = withoutQuery(address)
  return marks.some((mark) => route.includes(mark))
}

/** A page that runs by itself: it neither syncs nor loads tags and statistics. */
export const isStandaloneUrl = (address: string): boolean => showsOneOf(STANDALONE_MARKS, address)

/** A standalone page that works on the memos. It begins no sync by itself, but may ask for one. */
export const isMemoToolUrl = (address: string): boolean =>
  showsOneOf(
    MEMO_TOOLS.map((tool) => `/labs/${tool}`),
    address,
  )

/** The quick-note window, a pinned memo, or the agent window. */
export const isSecondaryWindowUrl = (address: string): boolean => showsOneOf(WINDOW_MARKS, address)

/** In the route of a pinned window that is loaded in advance, and has no memo yet. */
export const WARM_SLUG = '__warm__'
