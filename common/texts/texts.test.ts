/*
 * Guards the catalogue of texts from two sides. The first test walks the tree of each section and
 * compares the languages of each text. The second reads the source of the web pages as plain
 * strings, collects the names of texts they ask for, and looks each one up in the English
 * messages. Both gather their findings in a list and compare it with an empty one, so a single run
 * reports them together with the path of each.
 */
import { expect, test } from 'vitest'
import { sections } from './catalogue'
import { LANGUAGES, messagesOf, type Messages, type TextTree } from './define'

/**
 * The check for null is needed because typeof null is also "object", and Object.values would throw
 * on it.
 */
const isObject = (value: unknown): value is TextTree => typeof value === 'object' && value !== null

// Placeholders are compared as a sorted set, so their order and repetition may differ between
// languages. "{name}" with "{status}" gives "{name},{status}" whichever comes first. A name that
// ends in count is skipped, in capitals or not, but children is compared.
test('every text exists in every language, with the same placeholders', () => {
  // Faults are collected here instead of failing at the first one, so that the final comparison
  // shows them all.
  const faults: string[] = []
  // A language may do without a number.
  const placeholders = (text: string) =>
    [...new Set([...text.matchAll(/\{(?!\w*count\})\w+\}/gi)].map(([name]) => name))].sort().join()
  // Walks down from a section and extends the dotted path at each level, so that a fault names its
  // text, such as support.remove.
  const visit = (path: string, node: TextTree) => {
    // One string among the values is enough to make the node a text. A text that lacks a language
    // is therefore still recognised and reported, not taken for a group.
    const isText = Object.values(node).some((value) => typeof value === 'string')
    if (!isText) {
      for (const [key, child] of Object.entries(node)) if (isObject(child)) visit(`${path}.${key}`, child)
      return
    }
    // The cast to unknown makes the code test for a missing language at run time, whatever the
    // type promises.
    const texts = LANGUAGES.map((language) => node[language] as unknown)
    // An empty string counts as missing. Placeholders are compared in the next branch alone, where
    // all the values are known to be strings.
    if (texts.some((text) => typeof text !== 'string' || text === ''))
      faults.push(`${path} is missing in a language`)
    else if (new Set((texts as string[]).map(placeholders)).size > 1)
      faults.push(`${path} has other placeholders in one language`)
  }
  for (const { section, texts } of sections) visit(section, texts)
  // With no sections the walk would find no faults and the test would pass without checking
  // anything.
  expect(sections.length).toBeGreaterThan(0)
  expect(faults).toEqual([])
})

test('every text that a page asks for by its name exists', () => {
  // One language is enough here, because the test above compares the languages with each other.
  const messages = messagesOf(sections, 'en')
  // Follows a dotted name one level at a time. A wrong step gives undefined, which lasts to the
  // end, and a name that stops at a group gives an object. Neither is a string, so both count as
  // missing.
  const find = (key: string) =>
    key
      .split('.')
      .reduce<Messages | string | undefined>(
        (place, name) => (typeof place === 'object' ? place[name] : undefined),
        messages,
      )
  // The recovery page has texts of its own.
  const sources = import.meta.glob<string>(['../../web/**/*.{ts,vue}', '!**/*.test.ts', '!**/recovery/**'], {
    eager: true,
    query: '?raw',
    import: 'default',
  })
  const missing = Object.entries(sources).flatMap(([path, source]) => {
    // Comments are removed first, so that a name mentioned in one is not taken for a request.
    const code = source.replace(/\/\*[\s\S]*?\*\/|<!--[\s\S]*?-->/g, '')
    // Only a name written out in single quotes directly after the bracket is found here; one put
    // together at run time is not.
    const asked = [...code.matchAll(/\b(?:t|translate|kitText)\(\s*'([^']+)'/g)]
    // Whoever draws a menu entry, a row or a tab of a feature asks for the text that it names.
    const named = [...code.matchAll(/\b(?:text|warning): '([^']+)'/g)].filter(
      ([, key]) => path.endsWith('/feature.ts') || key!.split('.')[0]! in messages,
    )
    // Many files have a function of their own that puts the same beginning before each name.
    const shortened = [
      ...code.matchAll(/const (\w+) = \((\w+): string[^)]*\) =>\s*(?:t|translate)\(\s*`([\w.]+)\$\{\2\}`/g),
    ].flatMap(([, say, , beginning]) =>
      [...code.matchAll(new RegExp(`\\b${say}\\(\\s*'([^']+)'`, 'g'))].map(([, name]) => beginning! + name!),
    )
    // In shortened, a helper such as const say = (name: string) => t(`pages.shortcuts.${name}`) is
    // found first, then its calls, so say('title') becomes pages.shortcuts.title.
    const keys = [...[...asked, ...named].map(([, key]) => key!), ...shortened]
    return keys.filter((key) => typeof find(key) !== 'string').map((key) => `${path}: ${key}`)
  })
  expect(missing).toEqual([])
})
