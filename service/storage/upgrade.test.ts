import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sqlite from 'node-sqlite3-wasm'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Backend } from '../backend'
import { readObject } from '../files/objects'
import { schemaSteps } from '../subjects'
import { Database } from './database'
import { FIRST_STEPS } from './firstSteps'

const STEPS = Object.values(FIRST_STEPS)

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
  const database = new Database(file, schemaSteps)
  const pieces: number[] = []
  for await (const piece of readObject({ database } as Backend, 'a/photo.png', 1048575, 1048578))
    pieces.push(...piece)
  expect(pieces).toEqual([0, 1, 2])
  database.close()
})

test('data of a newer version is left alone', () => {
  const file = oldFile(STEPS.length, '; PRAGMA user_version = 99; --')
  expect(() => new Database(file, schemaSteps)).toThrow('newer version')
})

test('a step runs once, wherever it stands among those that have run already', () => {
  const file = oldFile(STEPS.length, '; SELECT 1')
  const pears = { pears: 'CREATE TABLE pears (name TEXT)' }
  const apples = { apples: 'CREATE TABLE apples (name TEXT)' }
  new Database(file, [pears]).close()
  const database = new Database(file, [apples, pears])
  expect(database.all('SELECT * FROM apples, pears')).toEqual([])
  database.close()
  expect(() => new Database(file, [apples])).toThrow('newer version')
  expect(() => new Database(null, [apples, apples])).toThrow('Two schema steps are named "apples"')
})

test('whatever names an account goes with it', () => {
  const database = new Database(null, schemaSteps)
  const leftBehind = database.all(
    `SELECT tables.name FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
     WHERE tables.type = 'table' AND tables.sql NOT LIKE 'CREATE VIRTUAL%' AND columns.name = 'account'
       AND NOT EXISTS (SELECT 1 FROM pragma_foreign_key_list(tables.name) WHERE on_delete = 'CASCADE')`,
  )
  expect(leftBehind).toEqual([])
  database.close()
})
