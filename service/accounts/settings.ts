import type { Endpoints } from '../http/routes'

interface SettingRow {
  type: number
  value: string
}

const toSetting = ({ type, value }: SettingRow) => ({ type, value: JSON.parse(value) as string | number })

export const settingEndpoints: Endpoints = {
  account: {
    'GET /api/v1/user_setting/mine': ({ backend, session }) =>
      backend.database
        .all<SettingRow>('SELECT type, value FROM settings WHERE account = ? ORDER BY type', session.account)
        .map(toSetting),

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
