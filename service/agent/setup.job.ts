import type { JobKind } from '../jobs/jobs'
import { pause } from '../simulation/ai'

const SETUP_MS = 1500

/** There is nothing to prepare here, but clients are built for a setup that takes a while. */
export const agentSetupJob: JobKind<null, void> = {
  name: 'agent-setup',
  afterRestart: 'resume',
  run: (job) => pause(job, SETUP_MS),
}
