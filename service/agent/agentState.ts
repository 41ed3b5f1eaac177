/** Whether an account has an agent, and what it is called. */
import type { Backend } from '../backend'
import { findJob } from '../jobs/jobs'
import { readDocument, writeDocument } from '../storage/documents'
import { agentSetupJob } from './setup.job'

const SETUP_KEY = 'setup'
export const DEFAULT_AGENT_NAME = 'Agent'

/**
 * The fraction is cut off where it is exactly zero, so whole seconds give a short form: 0 becomes
 * 1970-01-01T00:00:00Z, while 1.5 would keep its .500.
 */
export const isoTime = (seconds: number): string => new Date(seconds * 1000).toISOString().replace('.000', '')

const setupOf = (backend: Backend, account: number) =>
  findJob(backend, agentSetupJob, account, { key: SETUP_KEY })

export function initializationOf(backend: Backend, account: number) {
  const setup = setupOf(backend, account)
  const initialized = setup?.status === 'completed'
  const isRunning = setup?.status === 'running'
  // A missing setup and one that ended without completing look alike here: the status is null and
  // can_initialize is true.
  return {
    status: initialized ? 'initialized' : isRunning ? 'initializing' : null,
    initialized,
    can_initialize: !initialized && !isRunning,
    user_md_imported: false,
    imported_memory_count: 0,
    initialized_at: initialized ? isoTime(setup.ended_at!) : null,
  }
}

/**
 * Removes whatever setup job is found under the key, without looking at its status, and then
 * starts another under the same key.
 */
export function beginSetup(backend: Backend, account: number): void {
  const failed = setupOf(backend, account)
  if (failed) backend.jobs.remove(failed.id)
  backend.jobs.start(agentSetupJob, account, null, SETUP_KEY)
}

export const DEFAULT_SETTINGS = {
  agent_name: DEFAULT_AGENT_NAME,
  memory_enabled: true,
  coldstart_context_enabled: true,
  sandbox_prefix: '',
  model_variant: '',
  reasoning_effort: '',
}
export type AgentSettings = typeof DEFAULT_SETTINGS

/**
 * Stored values lie over the defaults, so an account without the document gets the defaults, as
 * does a field that the document lacks.
 */
export const settingsOf = (backend: Backend, account: number): AgentSettings => ({
  ...DEFAULT_SETTINGS,
  ...readDocument<AgentSettings>(backend, account, 'agent-settings')?.value,
})

/**
 * Writes the merged whole, defaults included. After that a new default no longer reaches this
 * account.
 */
export function changeSettings(backend: Backend, account: number, change: Partial<AgentSettings>): void {
  writeDocument(backend, account, 'agent-settings', { ...settingsOf(backend, account), ...change })
}
