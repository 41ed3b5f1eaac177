/*
 * Runs the parser over the full emoji list and checks its first record, completeness and
 * uniqueness.
 */
import { expect, test } from 'vitest'
import { readCatalogue } from './emojis'
import { EMOJI_LIST } from './emojiList'

test('every emoji has both names and stands in a category', () => {
  const emojis = readCatalogue(EMOJI_LIST)
  expect(emojis[0]).toEqual({
    emoji: '😀',
    en_name: 'grinning face',
    zh_name: '嘿嘿',
    en_category: 'Smileys',
    zh_category: '笑脸',
  })
  // A missing name or heading leaves an empty string, which this filter catches.
  expect(emojis.filter((emoji) => Object.values(emoji).some((text) => !text))).toEqual([])
  expect(new Set(emojis.map(({ emoji }) => emoji)).size).toBe(emojis.length)
})
