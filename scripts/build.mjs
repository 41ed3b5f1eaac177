// Builds what changed since the last build: the pages with Vite, the programs with Rolldown.
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { mayWrite, projectFolder } from './prepare.mjs'

const alias = { '@common': join(projectFolder, 'common'), '@web': join(projectFolder, 'web') }

/** Each program: what it is made of, and how it is built. */
const PROGRAMS = {
  web: {
    sources: ['web', 'common', 'vite.config.ts', 'scripts'],
    build: buildPages,
  },
  host: {
    sources: ['host', 'common'],
    build: () => bundle({ input: 'host/main.ts', file: 'dist/host/main.mjs', platform: 'node' }),
  },
  shell: {
    sources: ['host/platform/linux', 'common'],
    build: () =>
      bundle({
        input: 'host/platform/linux/shell/main.ts',
        file: 'dist/host/shell.js',
        platform: 'neutral',
        external: [/^gi:\/\//, 'system', 'cairo', 'gettext'],
      }),
  },
  bridge: {
    sources: ['host/platform/linux/bridge', 'common'],
    build: () =>
      bundle({
        input: 'host/platform/linux/bridge/bridge.ts',
        file: 'dist/host/bridge.js',
        platform: 'browser',
        format: 'iife',
      }),
  },
  pageServer: {
    sources: ['scripts/pageServer.ts', 'common'],
    build: () =>
      bundle({ input: 'scripts/pageServer.ts', file: 'dist/pageServer/main.mjs', platform: 'node' }),
  },
  service: {
    sources: ['service', 'common'],
    build: () => bundle({ input: 'service/main.ts', file: 'dist/service/main.mjs', platform: 'node' }),
  },
  'sync-schedules': {
    isForTests: true,
    sources: ['tests/sync', 'tests/support', 'web/data', 'web/services', 'service', 'common'],
    build: () =>
      bundle({ input: 'tests/sync/main.ts', file: 'dist/sync-schedules/main.mjs', platform: 'node' }),
  },
}

async function buildPages() {
  // Tests set another environment, in which libraries keep their warnings.
  process.env.NODE_ENV = 'production'
  const { build } = await import('vite')
  await build({ configFile: join(projectFolder, 'vite.config.ts'), logLevel: 'warn' })
}

/** "file.md?raw" is the text of the file, as it is for Vite. */
const rawFiles = {
  name: 'raw-files',
  load: {
    filter: { id: /\?raw$/ },
    handler: (id) => ({ code: readFileSync(id.replace(/\?raw$/, ''), 'utf8'), moduleType: 'text' }),
  },
}

async function bundle({ input, file, platform, format = undefined, external = [] }) {
  const { build } = await import('rolldown')
  const { viteImportGlobPlugin } = await import('rolldown/experimental')
  await build({
    input: join(projectFolder, input),
    platform,
    // Installed packages stay outside the bundle of a Node.js program: some load files that lie beside them.
    external: platform === 'node' ? [/^node:/, /^[^./@\0]/, /^@(?!common|web)/] : external,
    resolve: { alias },
    // The service finds its subjects by their files.
    plugins: [viteImportGlobPlugin({ root: projectFolder }), rawFiles],
    output: { file: join(projectFolder, file), format, codeSplitting: false, sourcemap: platform === 'node' },
  })
}

function fingerprint(sources) {
  const hash = createHash('sha256').update(readFileSync(join(projectFolder, 'package-lock.json')))
  hash.update(process.env.KOVRA_SAMPLES ?? '')
  const add = (path) => {
    const full = join(projectFolder, path)
    if (!existsSync(full)) return
    if (/\.test\.ts$/.test(path)) return
    let entries
    try {
      entries = readdirSync(full).sort()
    } catch {
      hash.update(path).update(readFileSync(full))
      return
    }
    for (const entry of entries) add(join(path, entry))
  }
  sources.forEach(add)
  return hash.digest('hex')
}

const shipped = () => Object.keys(PROGRAMS).filter((name) => !PROGRAMS[name].isForTests)

/** Builds the named programs, all that ship by default, and skips those whose sources did not change. */
export async function build(names = shipped()) {
  const stampFolder = join(projectFolder, 'dist', '.stamps')
  mkdirSync(stampFolder, { recursive: true })
  for (const name of names) {
    const { sources, build: run } = PROGRAMS[name]
    const stamp = join(stampFolder, name)
    const wanted = fingerprint([...sources, 'scripts/build.mjs'])
    if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) continue
    console.log(`Building ${name} …`)
    // A build that fails may leave half a program, which fits no sources.
    rmSync(stamp, { force: true })
    await run()
    writeFileSync(stamp, wanted)
  }
}

if (process.argv[1] === import.meta.filename)
  await build(process.argv.slice(2).length ? process.argv.slice(2) : undefined).catch((error) => {
    if (!mayWrite()) console.error(`kovra can't be built: you may not write into ${projectFolder}.`)
    else if (/ENOSPC|no space left/i.test(error.message))
      console.error("kovra can't be built: the disk is full.")
    else throw error
    process.exit(1)
  })
