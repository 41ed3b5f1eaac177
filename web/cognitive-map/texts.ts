/*
 * Gives a translate function that puts the map sheet's prefix before each key.
 */
import { useI18n } from 'vue-i18n'

export function useMapTexts() {
  const { t } = useI18n()
  return (key: string, values: Record<string, unknown> = {}) =>
    t(`sidebar.cognitive_map_sheet.${key}`, values)
}
