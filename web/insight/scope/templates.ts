/** How the client reads a perspective that the service sent. */
import {
  INSIGHT_CATEGORY_IDS,
  type InsightHomeGroup,
  type InsightTemplate,
  type PerspectiveTexts,
} from '@common/insight/records'

/**
 * Either mark is enough, the name or the id. Null matches no category.
 */
export const isGroup = (
  group: InsightHomeGroup | null,
  category: keyof typeof INSIGHT_CATEGORY_IDS,
): boolean => group?.category === category || group?.category_id === INSIGHT_CATEGORY_IDS[category]

/**
 * An empty text counts as missing: `title: ''` with `name: 'Work'` gives 'Work'. Without a
 * template the three texts are empty strings, so callers need no check for null.
 */
export const textsOf = (template?: Partial<InsightTemplate> | null): PerspectiveTexts => ({
  title: template?.title || template?.name || '',
  desc: template?.desc || template?.description || '',
  prompt: template?.prompt || template?.content || '',
})

/**
 * Accepts `icon_01` to `icon_06` as whole strings; `icon_07` or a missing icon becomes `icon_01`.
 */
export const normalizeTemplateIcon = (icon: string | undefined): string =>
  icon && /^icon_0[1-6]$/.test(icon) ? icon : 'icon_01'

const ACCENTS = {
  theme_green: 'var(--accent-text)',
  theme_blue: 'var(--link)',
  gray: 'var(--text-subtle)',
  gradient_01: '#fc6979',
  gradient_02: '#ff743c',
  gradient_03: '#ffa64b',
  gradient_04: '#ffd440',
  gradient_05: '#6acc7e',
  gradient_06: '#23bd71',
  gradient_07: '#52c1b1',
  gradient_08: '#42a3c0',
  gradient_09: '#716ced',
  gradient_10: '#ad67fb',
  gradient_11: '#ff87cb',
  gradient_12: '#6c6672',
}

/**
 * `hasOwn` rather than `in`, because an inherited name such as `toString` would otherwise pass as
 * a colour key.
 */
const normalizeColorKey = (key: string | undefined): keyof typeof ACCENTS =>
  key && Object.hasOwn(ACCENTS, key) ? (key as keyof typeof ACCENTS) : 'theme_green'

export const accentOf = (key: string | undefined): string => ACCENTS[normalizeColorKey(key)]
