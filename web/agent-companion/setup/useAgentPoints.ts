/*
 * Keeps the agent's quota and the pricing notice, and derives the percentage that is left. A load
 * replaces both with what the answer holds, or clears both when it fails. Data from elsewhere can
 * renew the quota alone.
 */
import { computed, shallowRef } from 'vue'
import { percentageOf } from '@common/numbers'
import {
  agentApi,
  type AgentQuota,
  hasEntitlementQuota,
  normalizeAgentQuota,
  normalizeUsageQuota,
  peakNoticeDialog,
  type PeakNoticeDialog,
} from '@web/agent'

/**
 * The usage reading is tried only where the first finds nothing and the data has no entitlement
 * quota.
 */
const quotaIn = (data: unknown) =>
  normalizeAgentQuota(data) ?? (hasEntitlementQuota(data) ? null : normalizeUsageQuota(data))

/** The points that the agent has left today. */
export function useAgentPoints() {
  const agentUsage = shallowRef<AgentQuota | null>(null)
  const agentPricingExplanation = shallowRef<PeakNoticeDialog | null>(null)
  let isLoading = false

  function show(data: unknown) {
    agentUsage.value = quotaIn(data)
    agentPricingExplanation.value = peakNoticeDialog(data)
  }

  async function loadAgentQuota() {
    if (isLoading) return
    isLoading = true
    const outcome = await agentApi.getQuota()
    isLoading = false
    show(outcome.kind === 'done' ? outcome.data : null)
  }

  const usageRemainingPercent = computed(() => {
    // An unknown quota counts as full, so nothing looks used up before the first answer.
    if (!agentUsage.value || agentUsage.value.unlimited) return 100
    const { limit, remaining } = agentUsage.value
    return percentageOf(remaining ?? 0, limit ?? 0)
  })

  return {
    agentUsage,
    agentPricingExplanation,
    usageRemainingPercent,
    loadAgentQuota,
    // Data without a quota keeps the last one.
    updateAgentUsageFromPayload: (data: unknown) =>
      void (agentUsage.value = quotaIn(data) ?? agentUsage.value),
    forgetPoints: () => show(null),
  }
}
