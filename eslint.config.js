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
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', caughtErrors: 'none' },
      ],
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
