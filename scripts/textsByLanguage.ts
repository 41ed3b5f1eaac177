import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { type Plugin, runnerImport } from 'vite'
import { type Language, messagesOf, type TextSection } from '../common/texts/define.ts'

const FOLDER = fileURLToPath(new URL('../common/texts/', import.meta.url))
const NAME = 'virtual:texts/'

/** The language whose texts a module of the build holds, if it holds any. */
export const languageOfTexts = (id: string) =>
  id.startsWith(`\0${NAME}`) ? (id.slice(NAME.length + 1) as Language) : undefined

/**
 * Texts are written with their languages side by side, and a page needs one of them: `import('virtual:texts/en')`
 * is the whole catalogue in English alone.
 */
export function textsByLanguage(): Plugin {
  let catalogue: Promise<{ module: { sections: TextSection[] } }> | undefined
  return {
    name: 'texts-by-language',
    resolveId: (id) => (id.startsWith(NAME) ? `\0${id}` : undefined),
    // Nothing has read a new file yet, so nothing else would notice it.
    configureServer: ({ watcher }) => void watcher.add(FOLDER),
    watchChange: () => void (catalogue = undefined),
    hotUpdate({ type, file }) {
      if (type === 'update' || !file.startsWith(FOLDER)) return undefined
      const modules = this.environment.moduleGraph.idToModuleMap.entries()
      return [...modules].flatMap(([id, module]) => (languageOfTexts(id) ? [module] : []))
    },
    async load(id) {
      const language = languageOfTexts(id)
      if (!language) return undefined
      for (const file of readdirSync(FOLDER)) this.addWatchFile(FOLDER + file)
      const { module } = await (catalogue ??= runnerImport(`${FOLDER}catalogue.ts`))
      // Engines read JSON faster than the same values as code.
      return `export default JSON.parse(${JSON.stringify(JSON.stringify(messagesOf(module.sections, language)))})`
    },
  }
}
