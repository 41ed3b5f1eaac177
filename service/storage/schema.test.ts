import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sqlite from 'node-sqlite3-wasm'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Backend } from '../backend'
import { readObject } from '../files/objects'
import { Database } from './database'
import { STEPS } from './schema'

let folder: string
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'kovra-schema-'))))
afterEach(() => rmSync(folder, { recursive: true }))

/** A data file as an older version left it. */
function oldFile(version: number, content: string): string {
  const file = join(folder, 'kovra.db')
  const old = new sqlite.Database(file)
  old.exec(STEPS.slice(0, version).join('\n') + content + `; PRAGMA user_version = ${version}`)
  old.close()
  return file
}

test('files that were stored in parts of their own table are still there', async () => {
  const file = oldFile(
    2,
    `INSERT INTO stored_objects VALUES ('a/photo.png', 'image/png', 1048578);
     INSERT INTO object_parts VALUES ('a/photo.png', 0, zeroblob(1048576)), ('a/photo.png', 1, x'0102')`,
  )
  const database = new Database(file)
  const pieces: number[] = []
  for await (const piece of readObject({ database } as Backend, 'a/photo.png', 1048575, 1048578))
    pieces.push(...piece)
  expect(pieces).toEqual([0, 1, 2])
  database.close()
})

test('data of a newer version is left alone', () => {
  const file = oldFile(STEPS.length, '; PRAGMA user_version = 99; --')
  expect(() => new Database(file)).toThrow('newer version')
})
