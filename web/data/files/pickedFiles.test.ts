import { expect, test } from 'vitest'
import { openDataLayer } from '../testing/dataLayer'

test('a picked file is stored as bytes, however often its memo is written back, and read as a file', async () => {
  const { DBUtil, context } = openDataLayer()
  const { memos } = context.database
  const file = new File(['picture'], 'a.png', { type: 'image/png' })
  await DBUtil.addMemo({ content: '<p>one</p>', files: [{ id: 0, type: 'image', name: 'a.png', file }] })
  await memos.toCollection().modify((memo) => void (memo.content = '<p>two</p>'))

  for (const table of ['memos', 'files']) {
    const reading = context.database.backendDB().transaction(table).objectStore(table).getAll()
    await new Promise((resolve) => (reading.onsuccess = resolve))
    const [row] = reading.result
    expect((row.files?.[0] ?? row).file).not.toBeInstanceOf(Blob)
  }
  for (const read of [memos.toArray(), memos.filter(() => true).toArray()]) {
    const again = (await read)[0]!.files![0]!.file as File
    expect([again.name, again.type, await again.text()]).toEqual(['a.png', 'image/png', 'picture'])
  }
})
