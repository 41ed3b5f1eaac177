// The styles of one component don't reach another by chance.
import { readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { projectFolder } from '../prepare.mjs'
import { remembered, webFiles } from './sources.mjs'

/** Components from before the rule. Others lay their own looks over them, so scoping one needs a look at those. */
const OLDER = new Set(JSON.parse(readFileSync(join(import.meta.dirname, 'globalStyles.json'), 'utf8')))

const globalStylesOf = (text) => [...text.matchAll(/^<style>\n([\s\S]*?)^<\/style>/gm)].map(([, css]) => css)

/** Classes that have a rule to themselves, with no other class around them. */
const topClassesOf = (css) => [...css.matchAll(/^\.([\w-]+)(?:,| \{)$/gm)].map(([, name]) => name)

const globalOwners = remembered(() => {
  const owners = new Map()
  for (const { path, text } of webFiles('.', /\.vue$/))
    for (const name of globalStylesOf(text).flatMap(topClassesOf))
      owners.set(name, [...(owners.get(name) ?? []), path])
  return owners
})

function complaints(path, text) {
  const found = []
  if (!OLDER.has(path) && globalStylesOf(text).some((css) => !css.startsWith('/* Global:')))
    found.push('Write <style scoped>. Styles that must be global begin with "/* Global: why */".')
  const styles = [...text.matchAll(/^<style[^>]*>\n([\s\S]*?)^<\/style>/gm)].map(([, css]) => css)
  for (const name of new Set(styles.flatMap(topClassesOf))) {
    const owner = globalOwners()
      .get(name)
      ?.find((other) => other !== path)
    if (owner)
      found.push(`The class "${name}" belongs to ${owner}, whose rules hold everywhere. Choose another name.`)
  }
  return found
}

export const styles = {
  meta: { type: 'problem', schema: [], messages: { wrong: '{{text}}' } },
  create: (context) => ({
    Program() {
      if (!context.filename.endsWith('.vue')) return
      const { text } = context.sourceCode
      const loc = context.sourceCode.getLocFromIndex(Math.max(0, text.indexOf('\n<style') + 1))
      for (const complaint of complaints(relative(projectFolder, context.filename), text))
        context.report({ loc, messageId: 'wrong', data: { text: complaint } })
    },
  }),
}
