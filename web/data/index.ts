/**
 * The local data of the page that is open. Views read and write it through `DBUtil` alone; the page
 * start binds it once, and tests make their own.
 */
import type { DataLayer, DBUtil as DBUtilType } from './client'

export { createClient, createDataLayer } from './client'
export type { Client, DataLayer } from './client'
export * from './records'

export let DBUtil: DBUtilType

/** Binds the name above. The page start calls it before the first view. */
export function usePageData(layer: DataLayer): void {
  DBUtil = layer.DBUtil
}
