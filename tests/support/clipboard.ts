import { readFile } from 'node:fs/promises'
import type { TestDisplay } from './display'
import { run, until } from './processes'

/**
 * Puts what a file holds on the desktop's clipboard, or makes it what is selected (`primary`). Once that is done, every
 * program of the desktop can paste it.
 */
export async function copyFrom(
  { command, environment }: TestDisplay,
  file: string,
  { type = 'UTF8_STRING', selection = 'clipboard' } = {},
): Promise<void> {
  const place = ['-selection', selection, '-t', type]
  // It stays behind to hand out what was copied, until the desktop ends.
  run('xclip', ['-quiet', ...place, '-i', file], { env: environment, stdio: 'ignore' })
  const content = await readFile(file, 'utf8')
  await until(`the ${selection}`, async () => {
    const held = await command('xclip', ...place, '-o').catch(() => null)
    return held === content
  })
}
