/** What the service knows of the user's agent: whether it is set up, its settings, and the points that are left. */
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isNumber, isText, parseJson } from '@common/checks'
import { environment, newestWins } from '@web/services'
import { pageStorage } from '@web/store'
import { agentApi } from '../protocol/agentApi'
import { normalizeAgentName, normalizeInitialization } from '../protocol/agentOnboarding'
import {
  formatPoints,
  hasEntitlementQuota,
  normalizeAgentQuota,
  totalRemainingPoints,
} from '../protocol/agentQuota'
import { dataIn, recordOf, textOf } from '../protocol/loose'
import type { AgentInitialization, AgentSettings } from '../protocol/records'
import { currentUserId } from './agentInsightFollowup'
import type { ChatState } from './chatState'

/**
 * The service's answer is laid over these, so a setting that it leaves out takes the value given
 * here. Users take a copy, because `renameAgent` writes into the settings object in place.
 */
export const DEFAULT_SETTINGS: AgentSettings = {
  agent_name: '',
  memory_enabled: true,
  coldstart_context_enabled: true,
  sandbox_prefix: '',
  model_variant: '',
  effective_model: '',
  reasoning_effort: '',
  effective_reasoning_effort: '',
}

/** Tells the other windows of a new name. The time makes each change one, also back to an earlier name. */
const nameKey = () => `agent_name_${currentUserId()}`

/**
 * Each request notes the generation before it waits and checks it afterwards. The store ends the
 * generation when it resets, so an answer that was under way by then changes nothing here.
 */
export function createAccount({ generation, showFailure }: ChatState) {
  const initialization = shallowRef<AgentInitialization | null>(null)
  const initializing = ref(false)
  const settings = ref({ ...DEFAULT_SETTINGS })
  const quotaRaw = shallowRef<Record<string, unknown> | null>(null)

  const isInitialized = computed(() => initialization.value?.initialized ?? false)
  const quota = computed(() =>
    hasEntitlementQuota(quotaRaw.value) ? normalizeAgentQuota(quotaRaw.value) : null,
  )
  // A total named by the service goes before the sum worked out from the quota. It counts even
  // when the answer holds no entitlement quota and `quota` is null.
  const remainingPoints = computed(() => {
    const total = quotaRaw.value?.total_remaining_points
    return isNumber(total) ? total : totalRemainingPoints(quota.value)
  })

  /** A change is newer than any answer to a question that was asked before it. */
  const beginSettings = newestWins()

  function renameAgent(name: string): void {
    // Called for its effect alone: a `refreshSettings` that still waits is no longer the newest,
    // so its answer can't bring the old name back.
    beginSettings()
    settings.value.agent_name = name
    pageStorage.set(nameKey(), JSON.stringify({ name, at: environment.clock.now() }))
  }
  onScopeDispose(
    pageStorage.onOtherWindowChange((key) => {
      // For another key the record is empty and no name is found. The name is set directly, since
      // `renameAgent` would store it again and send it back to the other windows.
      const { name } = recordOf(key === nameKey() && parseJson(pageStorage.get(key)))
      if (isText(name)) settings.value.agent_name = name
    }),
  )

  /** A failure keeps what was known, so it never makes an agent that is in use look new. Null: nothing is known. */
  async function fetchInitialization({ silent = false } = {}) {
    const isCurrent = generation.note()
    const outcome = await agentApi.getInitializationStatus()
    if (!isCurrent()) return initialization.value
    if (outcome.kind === 'done') initialization.value = normalizeInitialization(outcome.data)
    else if (!silent) showFailure(outcome)
    return initialization.value
  }

  async function refreshSettings() {
    const isCurrent = generation.note()
    const isNewest = beginSettings()
    const outcome = await agentApi.getSettings()
    // The first check guards against a reset, the second against a rename, a save or a later
    // refresh that came while this one waited.
    if (!isCurrent() || !isNewest()) return settings.value
    // The defaults lie beneath, not the earlier settings, so a field missing from the answer goes
    // back to its default. Of the failures only a refusal is shown.
    if (outcome.kind === 'done') settings.value = { ...DEFAULT_SETTINGS, ...dataIn(outcome) }
    else if (outcome.kind === 'refused') showFailure(outcome)
    return settings.value
  }

  /** The name is saved by itself, all other settings together. */
  async function updateSettings(changes: Partial<AgentSettings>): Promise<boolean> {
    const isCurrent = generation.note()
    const merged = { ...settings.value, ...changes }
    // A call with only `memory_enabled: false` still sends five fields, the other four from the
    // current settings.
    const outcome = await agentApi.updateSettings(
      'agent_name' in changes
        ? { agent_name: normalizeAgentName(merged.agent_name) }
        : {
            memory_enabled: Boolean(merged.memory_enabled),
            coldstart_context_enabled: Boolean(merged.coldstart_context_enabled),
            sandbox_prefix: textOf(merged.sandbox_prefix),
            model_variant: textOf(merged.model_variant),
            reasoning_effort: textOf(merged.reasoning_effort),
          },
    )
    if (!isCurrent()) return outcome.kind === 'done'
    if (outcome.kind === 'done') {
      // A refresh asked for before the save may answer with the old values, so it has to lose its
      // place first.
      beginSettings()
      settings.value = { ...merged, ...dataIn(outcome) }
      if ('agent_name' in changes) renameAgent(settings.value.agent_name)
    } else showFailure(outcome)
    return outcome.kind === 'done'
  }

  async function refreshQuota() {
    const isCurrent = generation.note()
    const outcome = await agentApi.getQuota()
    // The whole record is kept, since `remainingPoints` reads the total from it. A failure is not
    // shown and leaves the earlier points standing.
    if (isCurrent() && outcome.kind === 'done') quotaRaw.value = recordOf(outcome.data)
    return quota.value
  }

  // With a known remainder, 0 or less means exceeded; the quota's own flag counts only when the
  // remainder is null. An agent that is set up is not in progress, even while `initializing` is
  // still true.
  return {
    initialization,
    initializing,
    isInitialized,
    /** There is no agent yet. False also while nothing is known. */
    isMissing: computed(() => initialization.value !== null && !isInitialized.value),
    canInitialize: computed(() => initialization.value?.can_initialize ?? false),
    isInitInProgress: computed(
      () => !isInitialized.value && (initializing.value || initialization.value?.status === 'initializing'),
    ),
    fetchInitialization,
    refreshAccess: () => fetchInitialization({ silent: true }),

    settings,
    agentName: computed(() => normalizeAgentName(settings.value.agent_name)),
    refreshSettings,
    updateSettings,
    renameAgent,

    quotaRaw,
    quota,
    totalRemainingPoints: remainingPoints,
    quotaExceeded: computed(() =>
      remainingPoints.value === null ? (quota.value?.exceeded ?? false) : remainingPoints.value <= 0,
    ),
    formattedRemainingPoints: computed(() => formatPoints(remainingPoints.value)),
    refreshQuota,
  }
}

export type Account = ReturnType<typeof createAccount>
