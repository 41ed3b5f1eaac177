// `npm test`: installs what is missing, then checks types, style and layers, builds, and runs every test.
// `npm test -- web/kit` runs the tests below that path alone, without the checks.
import { spawn } from 'node:child_process'
import { installNodePackages, installSystemPackages, projectFolder } from './prepare.mjs'
import { buildApart } from './programs.mjs'

installNodePackages()
if (!installSystemPackages({ forTests: true })) process.exit(1)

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
buildApart([])
process.exit(await run('vitest', ['run', ...paths]))
