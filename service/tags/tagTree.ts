import type { Endpoints } from '../http/routes'

/** The order that the user gave their tags. Its stamp is another after each change; clients compare no more. */
export const tagTreeEndpoints: Endpoints = {
  account: {
    'GET /api/v1/tag/tree': ({ backend, session }) => {
      const tree = backend.database.get<{ paths: string; revision: number }>(
        'SELECT paths, revision FROM tag_trees WHERE account = ?',
        session.account,
      )
      return tree
        ? { tag_tree: JSON.parse(tree.paths) as string[], updated_at: `revision ${tree.revision}` }
        : { tag_tree: [], updated_at: '' }
    },

    'POST /api/v1/tag/tree': ({ backend, fields, session }) => {
      backend.database.run(
        `INSERT INTO tag_trees VALUES (?, ?, 1)
         ON CONFLICT (account) DO UPDATE SET paths = excluded.paths, revision = revision + 1`,
        [session.account, JSON.stringify(fields.texts('tag_tree') ?? [])],
      )
      return null
    },
  },
}
