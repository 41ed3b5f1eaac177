import { resolveObjectURL } from 'node:buffer'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import { getFullUrl } from './pictures'

test('a picked picture has one address for as long as somebody holds it, and no memory after that', async () => {
  setFlagsFromString('--expose_gc')
  const collectGarbage = runInNewContext('gc') as () => void
  let file: Blob | null = new Blob(['picture'], { type: 'image/png' })
  const address = getFullUrl({ file })
  collectGarbage()
  expect(getFullUrl({ file, url: 'https://kovra.example/1' })).toBe(address)
  expect(resolveObjectURL(address)?.size).toBe(7)
  file = null
  await vi.waitFor(() => {
    collectGarbage()
    expect(resolveObjectURL(address)).toBeUndefined()
  })
})
