import { INSIGHT_CATEGORY_IDS, type InsightHomeGroup } from '@common/insight/records'
import { requestHash } from '@common/insight/requestHash'
import { normalizeScope } from '@common/insight/scope'
import insightTexts from '@common/texts/insightService'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints, Handler } from '../http/routes'
import { readDocument, writeDocument } from '../storage/documents'
import { listInsightJobs } from './insights'
import { CATEGORY_IDS } from './perspectives'
import { findTemplate, templatesOf, type Template } from './templates'

const { categories, refusals } = insightTexts.texts
const MOST_RECENT = 6
const RECENT_RUNS = 50

function homeGroups(call: AccountCall): InsightHomeGroup[] {
  const all = templatesOf(call)
  const ids = { ...INSIGHT_CATEGORY_IDS, ...CATEGORY_IDS }
  const group = (
    category: keyof typeof ids,
    templates = all.filter((known) => known.category === category),
  ) => ({
    category_id: ids[category],
    category,
    category_name: categories[category][call.language],
    templates,
  })
  const runs = listInsightJobs(call.backend, call.session.account, { limit: RECENT_RUNS })
  const recent = [...new Set(runs.map(({ input }) => input.template_id))]
    .flatMap((id) => all.filter((template) => template.id === id))
    .slice(0, MOST_RECENT)
  return [
    ...(recent.length > 0 ? [group('recent', recent)] : []),
    group(
      'featured',
      all.filter(({ isFeatured }) => isFeatured),
    ),
    group('review'),
    group('self'),
    group('thinking'),
    group('custom'),
  ]
}

/** The signature covers only the query, and the hash in the query covers the body. */
const hashed =
  (handler: Handler<AccountCall>): Handler<AccountCall> =>
  (call) => {
    const { method, url, body } = call.request
    const [path = '', query] = url.split('?', 2)
    const hash = requestHash(method, path, Buffer.from(body).toString())
    const isWhole = new URLSearchParams(query).get('request_hash') === hash
    return isWhole ? handler(call) : refuse(refusals.changed[call.language])
  }

const withTemplate =
  (
    which: 'any' | 'custom',
    handler: (call: AccountCall, template: Template) => unknown,
  ): Handler<AccountCall> =>
  (call) => {
    const template = findTemplate(call, call.path.id)
    if (template && (which === 'any' || template.category === 'custom')) return handler(call, template)
    return refuse(refusals.noPerspective[call.language])
  }

function saveScope({ backend, session }: AccountCall, id: number, scope: unknown): void {
  backend.database.run('INSERT OR REPLACE INTO perspective_scopes VALUES (?, ?, ?)', [
    session.account,
    id,
    JSON.stringify(normalizeScope(scope)),
  ])
}

/** The ids of the templates that the user has put into a list of their own. */
const ownList = ({ backend, session }: AccountCall) =>
  readDocument<number[]>(backend, session.account, 'insight-own-templates')?.value ?? []

function saveOwnList({ backend, session }: AccountCall, ids: readonly number[]): null {
  writeDocument(backend, session.account, 'insight-own-templates', [...new Set(ids)])
  return null
}

/** Makes one without `known`. */
function saveCustom(call: AccountCall, known?: Template) {
  const { backend, fields, session, language } = call
  const texts = ['title', 'desc', 'prompt'].map((name) => fields.text(name))
  if (texts.includes('')) return refuse(refusals.incomplete[language])
  return backend.database.write(() => {
    const sql = 'INSERT OR REPLACE INTO custom_perspectives VALUES (?, ?, ?, ?, ?)'
    const { id } = backend.database.run(sql, [known?.id ?? null, session.account, ...texts])
    if (fields.has('scope')) saveScope(call, id, fields.all.scope)
    return { id }
  })
}

function deleteCustom({ backend: { database }, session }: AccountCall, { id }: Template): void {
  database.write(() => {
    database.run('DELETE FROM custom_perspectives WHERE id = ?', id)
    database.run('DELETE FROM perspective_scopes WHERE account = ? AND perspective = ?', [
      session.account,
      id,
    ])
  })
}

export const insightTemplateEndpoints: Endpoints = {
  account: behindAiSwitch({
    'GET /api/v2/memo/insight/home': homeGroups,
    'POST /api/v2/memo/insight/templates': hashed(saveCustom),
    'PUT /api/v2/memo/insight/templates/:id': hashed(withTemplate('custom', saveCustom)),
    'PUT /api/v2/memo/insight/templates/:id/scope': hashed(
      withTemplate('any', (call, { id }) => saveScope(call, id, call.fields.all)),
    ),
    'DELETE /api/v2/memo/insight/templates/:id': hashed(withTemplate('custom', deleteCustom)),

    'GET /api/v1/memo/insight/templates': templatesOf,
    'GET /api/v1/memo/insight/templates/with_category': (call) =>
      homeGroups(call).filter(({ category }) => category !== 'recent'),
    'GET /api/v1/memo/insight/templates/user_list': (call) => {
      const own = ownList(call)
      return { data: templatesOf(call).filter(({ id }) => own.includes(id)) }
    },
    'POST /api/v1/memo/insight/templates/user_list': (call) => {
      const template = findTemplate(call, call.fields.integer('template_id'))
      if (!template) return refuse(refusals.noPerspective[call.language])
      return saveOwnList(call, [...ownList(call), template.id])
    },
    'DELETE /api/v1/memo/insight/templates/user_list/:id': (call) =>
      saveOwnList(
        call,
        ownList(call).filter((id) => id !== Number(call.path.id)),
      ),

    'POST /api/v1/memo/insight/template': saveCustom,
    'PUT /api/v1/memo/insight/template/:id': withTemplate('custom', saveCustom),
    // There is no model here that could learn from a like.
    'POST /api/v1/memo/insight/template/feedback': () => null,
  }),
  bare: { 'GET /logstores/action_log/track': () => null },
}
