import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { textsByLanguage } from './scripts/textsByLanguage.ts'
import { alias } from './vite.config.ts'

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
        // Journeys start real programs on real ports: one file after another keeps their times honest.
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          fileParallelism: false,
        },
      },
    ],
  },
})
