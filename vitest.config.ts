import { availableParallelism } from 'node:os'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { textsByLanguage } from './scripts/textsByLanguage.ts'
import { alias } from './vite.config.ts'

const TIMED = 'tests/**/*.timed.test.ts'

/** Journeys start real programs on real ports, built once for all of them. */
const journeys = { globalSetup: 'tests/support/build.ts', testTimeout: 120_000, hookTimeout: 120_000 }

export default defineConfig({
  plugins: [vue(), textsByLanguage()],
  resolve: { alias },
  test: {
    // Machines that run much else besides are slow. What never comes still fails.
    expect: { poll: { timeout: 30_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{common,host,service,web,scripts}/**/*.test.ts'],
          // On a busy machine the first import of a heavy component alone can take seconds.
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
      {
        extends: true,
        test: {
          ...journeys,
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          exclude: [TIMED],
          // Each file keeps a browser or a desktop busy beside its own process.
          maxWorkers: Math.max(1, Math.floor(availableParallelism() / 2)),
          sequence: { groupOrder: 1 },
        },
      },
      {
        extends: true,
        // Files that compare times have the machine to themselves.
        test: { ...journeys, name: 'timed', include: [TIMED], maxWorkers: 1, sequence: { groupOrder: 2 } },
      },
    ],
  },
})
