import { dirname, relative, resolve, sep } from 'node:path'
import vue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'

const root = import.meta.dirname

/** The folders below web/ that everything else stands on, lowest first. All others are features. */
const WEB_LAYERS = ['services', 'data', 'store', 'icons', 'kit', 'shell', 'content']
const PROGRAMS = ['common', 'host', 'web', 'service']

/** Finds the file a module name means, as path parts below the repository, or null for a package. */
function partsOf(name, importer) {
  if (name.startsWith('.')) return relative(root, resolve(dirname(importer), name)).split(sep)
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
  return null
}

const layers = {
  meta: { type: 'problem', schema: [], messages: { wrong: '{{text}}' } },
  create(context) {
    const from = relative(root, context.filename).split(sep)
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

export default tseslint.config(
  { ignores: ['dist/**', 'node_modules/**'] },
  ...tseslint.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: tseslint.parser } },
  },
  {
    plugins: { kovra: { rules: { layers } } },
    rules: {
      'kovra/layers': 'error',
      'vue/multi-word-component-names': 'off',
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', caughtErrors: 'none' },
      ],
    },
  },
  {
    files: ['web/data/**/*.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'CallExpression[callee.property.name=/^(anyOf|startsWithAnyOf|uniqueKeys)$/]',
          message:
            "The client's own web view walks through whole tables for this, and fails on empty ones. Use rowsWith.",
        },
      ],
    },
  },
)
