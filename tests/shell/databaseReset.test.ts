import { expect, test } from 'vitest'
import { findFaults } from '../support/accessibility'
import { pages, service, setUpServiceAndPages } from '../support/journey'

setUpServiceAndPages()

/** Runs in the page: leaves a database as a client of the future would. */
const writeNewerDatabase = () =>
  new Promise<void>((resolve, reject) => {
    const request = indexedDB.open('kovra', 9990)
    request.onsuccess = () => {
      request.result.close()
      resolve()
    }
    request.onerror = () => reject(request.error!)
  })

test('a page too old for its database loads anew once, then offers to reset it', async () => {
  const email = 'ana@example.org'
  await service.addAccount({ email })
  const { access_token } = await service.signIn(email)
  const page = await pages.open('/loader.html')
  await page.evaluate(writeNewerDatabase)
  let loads = 0
  page.on('load', () => loads++)
  await page.goto(`${pages.address}/?token=${access_token}#/mine`)

  const reset = page.getByRole('button', { name: /重置本地数据库|Reset local database/ })
  await reset.waitFor()
  expect(loads).toBe(2)
  expect(await findFaults(page, '.reset-database')).toEqual([])
  await reset.click()
  await page.waitForEvent('load')
  await reset.waitFor({ state: 'detached' })
})
