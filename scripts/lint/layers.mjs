// Imports go one way.
import { dirname, relative, resolve, sep } from 'node:path'
import { projectFolder } from '../prepare.mjs'
import { remembered, webFiles } from './sources.mjs'

/** The folders below web/ that everything else stands on, lowest first. All others are features. */
const WEB_LAYERS = ['services', 'data', 'store', 'icons', 'kit', 'shell', 'content']
const PROGRAMS = ['common', 'host', 'web', 'service']

/** Finds the file a module name means, as path parts below the repository, or null for a package. */
function partsOf(name, importer) {
  if (name.startsWith('.')) return relative(projectFolder, resolve(dirname(importer), name)).split(sep)
  if (name.startsWith('@common/') || name.startsWith('@web/')) return name.slice(1).split('/')
  return null
}

function complaint(from, to) {
  const [program, folder] = from
  const [targetProgram, targetFolder, ...rest] = to
  if (!PROGRAMS.includes(program) || !PROGRAMS.includes(targetProgram)) return null
  if (targetProgram !== program && targetProgram !== 'common')
    return `${program}/ runs apart from ${targetProgram}/. What both need belongs in common/.`
  if (program !== 'web' || targetProgram !== 'web' || folder === targetFolder) return null
  if (from.length < 3 || (to.length < 3 && !targetFolder)) return null
  const layer = WEB_LAYERS.indexOf(folder)
  const targetLayer = WEB_LAYERS.indexOf(targetFolder)
  if (layer >= 0 && (targetLayer < 0 || targetLayer > layer))
    return `web/${folder} stands below web/${targetFolder} and may not know it. Let ${targetFolder} register itself, or move the shared piece down.`
  const isIndex = rest.length === 0 || (rest.length === 1 && /^index(\.ts)?$/.test(rest[0]))
  if (targetLayer < 0 && !isIndex)
    return `Take from another feature only what its index offers: import from '@web/${targetFolder}'.`
  const circle = targetLayer < 0 && wayBetween(targetFolder, folder)
  if (circle)
    return `Features may not need each other in a circle: ${[folder, ...circle].join(' → ')}. Use a sheet, a menu, a place or the bus, or move the shared piece down.`
  return null
}

/** The other folders of web/ that a feature imports. */
const importsOf = remembered((feature) => {
  const code = webFiles(feature, /(?<!\.test)\.(ts|vue)$/)
    .map(({ text }) => text)
    .join('\n')
  const named = [...code.matchAll(/(?:from |import\()'@web\/([\w-]+)/g)].map(([, name]) => name)
  return [...new Set(named)].filter((name) => name !== feature && !WEB_LAYERS.includes(name))
})

function wayBetween(from, to, seen = new Set()) {
  if (from === to) return [to]
  if (seen.has(from)) return null
  seen.add(from)
  for (const next of importsOf(from)) {
    const rest = wayBetween(next, to, seen)
    if (rest) return [from, ...rest]
  }
  return null
}

export const layers = {
  meta: { type: 'problem', schema: [], messages: { wrong: '{{text}}' } },
  create(context) {
    const from = relative(projectFolder, context.filename).split(sep)
    const check = (source) => {
      if (typeof source?.value !== 'string') return
      const to = partsOf(source.value, context.filename)
      const text = to && complaint(from, to)
      if (text) context.report({ node: source, messageId: 'wrong', data: { text } })
    }
    return {
      ImportDeclaration: (node) => check(node.source),
      ExportNamedDeclaration: (node) => check(node.source),
      ExportAllDeclaration: (node) => check(node.source),
      ImportExpression: (node) => check(node.source),
    }
  },
}
