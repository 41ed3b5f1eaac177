/** The perspectives of one account: the built-in ones and its own, each with the scope that it saved. */
import type { InsightTemplate } from '@common/insight/records'
import { normalizeScope } from '@common/insight/scope'
import insightTexts from '@common/texts/insightService'
import type { AccountCall } from '../http/routes'
import { countInsights } from './insights'
import { PERSPECTIVES } from './perspectives'

export type Template = InsightTemplate & {
  title: string
  prompt: string
  category: string
  isFeatured?: boolean
}

export function templatesOf({ backend, session: { account }, language }: AccountCall): Template[] {
  const isBeginner = countInsights(backend, account) === 0
  const builtIn = PERSPECTIVES.map(({ id, key, category, icon, color_key, isFeatured, isNew }) => {
    const { title, desc } = insightTexts.texts.perspectives[key]
    const texts = { title: title[language], desc: desc[language], prompt: desc[language] }
    return {
      id,
      ...texts,
      category,
      icon,
      color_key,
      isFeatured,
      is_new: !!isNew && isBeginner,
      creator_name: 'kovra',
    }
  })
  const custom = backend.database.all<Template>(
    `SELECT custom.id, title, description AS "desc", prompt, 'custom' AS category, accounts.name AS creator_name
     FROM custom_perspectives AS custom JOIN accounts ON accounts.id = account WHERE account = ? ORDER BY custom.id`,
    account,
  )
  const scopes = new Map(
    backend.database
      .all<{ perspective: number; scope: string }>(
        'SELECT * FROM perspective_scopes WHERE account = ?',
        account,
      )
      .map(({ perspective, scope }) => [perspective, JSON.parse(scope) as unknown]),
  )
  return [...builtIn, ...custom].map((template) => ({
    ...template,
    scope: normalizeScope(scopes.get(template.id)),
    scope_confirmed: scopes.has(template.id),
  }))
}

export const findTemplate = (call: AccountCall, id: unknown): Template | undefined =>
  templatesOf(call).find((template) => template.id === Number(id))
