import type { DataContext } from '../context'
import { fieldsFor, isPending, type Attachment } from '../files/fileLists'

/**
 * What a memo's fields hold for these attachments, with their records where this device has them. The
 * others stay as ids: their records come with the service's next answer, and no memo waits for them.
 */
export async function findAttachments({ database }: DataContext, attachments: readonly Attachment[]) {
  const ids = attachments.filter((attachment) => typeof attachment === 'number')
  if (!ids.length) return fieldsFor(attachments)
  const records = new Map((await database.files.bulkGet(ids)).map((file) => [file?.id, file]))
  const found = attachments.map((attachment) =>
    typeof attachment === 'number' ? (records.get(attachment) ?? attachment) : attachment,
  )
  return fieldsFor(found.filter((attachment) => typeof attachment !== 'number' || !isPending(attachment)))
}
