/** A data layer without a service, and memos in a few words. */
import { tagsIn } from '@common/memos/tagRule'
import { createServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { createDataLayer, type DataLayer } from '../client'
import { linksIn } from '../links'
import type { MemoRecord } from '../records'

/** The windows of one client: they share the database and hear of each other's writes. */
export function openWindows(count: number): DataLayer[] {
  const browser = new SimulatedBrowser()
  const database = { indexedDB: new IDBFactory(), IDBKeyRange }
  return Array.from({ length: count }, () =>
    createDataLayer(createServices(browser.openWindow({ database }), createTestPage())),
  )
}

/** For tests that only read and write the local database: whatever would ask the service fails. */
export const openDataLayer = (): DataLayer => openWindows(1)[0]!

let written = 0

/** A stored memo. Each is a minute younger than the one before. */
export function memo(content: string, changes: Partial<MemoRecord> = {}): MemoRecord {
  const seconds = 1_700_000_000 + 60 * written
  return {
    slug: `m${written++}`,
    content,
    tags: tagsIn(content),
    links: linksIn(content),
    created_at: '',
    created_at_long: seconds,
    local_updated_at_long: changes.created_at_long ?? seconds,
    deleted_at_long: 0,
    pin: 0,
    ...changes,
  }
}
