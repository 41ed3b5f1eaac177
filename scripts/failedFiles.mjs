// Tells `npm test` which files failed, and how many errors belonged to no test.
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

export default class {
  onTestRunEnd(modules, unhandledErrors) {
    const failed = modules.filter((module) => !module.ok()).map(({ moduleId }) => moduleId)
    const file = process.env.KOVRA_FAILED_FILES
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, JSON.stringify({ failed, unhandledErrors: unhandledErrors.length }))
  }
}
