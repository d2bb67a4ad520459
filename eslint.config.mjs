import hooks from 'eslint-plugin-react-hooks';
import ts from 'typescript-eslint';
import { house } from './scripts/lint/house.mjs';

const TEXT_SIZE = 'Property[key.name=/^(fontSize|lineHeight)$/]';

export default ts.config(
  {
    ignores: [
      'node_modules',
      'dist',
      '.expo',
      '.cache',
      '.data',
      'android',
      'ios',
      '**/*.js',
      '**/*.cjs',
      '**/*.mjs',
    ],
  },
  ...ts.configs.recommended,
  {
    files: ['**/*.ts', '**/*.tsx'],
    plugins: { 'react-hooks': hooks, house },
    rules: {
      ...hooks.configs.recommended.rules,
      'react-hooks/exhaustive-deps': 'error',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      '@typescript-eslint/consistent-type-imports': ['error', { disallowTypeAnnotations: false }],
      '@typescript-eslint/no-require-imports': [
        'error',
        { allow: ['\\.(png|jpg|webp|ttf|otf|json|lottie|wav)$'] },
      ],
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          name: 'date-fns',
          message: 'Its root brings all of it: import from "date-fns/format" and the like.',
          allowTypeImports: true,
        },
        {
          name: 'jotai',
          importNames: ['useAtom', 'useAtomValue'],
          message: 'They draw everything twice: "@/core/state" has its own.',
        },
      ],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-console': 'error',
      'house/reasons': 'error',
    },
  },
  {
    files: ['src/**/*.ts', 'src/**/*.tsx'],
    ignores: ['**/*.test.ts', '**/*.test.tsx'],
    rules: {
      'house/no-late-steps': 'error',
      'no-restricted-syntax': [
        'error',
        {
          selector: "CallExpression[callee.property.name='setOptions']",
          message: 'It ends the app on a screen that is kept ready: "useNoSwipeBack" looks first.',
        },
        {
          selector:
            "Property[key.name=/^(createdAt|transferTime|responseTime|endedAt|lastMessageTime)$/] CallExpression[callee.object.name='Date'][callee.property.name='now']",
          message: 'Other devices read it, whose clocks differ: take "getServerTime()".',
        },
        {
          selector:
            'CallExpression[callee.object.name=/^(MessageRepository|messages)$/][callee.property.name=/^(update|updateContent|deleteByIds|deleteAfter)$/], CallExpression[callee.object.name="MessageRepository"][callee.property.name="delete"]',
          message: 'The message may still wait for the database: "writeMessages" finds it.',
        },
        {
          selector: "JSXAttribute[name.name='className'] Literal[value=/(^|\\s)group(\\s|$)/]",
          message: 'Phones make one button of it, and VoiceOver reaches nothing inside.',
        },
        {
          selector: `:matches(${TEXT_SIZE}, ${TEXT_SIZE} > ConditionalExpression) > Literal`,
          message:
            'It stays as it is when a browser\'s user wants larger texts: take a class like "text-[14px]" or "textSize". Words in a picture keep their size with "[font-size:14px]".',
        },
      ],
    },
  },
  {
    files: [
      'src/core/diagnostics/**',
      'backend/**',
      'scripts/**',
      'e2e/**',
      'bench/**',
      'phone/**',
    ],
    rules: { 'no-console': 'off' },
  },
  {
    files: ['**/*.test.ts', '**/*.test.tsx'],
    rules: { '@typescript-eslint/no-require-imports': 'off', 'react-hooks/refs': 'off' },
  },
);
