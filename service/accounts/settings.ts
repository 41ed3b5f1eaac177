import type { Endpoints } from '../http/routes'

interface SettingRow {
  type: number
  value: string
}

/** Related memos have no switch in any client, and a setting that is absent counts as off. */
const RELATED_MEMOS_ON = { type: 1006, value: 1 }

const toSetting = ({ type, value }: SettingRow) => ({ type, value: JSON.parse(value) as string | number })

export const settingEndpoints: Endpoints = {
  account: {
    'GET /api/v1/user_setting/mine': ({ backend, session }) => {
      const stored = backend.database
        .all<SettingRow>('SELECT type, value FROM settings WHERE account = ? ORDER BY type', session.account)
        .map(toSetting)
      return stored.some(({ type }) => type === RELATED_MEMOS_ON.type)
        ? stored
        : [...stored, RELATED_MEMOS_ON]
    },

    'POST /api/v1/user_setting': ({ backend, fields, session }) => {
      const value = fields.all.value
      // Switches arrive as numbers or as texts, and are given back as they came.
      const setting = {
        type: fields.integer('type') ?? 0,
        value: typeof value === 'number' ? value : fields.text('value'),
      }
      backend.database.run('INSERT OR REPLACE INTO settings VALUES (?, ?, ?)', [
        session.account,
        setting.type,
        JSON.stringify(setting.value),
      ])
      return setting
    },
  },
}
