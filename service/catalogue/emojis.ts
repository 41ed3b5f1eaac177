/*
 * Turns a line-based text list into flat emoji records and serves them from a GET route, parsing
 * the list again on each request.
 */
import type { Endpoints } from '../http/routes'
import { EMOJI_LIST } from './emojiList'

export interface CatalogueEmoji {
  emoji: string
  en_name: string
  zh_name: string
  en_category: string
  zh_category: string
}

export function readCatalogue(text: string): CatalogueEmoji[] {
  const emojis: CatalogueEmoji[] = []
  // Holds the latest '##' heading, so line order decides which category an emoji gets.
  let [en_category, zh_category] = ['', '']
  for (const line of text.trim().split('\n')) {
    // Cutting at the first space only keeps multi-word names whole: '😀 grinning face | 嘿嘿' yields
    // '😀' and 'grinning face | 嘿嘿'.
    const start = line.indexOf(' ')
    const [first, names] = [line.slice(0, start), line.slice(start + 1)]
    const [en_name = '', zh_name = ''] = names.split(' | ')
    if (first === '##') [en_category, zh_category] = [en_name, zh_name]
    else emojis.push({ emoji: first, en_name, zh_name, en_category, zh_category })
  }
  return emojis
}

export const emojiEndpoints: Endpoints = {
  account: { 'GET /api/v1/emoji': () => readCatalogue(EMOJI_LIST) },
}
