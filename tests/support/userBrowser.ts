import { chmod, mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/** A browser that only notes down what it is asked to open, and where it would put temporary files if told. */
export async function installBrowser(home: string): Promise<() => Promise<string[]>> {
  const visits = join(home, 'visits')
  const program = join(home, 'browser')
  const applications = join(home, '.local/share/applications')
  await mkdir(applications, { recursive: true })
  await writeFile(program, `#!/bin/sh\necho "$1$TMPDIR" >> ${visits}\n`)
  await chmod(program, 0o700)
  const entry = ['[Desktop Entry]', 'Type=Application', 'Name=Browser', `Exec=${program} %u`]
  await writeFile(join(applications, 'browser.desktop'), [...entry, ''].join('\n'))
  const types = ['http', 'https', 'mailto'].map((scheme) => `x-scheme-handler/${scheme}=browser.desktop`)
  await writeFile(join(applications, 'mimeapps.list'), ['[Default Applications]', ...types, ''].join('\n'))
  return async () => (await readFile(visits, 'utf8').catch(() => '')).split('\n').filter(Boolean)
}
