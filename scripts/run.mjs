// `npm run service -- --port 0 --data DIR [--control]`: brings one program up to date and starts it.
import { join } from 'node:path'
import { installNodePackages, projectFolder } from './prepare.mjs'

const [program, ...options] = process.argv.slice(2)

// Other tools wait for the one line that the program itself prints.
const print = console.log
console.log = console.error
installNodePackages()
const { build } = await import('./build.mjs')
await build([program])
console.log = print

process.argv = [process.argv[0], program, ...options]
await import(join(projectFolder, 'dist', program, 'main.mjs'))
