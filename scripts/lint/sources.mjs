// What rules need to know of other files than the one they look at.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { projectFolder } from '../prepare.mjs'

/** The files below a folder of web/ whose names match, with their paths from the project's folder. */
export function webFiles(folder, pattern) {
  const top = join(projectFolder, 'web', folder)
  if (!existsSync(top)) return []
  return readdirSync(top, { recursive: true, encoding: 'utf8' })
    .filter((name) => pattern.test(name))
    .map((name) => join(top, name))
    .map((file) => ({ path: relative(projectFolder, file), text: readFileSync(file, 'utf8') }))
}

/** Works each answer out once. */
export function remembered(find) {
  const answers = new Map()
  return (question) => {
    if (!answers.has(question)) answers.set(question, find(question))
    return answers.get(question)
  }
}
