/**
 * The pages of the insight sheet, and what leads from one to the next:
 *
 *     home <-> settings -> insight -> home        home -> insight, for a confirmed scope with enough memos
 *
 * A run reads the scope that the service keeps, so it begins only once the service has taken a changed one.
 */
import { ref, shallowRef } from 'vue'
import { INSIGHT_CATEGORY_IDS, type InsightTemplate, type PerspectiveTexts } from '@common/insight/records'
import { LEAST_MEMOS_OF_INSIGHT, normalizeScope, type InsightScope } from '@common/insight/scope'
import { messageBoxConfirm } from '@web/kit'
import { eventTracker } from '@web/services'
import { translate } from '@web/shell/i18n'
import { changeInTurn } from '../api/changesInTurn'
import {
  createInsightTemplate,
  deleteInsightTemplate,
  updateInsightTemplate,
  updateTemplateScope,
} from '../api/insightTemplates'
import { countMemosByScope } from '../scope/countMemosByScope'
import { useInsightTemplateStore } from '../store/insightTemplate'
import { hasOtherTexts, perspectiveDraft } from './perspectiveDraft'

export interface SettingsContext {
  /** "official" shows the scope alone; the others are for the user's own perspectives. */
  mode: 'official' | 'edit' | 'create'
  source: 'first_use' | 'not_enough' | 'menu' | 'create'
  template?: InsightTemplate
}

export type Perspective = PerspectiveTexts & { scope: InsightScope }

export function usePerspectives(isShown: () => boolean) {
  const store = useInsightTemplateStore()
  const page = ref<'home' | 'settings' | 'insight'>('home')
  const settings = shallowRef<SettingsContext>({ mode: 'official', source: 'first_use' })
  const isSaving = ref(false)

  function showHome() {
    store.markRetainCategoryOnReturn()
    page.value = 'home'
  }

  function openSettings(context: SettingsContext) {
    settings.value = context
    page.value = 'settings'
  }

  const trackSetting = (action: string, template_id = settings.value.template?.id ?? 0) =>
    eventTracker.track('ai_insight_perspective_setting_click', {
      template_id,
      source: settings.value.source,
      action,
      result: 'ok',
    })

  function startRun(template: InsightTemplate, source: 'card' | 'setting', memo_count: number) {
    store.setCurrentTemplate(template)
    page.value = 'insight'
    const { date_range, tag_range, tags } = normalizeScope(template.scope)
    eventTracker.track('ai_insight_start', {
      template_id: template.id,
      category_id: store.activeCategoryId,
      date_range,
      tag_range: tags.length > 0 ? tag_range : 'all',
      memo_count,
      source,
    })
  }

  async function chooseCard(template: InsightTemplate, isCustom: boolean) {
    const count = template.scope_confirmed ? await countMemosByScope(template.scope) : 0
    if (page.value !== 'home' || !isShown()) return
    const starts = count >= LEAST_MEMOS_OF_INSIGHT
    const click = {
      template_id: template.id,
      category_id: store.activeCategoryId,
      result: starts ? 'start' : 'setting',
    }
    eventTracker.track('ai_insight_perspective_card_click', click)
    if (starts) return startRun(template, 'card', count)
    const source = template.scope_confirmed ? 'not_enough' : 'first_use'
    openSettings({ mode: isCustom ? 'edit' : 'official', source, template })
  }

  /** One request at a time. What follows it happens only if the user is still on the same page. */
  async function send(request: () => Promise<boolean>, then: () => void) {
    if (isSaving.value) return
    const context = settings.value
    isSaving.value = true
    const isDone = await request().finally(() => (isSaving.value = false))
    if (isDone) perspectiveDraft(context.template).remove()
    if (isDone && isShown() && page.value === 'settings' && settings.value === context) then()
  }

  async function saveChanges(perspective: Perspective): Promise<boolean> {
    const { mode, template } = settings.value
    const { id } = template!
    const outcome = await changeInTurn(() =>
      mode === 'edit' ? updateInsightTemplate(id, perspective) : updateTemplateScope(id, perspective.scope),
    )
    if (outcome.kind !== 'done') return false
    store.patchTemplateInHome(id, { ...perspective, scope_confirmed: true })
    return true
  }

  const saveOnly = (perspective: Perspective) =>
    send(
      () => saveChanges(perspective),
      () => {
        if (settings.value.mode === 'edit') eventTracker.track('ai_insight_custom_edit')
        trackSetting('save')
        showHome()
      },
    )

  const saveAndStart = (perspective: Perspective, memoCount: number) =>
    send(
      () => saveChanges(perspective),
      () => {
        if (hasOtherTexts(perspective, settings.value.template)) eventTracker.track('ai_insight_custom_edit')
        trackSetting('start')
        startRun({ ...settings.value.template!, ...perspective, scope_confirmed: true }, 'setting', memoCount)
      },
    )

  const create = (perspective: Perspective) =>
    send(async () => {
      const outcome = await changeInTurn(() => createInsightTemplate(perspective))
      if (outcome.kind !== 'done') return false
      eventTracker.track('ai_insight_custom_create')
      trackSetting('save_new', outcome.data?.id ?? 0)
      store.setActiveCategoryId(INSIGHT_CATEGORY_IDS.custom)
      store.markRetainCategoryOnReturn()
      await store.fetchInsightHome()
      return true
    }, showHome)

  async function remove() {
    const { id } = settings.value.template!
    const isSure = await messageBoxConfirm(
      translate('components.sheetPages.insight.perspective.deleteContent'),
      {
        title: translate('components.sheetPages.insight.perspective.deleteTitle'),
        type: 'danger',
        confirmButtonText: translate('components.sheetPages.insight.perspective.deleteConfirm'),
        cancelButtonText: translate('common.cancel'),
      },
    )
    if (!isSure) return
    await send(async () => {
      trackSetting('delete')
      if ((await changeInTurn(() => deleteInsightTemplate(id))).kind !== 'done') return false
      eventTracker.track('ai_insight_custom_delete')
      store.markRetainCategoryOnReturn()
      await store.fetchInsightHome()
      return true
    }, showHome)
  }

  function leaveSettings() {
    trackSetting('close')
    showHome()
  }

  return {
    page,
    settings,
    isSaving,
    showHome,
    openSettings,
    leaveSettings,
    chooseCard,
    saveOnly,
    saveAndStart,
    create,
    remove,
  }
}
