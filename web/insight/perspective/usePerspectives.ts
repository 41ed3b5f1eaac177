/**
 * The pages of the insight sheet, and what leads from one to the next:
 *
 *     home <-> settings -> insight -> home        home -> insight, for a confirmed scope with enough memos
 *
 * A run reads the scope that the service keeps, so it begins only once the service has taken a changed one.
 */
import { ref, shallowRef } from 'vue'
import { INSIGHT_CATEGORY_IDS, type InsightTemplate } from '@common/insight/records'
import { LEAST_MEMOS_OF_INSIGHT, normalizeScope } from '@common/insight/scope'
import { messageBoxConfirm } from '@web/kit'
import { eventTracker } from '@web/services'
import { translate } from '@web/shell/i18n'
import { pageStorage } from '@web/store'
import { readUnsavedEdit, settleUnsavedEdit } from '@web/store/unsavedEdit'
import { changeInTurn } from '../api/changesInTurn'
import {
  createInsightTemplate,
  deleteInsightTemplate,
  updateInsightTemplate,
  updateTemplateScope,
} from '../api/insightTemplates'
import { countMemosByScope } from '../scope/countMemosByScope'
import { readTemplate } from '../scope/readHome'
import { textsOf } from '../scope/templates'
import { useInsightTemplateStore } from '../store/insightTemplate'
import {
  draftKeyOf,
  hasOtherTexts,
  idOfDraft,
  isPerspective,
  perspectiveOf,
  type Perspective,
} from './perspectiveDraft'

export interface SettingsContext {
  /** "official" shows the scope alone; the others are for the user's own perspectives. */
  mode: 'official' | 'edit' | 'create'
  source: 'first_use' | 'not_enough' | 'menu' | 'create'
  template?: InsightTemplate
}

/**
 * Both sides pass through perspectiveOf, so only texts and normalized scope count, not fields such
 * as scope_confirmed.
 */
const isOther = (a: Partial<InsightTemplate>, b: Partial<InsightTemplate>) =>
  JSON.stringify(perspectiveOf(a)) !== JSON.stringify(perspectiveOf(b))

/**
 * Holds the state of the sheet's pages. Its functions wait for the service while the user may move
 * on, so they look at the page and at isShown again before they lead anywhere.
 */
export function usePerspectives(isShown: () => boolean) {
  const store = useInsightTemplateStore()
  const page = ref<'home' | 'settings' | 'insight'>('home')
  // Replaced as a whole, never changed in place: send and saveChanges compare the object itself to
  // learn whether the same settings are still open.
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

  /** Leads to an edit that is not saved yet. Where its perspective is gone, it makes a new one. */
  async function resume(key: string) {
    const id = idOfDraft(key)
    // An id that is null, for a new perspective, passes straight through as null. From
    // readTemplate, null means that the perspective is gone and undefined that this could not be
    // learned.
    const template = id && (await readTemplate(id))
    // Nobody knows: the home says so.
    if (template === undefined || page.value !== 'home' || !isShown()) return
    if (template) return openSettings({ mode: 'edit', source: 'menu', template })
    // The draft of a lost perspective moves to the key of a new one only if that key is free.
    // Otherwise it stays under its old key, and the form opens with the new draft that was there
    // already.
    if (id && pageStorage.get(draftKeyOf()) === null) {
      const kept = readUnsavedEdit(pageStorage.get(key), perspectiveOf(), isPerspective)
      pageStorage.set(
        draftKeyOf(),
        JSON.stringify({ over: perspectiveOf(), text: kept?.earlier ?? kept?.text }),
      )
      pageStorage.remove(key)
    }
    openSettings({ mode: 'create', source: 'create' })
  }

  const trackSetting = (action: string, template_id = settings.value.template?.id ?? 0) =>
    eventTracker.track('ai_insight_perspective_setting_click', {
      template_id,
      source: settings.value.source,
      action,
      result: 'ok',
    })

  function startRun(template: InsightTemplate, source: 'card' | 'setting', memo_count: number) {
    // Set before the page changes, because requestOf takes the template id of a run from the
    // store.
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
    // A scope that was never confirmed is not counted at all; its 0 leads to the settings as
    // "first_use", while a confirmed scope with too few memos leads there as "not_enough".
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
    // A second press during a request is dropped, not queued: neither its request nor its
    // follow-up runs.
    if (isSaving.value) return
    const context = settings.value
    isSaving.value = true
    // The flag is released even when the request throws; the error then goes on to the caller.
    const isDone = await request().finally(() => (isSaving.value = false))
    if (isDone && isShown() && page.value === 'settings' && settings.value === context) then()
  }

  /** Saves what stands in the form, and goes on once all of it is saved. */
  const sendTyped = (
    perspective: Perspective,
    request: () => Promise<boolean>,
    then: () => void,
    { keepsEarlier = false } = {},
  ) => {
    // Fixed before the request, so the draft that gets settled is the one that was sent, even if
    // other settings are open by then.
    const key = draftKeyOf(settings.value.template?.id)
    const valueOf = (kept: unknown) => perspectiveOf(kept as Perspective)
    // A failed request leaves the draft unsettled. The follow-up needs both the request and the
    // settling to succeed.
    return send(
      async () => (await request()) && settleUnsavedEdit(key, perspective, { valueOf, keepsEarlier }),
      then,
    )
  }

  /** The id of the last one saved: one that another device has deleted meanwhile is made anew. */
  let savedId = 0

  // Saves only the scope of an official template, but texts and scope of the user's own. False
  // means that nothing was saved, whether the request failed or a newer version turned up.
  async function saveChanges(perspective: Perspective): Promise<boolean> {
    const context = settings.value
    const template = context.template!
    const { id } = template
    const isOwn = context.mode === 'edit'
    let newer: InsightTemplate | undefined
    const outcome = await changeInTurn(async () => {
      if (!isOwn) return updateTemplateScope(id, perspective.scope)
      const stored = await readTemplate(id)
      if (stored === null) return createInsightTemplate(perspective)
      // A conflict needs a stored version that differs from both the one opened and the one typed.
      // Opened with title A, stored as B and typed as C, the save stops; typed as B, it goes
      // through. If the stored version can't be read, the update is sent without this check.
      if (stored && isOther(stored, template) && isOther(stored, perspective)) newer = stored
      return newer ? null : updateInsightTemplate(id, perspective)
    })
    if (newer) {
      store.patchTemplateInHome(id, newer)
      // The form shows it, with what the user typed beside it.
      if (settings.value === context) settings.value = { ...context, template: newer }
    }
    if (outcome?.kind !== 'done') return false
    // A perspective made anew brings its own id in the answer; without one, the old id stays.
    savedId = (isOwn && (outcome.data as { id?: number } | null)?.id) || id
    // With the scope marked as confirmed, the next click on the card counts its memos instead of
    // opening the settings as a first use.
    store.patchTemplateInHome(id, { ...perspective, scope_confirmed: true })
    return true
  }

  const saveOnly = (perspective: Perspective) =>
    sendTyped(
      perspective,
      () => saveChanges(perspective),
      () => {
        if (settings.value.mode === 'edit') eventTracker.track('ai_insight_custom_edit')
        trackSetting('save')
        showHome()
      },
    )

  const saveAndStart = (perspective: Perspective, memoCount: number) => {
    const template = settings.value.template!
    // Looks at the texts alone: starting with just another scope is not tracked as an edit.
    const isEdited = hasOtherTexts(perspective, textsOf(template))
    return sendTyped(
      perspective,
      () => saveChanges(perspective),
      () => {
        if (isEdited) eventTracker.track('ai_insight_custom_edit')
        trackSetting('start')
        // The order matters: what was typed covers the opened template, and savedId covers its id,
        // so the run uses the perspective that now exists.
        const saved = { ...template, ...perspective, id: savedId, scope_confirmed: true }
        startRun(saved, 'setting', memoCount)
      },
      // Who starts a run has not chosen between two versions.
      { keepsEarlier: true },
    )
  }

  const create = (perspective: Perspective) =>
    sendTyped(
      perspective,
      async () => {
        const outcome = await changeInTurn(() => createInsightTemplate(perspective))
        if (outcome.kind !== 'done') return false
        eventTracker.track('ai_insight_custom_create')
        trackSetting('save_new', outcome.data?.id ?? 0)
        // Chosen and retained before the home is fetched. As send waits for the fetch, the home
        // page opens only after it has ended.
        store.setActiveCategoryId(INSIGHT_CATEGORY_IDS.custom)
        store.markRetainCategoryOnReturn()
        await store.fetchInsightHome()
        return true
      },
      showHome,
    )

  async function remove() {
    // Taken before the question is asked, so the answer applies to the perspective that was open
    // then.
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
      // Tracked once the request begins, so a deletion that fails is counted here too; the event
      // after it tells of success alone.
      trackSetting('delete')
      if ((await changeInTurn(() => deleteInsightTemplate(id))).kind !== 'done') return false
      eventTracker.track('ai_insight_custom_delete')
      store.markRetainCategoryOnReturn()
      // The draft goes only after the service has deleted the perspective; after a failure the
      // unsaved edit is still there.
      pageStorage.remove(draftKeyOf(id))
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
    resume,
    openSettings,
    leaveSettings,
    chooseCard,
    saveOnly,
    saveAndStart,
    create,
    remove,
  }
}
