import { execFile } from 'node:child_process'
import { createServer, type AddressInfo } from 'node:net'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { askNeighbour } from './askNeighbour'

test('a program that asks goes on when nobody answers', async () => {
  const stranger = createServer((connection) => connection.destroy())
  onTestFinished(() => void stranger.close())
  await new Promise<void>((resolve) => stranger.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(stranger.address() as AddressInfo).port}`
  const program = `console.log(await (${askNeighbour.toString()})('${address}', 500))`
  const { stdout } = await promisify(execFile)(process.execPath, ['--input-type=module', '-e', program])
  expect(stdout).toBe('null\n')
})
