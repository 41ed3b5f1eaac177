import type { TextSection } from './define'

/** Every section, in all languages. For the build and for tests: a page loads one language. */
export const sections = Object.values(
  import.meta.glob<TextSection>(['./*.ts', '!./*.test.ts', '!./define.ts', '!./catalogue.ts'], {
    eager: true,
    import: 'default',
  }),
)
