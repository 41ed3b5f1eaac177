import { snackbarService } from '@web/kit'
import { ApiClient, environment, eventTracker } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import { useInsightTemplateStore } from '../store/insightTemplate'

export interface RatedInsight {
  chatId: string
  source?: string
  templateId?: number
  isFromHistory?: boolean
}

/** The log has always filed a perspective's insight in one way when it is new, and in another from the history. */
function businessOf({ source, isFromHistory }: RatedInsight): string {
  if (source === 'memo' || source === 'search' || source === 'recommended') return `${source}_insight`
  return isFromHistory ? 'search_insight' : 'recommended_insight'
}

/** False when it didn't arrive; the user has been told either way. */
export async function sendFeedback(insight: RatedInsight, isLiked: boolean): Promise<boolean> {
  const log = `${environment.configuration.serviceAddress}/logstores/action_log/track`
  const outcome = await ApiClient.callOtherDomain('GET', log, {
    APIVersion: '0.6.0',
    user_id: useRootStore().me?.id,
    user_action: isLiked ? 'like' : 'not_like',
    chat_id: insight.chatId,
    business: businessOf(insight),
  })
  if (outcome.kind !== 'done') return false
  snackbarService.success(translate('memoInsight.submit.success'))
  eventTracker.track('ai_insight_result_feedback', { rating: isLiked ? 'useful' : 'useless' })
  void useInsightTemplateStore().reportTemplateFeedback({
    template_id: insight.templateId ?? 0,
    feedback_type: isLiked ? 1 : 2,
    insight_source: insight.source === 'memo' && !insight.isFromHistory ? 'memo' : 'query',
  })
  return true
}
