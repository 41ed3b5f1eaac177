import { computed, onScopeDispose, ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { useReviewRuleStore } from './reviewRule'

/** For a view that shows the rule's form with its page of tags: reads the rule now, and saves when either is left. */
export function useRulePages() {
  const { t } = useI18n()
  const rule = useReviewRuleStore()
  const isChoosingTags = ref(false)
  void rule.getReviewSetting()
  onScopeDispose(rule.leave)

  return {
    isChoosingTags,
    tagsTitle: computed(() =>
      t('components.sheetPages.insight.filterTags.title', { count: rule.form.selected_tags.length }),
    ),
    closeFilterTags() {
      isChoosingTags.value = false
      void rule.saveReviewSetting()
    },
  }
}
