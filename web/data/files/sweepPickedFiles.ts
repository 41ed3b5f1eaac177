import { DAY_MS } from '@common/durations'
import type { DataContext } from '../context'
import { unsyncedRows } from '../owner'
import { listRecycle } from '../queries/recycleBin'
import { LEAST_LOCAL_ID } from '../records'
import { unusedPickedFiles } from './pickedFiles'

/** In `notes`: what the last look found. */
const LAST_LOOK = 'unused-picked-files'

interface Look {
  at: number
  unused: string[]
}

/**
 * Removes the contents of picked files that nothing needed a day ago, nor does now: until then a view may still show such
 * a file, and write it back. It looks once a day.
 */
export async function sweepPickedFiles(context: DataContext): Promise<void> {
  const { database, services } = context
  const { notes, pickedFiles, files, drafts, setAside } = database
  if (!(await pickedFiles.count())) return
  const now = services.environment.clock.now()
  const last = (await notes.get(LAST_LOOK))?.value as Look | undefined
  if (last && Math.abs(now - last.at) < DAY_MS) return
  await database.transaction('rw', database.tables, async () => {
    const { memos } = await unsyncedRows(database)
    const unused = await unusedPickedFiles(database, [
      ...memos,
      ...(await files.where('id').aboveOrEqual(LEAST_LOCAL_ID).toArray()),
      ...(await listRecycle(context)),
      ...(await drafts.toArray()),
      ...(await setAside.toArray()),
    ])
    await pickedFiles.bulkDelete(unused.filter((id) => last?.unused.includes(id)))
    await notes.put({ key: LAST_LOOK, value: { at: now, unused } satisfies Look })
  })
}
