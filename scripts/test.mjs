// `npm test`: installs what is missing, then checks types, style and layers, builds, and runs every test.
// `npm test -- web/kit` runs the tests below that path alone, without the checks.
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join, relative } from 'node:path'
import { installNodePackages, installTestPackages, projectFolder } from './prepare.mjs'
import { buildApart } from './programs.mjs'

if (!installNodePackages() || !installTestPackages()) process.exit(1)

const run = (command, args) =>
  new Promise((resolve) => {
    const child = spawn('npx', ['--no-install', command, ...args], { cwd: projectFolder, stdio: 'inherit' })
    child.on('exit', (code) => resolve(code ?? 1))
  })

const paths = process.argv.slice(2)
if (paths.length === 0) {
  const codes = await Promise.all([
    run('vue-tsc', ['-p', 'tsconfig.web.json']),
    run('tsc', ['-p', 'tsconfig.node.json']),
    run('tsc', ['-p', 'tsconfig.gjs.json']),
    run('tsc', ['-p', 'tsconfig.scripts.json']),
    run('eslint', ['.', '--max-warnings=0']),
    run('prettier', ['--check', '--log-level=warn', '.']),
  ])
  if (codes.some((code) => code !== 0)) process.exit(1)
}
if (!buildApart([])) process.exit(1)
if (paths.length > 0) process.exit(await run('vitest', ['run', ...paths]))

/** More failed journeys than this are no bad luck. */
const MOST_REPEATED = 4

const report = join(projectFolder, 'test-results/failed.json')
rmSync(report, { force: true })
process.env.KOVRA_FAILED_FILES = report
const code = await run('vitest', ['run', '--reporter=default', '--reporter=./scripts/failedFiles.mjs'])
if (code === 0 || !existsSync(report)) process.exit(code)

// Journeys share the machine with real browsers and desktops. One that fails among them is run once more, alone.
const { failed: files, unhandledErrors } = JSON.parse(readFileSync(report, 'utf8'))
const failed = files.map((path) => relative(projectFolder, path))
const mayBeBadLuck = failed.length > 0 && failed.length <= MOST_REPEATED && unhandledErrors === 0
if (!mayBeBadLuck || !failed.every((path) => path.startsWith('tests/'))) process.exit(code)
console.log(`\nRunning again, alone: ${failed.join(' ')}\n`)
const again = await run('vitest', ['run', '--no-file-parallelism', ...failed])
if (again === 0) console.log(`Passed only the second time, so there is a race to find: ${failed.join(' ')}`)
process.exit(again)
