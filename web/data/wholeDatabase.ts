/**
 * The whole database as one text, and back. For support and for who moves to another computer without the service; no
 * view offers it.
 */
import { isRecord, isText } from '@common/checks'
import type { DataContext } from './context'

/** Follow the memos by themselves. */
const COUNTED = ['counts', 'tags']

/**
 * Watched videos, which can be watched again, would make a text that no program can hold. Picked files are written with
 * the rows that they belong to.
 */
const LEFT_OUT = ['videoFileCache', 'pickedFiles']

export async function exportData({ database, services }: DataContext): Promise<string> {
  try {
    const tables: Record<string, unknown> = {}
    for (const { name } of database.tables)
      if (!LEFT_OUT.includes(name)) tables[name] = await withTexts(await database.table(name).toArray())
    return JSON.stringify(tables, null, 2)
  } catch (error) {
    services.environment.log.error('数据导出失败:', error)
    throw error
  }
}

/** Puts the rows of such a text in the place of those that are there. All of them are stored, or nothing changes. */
export async function importData({ database, services }: DataContext, text: string): Promise<void> {
  const { log } = services.environment
  try {
    const tables = withFiles(JSON.parse(text))
    if (!isRecord(tables)) throw new Error('The text holds no tables')
    await database.transaction('rw', database.tables, async () => {
      for (const [name, rows] of Object.entries(tables)) {
        const table = database.tables.find((candidate) => candidate.name === name)
        if (!table) log.warn(`Table ${name} does not exist in the database schema.`)
        if (!table || (tables.memos && COUNTED.includes(name))) continue
        await table.clear()
        await table.bulkAdd(rows as object[])
      }
    })
    log.info('数据导入成功')
  } catch (error) {
    log.error('数据导入失败:', error)
    throw error
  }
}

/** A file as JSON can hold it. */
interface FileText {
  $file: { name: string | null; type: string; base64: string }
}

async function withTexts(value: unknown): Promise<unknown> {
  if (value instanceof Blob) return textOf(value)
  if (Array.isArray(value)) return Promise.all(value.map(withTexts))
  if (!isRecord(value)) return value
  const entries = Object.entries(value).map(async ([key, inner]) => [key, await withTexts(inner)] as const)
  return Object.fromEntries(await Promise.all(entries))
}

async function textOf(file: Blob): Promise<FileText> {
  const bytes = new Uint8Array(await file.arrayBuffer())
  let characters = ''
  for (const byte of bytes) characters += String.fromCharCode(byte)
  return {
    $file: { name: file instanceof File ? file.name : null, type: file.type, base64: btoa(characters) },
  }
}

function withFiles(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withFiles)
  if (!isRecord(value)) return value
  const { $file } = value
  if (isRecord($file) && isText($file.base64)) return fileOf($file as FileText['$file'])
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, withFiles(inner)]))
}

function fileOf({ name, type, base64 }: FileText['$file']): Blob {
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
  return name === null ? new Blob([bytes], { type }) : new File([bytes], name, { type })
}
