import { defineStore } from 'pinia'
import { INSIGHT_CATEGORY_IDS, type InsightHomeGroup, type InsightTemplate } from '@common/insight/records'
import { ApiClient, newerWins } from '@web/services'
import { getInsightHome } from '../api/insightTemplates'
import { followRenamedTags } from '../scope/followRenamedTags'
import { isGroup } from '../scope/templates'

export interface TemplateFeedback {
  template_id: number
  /** 1 for a like, 2 for the opposite. */
  feedback_type: 1 | 2
  insight_source?: 'memo' | 'query'
}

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
  }),
  getters: {
    activeHomeGroup: ({ homeGroups, activeCategoryId }): InsightHomeGroup | null =>
      (activeCategoryId === null
        ? defaultGroup(homeGroups)
        : (homeGroups.find(({ category_id }) => category_id === activeCategoryId) ?? homeGroups[0])) ?? null,
    homeTemplates: ({ homeGroups }) => homeGroups.flatMap(({ templates }) => templates),
    hasInsightHomeNew(): boolean {
      return this.homeTemplates.some(({ is_new }) => is_new)
    },
  },
  actions: {
    /** In the background nobody is told of a failure, and what the user is looking at stays. */
    async fetchInsightHome({ inBackground = false } = {}) {
      const isNewer = beginHome()
      const chosenBefore = this.activeCategoryId
      this.homeLoading = true
      this.wasHomeOpened ||= !inBackground
      const outcome = await getInsightHome({ silent: inBackground })
      if (outcome.kind === 'done') await followRenamedTags(outcome.data)
      if (!isNewer()) return
      this.homeLoading = false
      this.error = outcome.kind === 'done' ? null : outcome.message
      this.homeGroups = outcome.kind === 'done' ? outcome.data : []
      if (inBackground) return

      const isWanted = this.retainCategoryOnReturn || this.activeCategoryId !== chosenBefore
      if (!isWanted || !this.homeGroups.some(({ category_id }) => category_id === this.activeCategoryId))
        this.activeCategoryId = defaultGroup(this.homeGroups)?.category_id ?? INSIGHT_CATEGORY_IDS.featured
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
    patchTemplateInHome(templateId: number, patch: Partial<InsightTemplate>) {
      for (const template of this.homeTemplates)
        if (template.id === templateId) Object.assign(template, patch)
    },
    async reportTemplateFeedback({ insight_source = 'query', ...feedback }: TemplateFeedback) {
      const outcome = await ApiClient.post('/memo/insight/template/feedback', { ...feedback, insight_source })
      return outcome.kind === 'done'
    },
  },
})
