import regexp from 'eslint-plugin-regexp'
import vue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'
import { layers } from './scripts/lint/layers.mjs'
import { styles } from './scripts/lint/styles.mjs'

export default tseslint.config(
  { ignores: ['dist/**', 'node_modules/**', '.cache/**'] },
  ...tseslint.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: tseslint.parser } },
  },
  {
    plugins: { kovra: { rules: { layers, styles } } },
    rules: {
      'kovra/layers': 'error',
      'kovra/styles': 'error',
      'vue/multi-word-component-names': 'off',
      // Whoever shows markup says in a comment why it is safe.
      'vue/no-v-html': 'error',
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', caughtErrors: 'none' },
      ],
    },
  },
  {
    // Each text may come from others, and be as long as they like. These two find the expressions that would look at it
    // again and again.
    files: ['{common,host,scripts,service,web}/**'],
    ignores: ['**/*.test.ts'],
    plugins: { regexp },
    rules: {
      'regexp/no-super-linear-backtracking': 'error',
      'regexp/no-super-linear-move': 'error',
    },
  },
  {
    files: ['web/data/**/*.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'CallExpression[callee.property.name=/^(anyOf|startsWithAnyOf|uniqueKeys)$/]',
          message:
            "The client's own web view walks through whole tables for this, and fails on empty ones. Use rowsWith.",
        },
      ],
    },
  },
)
