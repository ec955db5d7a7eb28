import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

// A spread of a literal switches off the check for misspelt fields.
const spreadLiteral = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression.argument',
  message: 'Write the fields into the object itself.',
}

// What an error says is for people only if somebody wrote it for them.
const errorMessage = {
  selector:
    "MemberExpression[property.name='message'] > TSAsExpression[typeAnnotation.typeName.name='Error']",
  message: 'Ask failureText(error) what to tell: it knows a bug from a missing network, and reports it.',
}

// Each folder of src may use those behind it.
const layers = ['pages', 'components', 'mixins', 'composables', 'stores', 'services', 'utils', 'host']
const upwards = layers.slice(1).map((layer, at) => ({
  files: [`src/${layer}/**`],
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: layers.slice(0, at + 1).map((above) => `@/${above}/**`),
            message:
              'Lower folders know nothing of higher ones: move it down, or let the upper one register a hook.',
          },
        ],
      },
    ],
  },
}))

export default ts.config(
  { ignores: ['dist/', 'node_modules/', '.data/', '.cache/', 'android/', 'ios/', 'public/'] },
  js.configs.recommended,
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    // A plain style reaches every page that is open. What pages share stands in src/styles or in a block.
    files: ['src/pages/**/*.vue'],
    rules: { 'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }] },
  },
  {
    rules: {
      // The type checker knows the globals of each side better than a list here would.
      'no-undef': 'off',
      'no-restricted-syntax': ['error', spreadLiteral],
      'vue/no-restricted-syntax': ['error', spreadLiteral],
      'vue/no-v-html': 'error',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', caughtErrors: 'none' }],
    },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', spreadLiteral, errorMessage] },
  },
  ...upwards,
)
