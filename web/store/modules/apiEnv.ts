import { defineStore } from 'pinia'
import type { ApiEnvironment } from '@web/services'

const known = (env: string): ApiEnvironment => (env === 'test' || env === 'pre' ? env : 'prod')

/** Which installation of the service the client talks to. It outlives sign-out. */
export const useApiEnvStore = defineStore('apiEnv', {
  state: () => ({ env: 'prod' as ApiEnvironment }),
  persist: { key: 'kovra_api_env' },
  actions: {
    restoreState(restored: { env: string }) {
      this.env = known(restored.env)
    },
    updateApiEnv(env: string) {
      this.env = known(env)
    },
  },
})
