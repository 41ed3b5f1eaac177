/*
 * Names an insight for display. A source with a title of its own decides first, then the
 * template's title, then the one the store knows for the id, and a general title stands in when
 * these are empty.
 */
import type { InsightTemplate } from '@common/insight/records'
import { translate } from '@web/shell/i18n'
import type { InsightTask } from '../api/insightTasks'
import { textsOf } from '../scope/templates'
import { useInsightTemplateStore } from '../store/insightTemplate'

/** Insights over memos that the user chose are named by where they began. */
const SOURCE_TITLES = new Map<unknown, string>([
  ['search', 'components.memoInsight.modal.title_search'],
  ['recommended', 'components.memoInsight.modal.title_related'],
  ['memo', 'components.memoInsight.modal.title_memo'],
])

export const isOfChosenMemos = (source: string | undefined): boolean => SOURCE_TITLES.has(source)

/** Empty when no perspective has that id. */
export const findTemplateTitle = (templateId: number | string | undefined): string =>
  textsOf(useInsightTemplateStore().knownTemplates.find(({ id }) => id && String(id) === String(templateId)))
    .title

interface Origin {
  source?: string
  currentTemplate?: InsightTemplate | null
  templateId?: number | string
}

/**
 * With source "memo" the template is not looked at. Otherwise, if the template has no title,
 * templateId is looked up, and the template's own id only when templateId is not given.
 */
export function buildInsightTitle({ source, currentTemplate, templateId }: Origin): string {
  const key = SOURCE_TITLES.get(source)
  if (key) return translate(key)
  const title = textsOf(currentTemplate).title || findTemplateTitle(templateId ?? currentTemplate?.id)
  return title || translate('components.memoInsight.modal.title')
}

/**
 * An empty formatted_title counts as none, and without a task the general title comes out.
 */
export const formatInsightTitle = (task?: InsightTask): string =>
  task?.formatted_title || buildInsightTitle({ source: task?.source, templateId: task?.template_id })
