/*
 * Guards the deletion of accounts from two sides. One test reads the schema of a new database and
 * demands that the rows of each table, outside a short list, go with their account. The other
 * deletes an account of a running service and searches the folder for what is left. The first
 * catches a new table without a cascading key, the second catches data that outlives its row, as
 * in word indexes or the log.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startTestService } from '../../tests/support/service'
import { Database } from '../storage/database'
import { schemaSteps } from '../subjects'

/** The service's own, and those that `deleteAccount` empties by hand. */
const WITHOUT_OWNER = ['accounts', 'service_values', 'schema_steps', 'tickets', 'objects', 'parts']

test('every table leads to its account by keys that cascade', () => {
  const database = new Database(null, schemaSteps)
  // A key counts only if it cascades and its column can't be null, since a row without an owner
  // would outlive the account. Keys from a table to itself are left out, as they would make the
  // recursion below endless.
  const ownersOf = (table: string) =>
    database.all<{ owner: string }>(
      `SELECT key."table" AS owner FROM pragma_foreign_key_list(?1) AS key
       JOIN pragma_table_info(?1) AS field ON field.name = key."from"
       WHERE on_delete = 'CASCADE' AND (field."notnull" OR field.pk) AND key."table" <> ?1`,
      [table],
    )
  const goesWithAccount = (table: string): boolean =>
    ownersOf(table).some(({ owner }) => owner === 'accounts' || goesWithAccount(owner))
  // Virtual tables and their shadow tables have types of their own in this list, so they aren't
  // checked here.
  const tables = database.all<{ name: string }>(
    "SELECT name FROM pragma_table_list WHERE type = 'table' AND name NOT LIKE 'sqlite_%'",
  )
  expect(
    tables.map(({ name }) => name).filter((name) => !WITHOUT_OWNER.includes(name) && !goesWithAccount(name)),
  ).toEqual([])
  database.close()
})

test('no byte of a deleted account stays in the folder, and its id is nobody else’s', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kovra-deletion-'))
  const service = await startTestService({ folder })
  onTestFinished(async () => {
    await service.close()
    rmSync(folder, { recursive: true })
  })
  const email = 'leaving@mail.example'
  await service.addAccount({ email: 'staying@mail.example' })
  await service.addMemos('staying@mail.example', [{ content: '<p>kept</p>' }])
  const { id } = await service.addAccount({ email, password: 'secret-1' })
  const [slug] = await service.addMemos(email, [{ content: '<p>quokkathought #quokkatag</p>' }])
  const { access_token } = await service.signIn(email)
  await service.call('GET', `/api/v1/memo/${slug}/recommended`, {}, access_token)
  await service.call('POST', '/api/v1/user_setting', { type: 1010, value: 'quokkafan' }, access_token)
  const { data } = await service.call<{ code_key: string }>('GET', '/api/v1/app/captcha')
  const captcha = { captcha_code_key: data.code_key, captcha_code: await service.captcha(data.code_key) }
  await service.call('POST', '/api/v1/password/send_verify_code1234', { email, ...captcha })
  // Latin-1 turns each byte into one character, so database files can be searched like text.
  const filesWithTraces = () =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .filter((file) => /quokka|leaving@/.test(readFileSync(join(file.parentPath, file.name), 'latin1')))
  // Proves that the search finds something before the deletion; otherwise the empty list below
  // would say nothing.
  expect(filesWithTraces().length).toBeGreaterThan(1)

  const destroy = (password: string) =>
    service.call('POST', '/api/v1/user/destroy', { email, password }, access_token)
  expect((await destroy('wrong')).code).toBe(-1)
  expect(await service.memos(email)).toHaveLength(1)
  expect((await destroy('secret-1')).code).toBe(0)
  expect(filesWithTraces()).toEqual([])
  expect(await service.memos('staying@mail.example')).toHaveLength(1)
  // Were the two ids 1 and 2, the next would be 2 again if the deleted one weren't remembered;
  // with it, 1 + max(1, 2) gives 3.
  expect((await service.addAccount({ email })).id).toBeGreaterThan(id)
})
