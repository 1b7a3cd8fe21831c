import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import accessibility from 'eslint-plugin-vuejs-accessibility'
import { defineConfig, globalIgnores } from 'eslint/config'
import ts from 'typescript-eslint'
import { layers } from './eslint.layers.js'

export default defineConfig(
  globalIgnores(['dist*/', 'data/', 'android/', 'ios/', 'test-results/']),
  { files: ['**/*.{ts,vue}'], extends: [ts.configs.recommended] },
  vue.configs['flat/recommended'],
  accessibility.configs['flat/recommended'],
  {
    files: ['**/*.{ts,vue}'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      '@typescript-eslint/consistent-type-imports': 'error',
      'vuejs-accessibility/label-has-for': ['error', { required: { some: ['nesting', 'id'] } }],
      // The server writes its SQL as run`INSERT …`.
      // const { password, ...shown } = member: everything but that.
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      '@typescript-eslint/no-unused-expressions': ['error', { allowTaggedTemplates: true }],
    },
  },
  {
    // These rules need the types: every template would have them worked out anew, a second project once more.
    files: ['**/*.ts'],
    languageOptions: { parserOptions: { project: './tsconfig.lint.json' } },
    rules: {
      '@typescript-eslint/no-floating-promises': [
        'error',
        {
          // Never rejects, and hardly any caller waits for it.
          allowForKnownSafeCalls: [
            {
              from: 'file',
              name: 'setUserPreference',
              path: 'www/js/clientservices/account/preferencesService.ts',
            },
          ],
        },
      ],
      '@typescript-eslint/no-misused-promises': 'error',
      '@typescript-eslint/await-thenable': 'error',
    },
  },
  {
    files: ['www/**/*.{ts,vue}'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['toSorted', 'toReversed', 'toSpliced'].map((property) => ({
          property,
          message: 'Phones with iOS 15 do not have it: change a copy.',
        })),
      ],
    },
  },
  {
    files: ['**/*.vue'],
    rules: {
      // Screen templates are named after their screen: habits.mood.vue.
      'vue/multi-word-component-names': 'off',
      // The types say which props may be absent.
      'vue/require-default-prop': 'off',
      // Fields write into their screen's `vm`.
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      // Handlers whose promise a component waits for.
      'vue/prop-name-casing': ['error', 'camelCase', { ignoreProps: ['onUpdate:modelValue'] }],
      // Without its marks, VoiceOver takes a list for plain text.
      'vuejs-accessibility/no-redundant-roles': ['error', { ul: ['list'], ol: ['list'] }],
      'vue/no-restricted-syntax': [
        'error',
        {
          selector: 'VElement[name=/^[uo]l$/] > VStartTag:not(:has(VAttribute[key.name="role"]))',
          message: 'VoiceOver needs role="list" here.',
        },
      ],
      'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
    },
  },
  { files: ['**/*.test.ts'], rules: { 'vue/one-component-per-file': 'off' } },
  layers,
  prettier,
)
