/** The notice that opens over the home page at the first start. Journeys begin on a device that has seen it. */
export const SEEN_NOTICES: Record<string, string> = {
  // For each user by itself. A test service counts its accounts from 1.
  'device:agent_entry_explained': JSON.stringify(
    Array.from({ length: 200 }, (_, index) => String(index + 1)),
  ),
}

/** Runs in the page. */
export function markAsSeen(notices: Record<string, string>): void {
  if (location.protocol !== 'about:') Object.assign(localStorage, notices)
}
