/*
 * Keeps the perspectives that the insight home shows, the category and perspective that are
 * chosen, and the lists for choosing templates. The home is read through `readHome`, which puts in
 * the present names of tags, while the other lists come straight from the service. A reading
 * replaces its list as a whole, and the readings share one `error`. Getters derive the active
 * group and the marks for new templates from these lists. Actions that change something at the
 * service answer only whether it worked and leave the lists as they are.
 */
import dayjs from 'dayjs'
import { defineStore } from 'pinia'
import { HOUR_MS } from '@common/durations'
import { INSIGHT_CATEGORY_IDS, type InsightHomeGroup, type InsightTemplate } from '@common/insight/records'
import { ApiClient, newerWins, type Outcome, servicePath } from '@web/services'
import { readHome } from '../scope/readHome'
import { isGroup } from '../scope/templates'

interface TemplateChoice {
  template_id: number
  insight_source?: 'memo' | 'query'
}

export interface TemplateFeedback extends TemplateChoice {
  /** 1 for a like, 2 for the opposite. */
  feedback_type: 1 | 2
}

const TEMPLATES = '/memo/insight/templates'
const NEW_FOR_DAYS = 30

/**
 * Stands outside the store, so that overlapping readings of the home share it. The function that a
 * call returns tells, after the wait, whether that reading is still the latest.
 */
const beginHome = newerWins()
const defaultGroup = (groups: InsightHomeGroup[]) =>
  groups.find((group) => isGroup(group, 'featured')) ?? groups[0]

/** The perspectives of the insight home, and the one that is being run. */
export const useInsightTemplateStore = defineStore('insightTemplate', {
  state: () => ({
    homeGroups: [] as InsightHomeGroup[],
    homeLoading: false,
    /** Since this page began: the sidebar then stops saying that something is new there. */
    wasHomeOpened: false,
    error: null as string | null,
    /** Null stands for the default. */
    activeCategoryId: null as number | null,
    /** The next reading of the home leaves the user in their category. */
    retainCategoryOnReturn: false,
    currentTemplate: null as InsightTemplate | null,

    // The lists below are for a view that offers all templates to choose one's own from. The home has its groups.
    templateList: [] as InsightTemplate[],
    templatesWithCategory: [] as { templates: InsightTemplate[] }[],
    templatesWithCategoryFetchedAt: null as number | null,
    loading: false,
  }),
  getters: {
    // An id that is no longer among the groups falls back to the first group, not to the featured
    // one. With no groups at all the result is null.
    activeHomeGroup: ({ homeGroups, activeCategoryId }): InsightHomeGroup | null =>
      (activeCategoryId === null
        ? defaultGroup(homeGroups)
        : (homeGroups.find(({ category_id }) => category_id === activeCategoryId) ?? homeGroups[0])) ?? null,
    // These are the templates of the groups themselves, not copies; `patchTemplateInHome` relies
    // on that.
    homeTemplates: ({ homeGroups }) => homeGroups.flatMap(({ templates }) => templates),
    /** Of every list that has been read. */
    knownTemplates(): InsightTemplate[] {
      // Nothing is filtered out, so a perspective that stands in several lists appears several
      // times.
      const ofCategories = this.templatesWithCategory.flatMap(({ templates }) => templates)
      return [...this.templateList, ...ofCategories, ...this.homeTemplates]
    },
    hasInsightHomeNew(): boolean {
      return this.homeTemplates.some(({ is_new }) => is_new)
    },
    // `diff` counts whole days and drops the rest: a template made 30 days and 23 hours ago is
    // still new, one of 31 days isn't. Without `created_at` it never counts as new.
    hasInsightTemplateNewInCategories: ({ templatesWithCategory }): boolean =>
      templatesWithCategory
        .flatMap(({ templates }) => templates)
        .some(({ created_at }) => created_at && dayjs().diff(dayjs(created_at), 'day') <= NEW_FOR_DAYS),
  },
  actions: {
    /** In the background nobody is told of a failure, and what the user is looking at stays. */
    async fetchInsightHome({ inBackground = false } = {}) {
      const isNewer = beginHome()
      // Remembered so that a category picked during the wait can be told from the one that was
      // active before.
      const chosenBefore = this.activeCategoryId
      this.homeLoading = true
      // Once true it stays true; a reading in the background doesn't set it.
      this.wasHomeOpened ||= !inBackground
      const outcome = await readHome({ silent: inBackground })
      // An overtaken reading changes nothing more. `homeLoading` stays on too, for the newer
      // reading to turn off.
      if (!isNewer()) return
      this.homeLoading = false
      this.error = outcome.kind === 'done' ? null : outcome.message
      this.homeGroups = outcome.kind === 'done' ? outcome.data : []
      if (inBackground) return

      // If the reading began in category 1 and the user went to 2 meanwhile, 2 is kept even
      // without the flag.
      const isWanted = this.retainCategoryOnReturn || this.activeCategoryId !== chosenBefore
      // A wanted category must also exist in the new groups. Null matches none of them, so it
      // gives way to the id of the default group, or to the featured id when there are no groups.
      if (!isWanted || !this.homeGroups.some(({ category_id }) => category_id === this.activeCategoryId))
        this.activeCategoryId = defaultGroup(this.homeGroups)?.category_id ?? INSIGHT_CATEGORY_IDS.featured
      // The flag serves one reading. Those in the background have returned above and don't use it
      // up.
      this.retainCategoryOnReturn = false
    },
    setActiveCategoryId(id: number | null) {
      this.activeCategoryId = id
    },
    markRetainCategoryOnReturn(retains = true) {
      this.retainCategoryOnReturn = retains
    },
    setCurrentTemplate(template: InsightTemplate | null) {
      this.currentTemplate = template
    },
    // The loop goes on after a match, since the same perspective may stand in more than one group.
    patchTemplateInHome(templateId: number, patch: Partial<InsightTemplate>) {
      for (const template of this.homeTemplates)
        if (template.id === templateId) Object.assign(template, patch)
    },
    resetCurrentTemplate() {
      this.currentTemplate = null
    },

    async fetchTemplateList() {
      this.loading = true
      this.takeTemplateList(await ApiClient.get<InsightTemplate[]>(TEMPLATES))
      this.loading = false
    },
    /** Those that the user has put into a list of their own. */
    async fetchUserTemplateList() {
      const outcome = await ApiClient.get<{ data?: InsightTemplate[] } | null>(`${TEMPLATES}/user_list`)
      // This answer has its list one level deeper. It is lifted out here so that both kinds of
      // reading can go through `takeTemplateList`; an empty answer becomes an empty list.
      this.takeTemplateList(
        outcome.kind === 'done' ? { ...outcome, data: outcome.data?.data ?? [] } : outcome,
      )
    },
    takeTemplateList(outcome: Outcome<InsightTemplate[]>) {
      this.error = outcome.kind === 'done' ? null : outcome.message
      this.templateList = outcome.kind === 'done' && Array.isArray(outcome.data) ? outcome.data : []
      // Fills only an empty choice: a perspective chosen earlier stays, even if the new list lacks
      // it.
      this.currentTemplate ??= this.templateList[0] ?? null
    },
    /** Read once an hour, unless it is forced. */
    async fetchUserTemplateListWithCategory({ force = false } = {}) {
      const readAt = this.templatesWithCategoryFetchedAt
      // Null means that no reading has succeeded yet, so the service is asked.
      if (!force && readAt !== null && Date.now() - readAt < HOUR_MS) return
      const outcome = await ApiClient.get<{ templates: InsightTemplate[] }[]>(`${TEMPLATES}/with_category`)
      const isRead = outcome.kind === 'done' && Array.isArray(outcome.data)
      this.error = outcome.kind === 'done' ? null : outcome.message
      this.templatesWithCategory = isRead ? outcome.data : []
      // Only a usable answer sets the time. When the first reading fails it stays null, and the
      // next call asks again without `force`.
      if (isRead) this.templatesWithCategoryFetchedAt = Date.now()
    },
    async addUserTemplate({ template_id, insight_source = 'query' }: TemplateChoice) {
      const outcome = await ApiClient.post(`${TEMPLATES}/user_list`, { template_id, insight_source })
      return outcome.kind === 'done'
    },
    async removeUserTemplate({ template_id, insight_source = 'query' }: TemplateChoice) {
      const path = `${TEMPLATES}/user_list${servicePath`/${template_id}`}`
      // A refusal comes back as false.
      return (await ApiClient.delete(path, { insight_source })).kind === 'done'
    },

    // `insight_source` is taken out to give it its default; the other fields are sent as they
    // came.
    async reportTemplateFeedback({ insight_source = 'query', ...feedback }: TemplateFeedback) {
      const outcome = await ApiClient.post('/memo/insight/template/feedback', { ...feedback, insight_source })
      return outcome.kind === 'done'
    },
  },
})
