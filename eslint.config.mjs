import hooks from 'eslint-plugin-react-hooks';
import ts from 'typescript-eslint';
import { house } from './scripts/lint/house.mjs';

const TEXT_SIZE = 'Property[key.name=/^(fontSize|lineHeight)$/]';

/** A text, or a piece of one, with these words. */
const says = (words) =>
  `:matches(Literal[value=/${words}/], TemplateElement[value.raw=/${words}/])`;

/** What says whom a touch meets, and the views that Android asks about it. Browsers ask each element. */
const TOUCH_RULE = `JSXAttribute[name.name=pointerEvents], Property[key.name=pointerEvents], ${says('pointer-events-')}`;
const ASKED =
  'JSXOpeningElement:matches([name.name=/^(View|[a-z]+)$/], [name.object.name=Animated][name.property.name=View])';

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
      'house/no-late-signals': 'error',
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
          selector:
            'CallExpression[callee.object.name=/^(MessageRepository|messages)$/][callee.property.name=/^insert(Batch)?$/]',
          message: 'The database may be late, busy or full: "writeMessages" keeps the message.',
        },
        {
          selector: `JSXAttribute[name.name='className'] ${says('(^|\\s)group(\\s|$)')}`,
          message: 'Phones make one button of it, and VoiceOver reaches nothing inside.',
        },
        {
          selector: `:matches(${TOUCH_RULE}):not(${ASKED} *)`,
          message: 'Android asks only a "View" of React Native: put one around it.',
        },
        {
          selector: `JSXOpeningElement:has(Property[key.name=fontFamily]) :matches(${says('font-(bold|extrabold|black)')}, Property[key.name=fontWeight]), CallExpression[callee.object.name=StyleSheet] Property[key.name=fontFamily]`,
          message:
            'Android draws it in the system\'s font: the app\'s fonts have one weight. Write "fontFamily" where the text stands, and no weight beside it.',
        },
        {
          selector: `:matches(JSXAttribute[name.name=className], VariableDeclarator[init.type=Literal]):has(${says('overflow-hidden')}):has(${says('(^|\\s)shadow(?!-none)')})`,
          message: 'An iPhone cuts this shadow off with the rest: write it as a "boxShadow".',
        },
        {
          selector: 'Literal[raw=/\\(\\?<[a-z]/i], TemplateElement[value.raw=/\\(\\?<[a-z]/i]',
          message: 'On phones "matchAll" forgets the names of groups: take them by their place.',
        },
        {
          selector:
            'CallExpression[callee.property.name=/^toLocale\\w*String$/][arguments.length>0]',
          message:
            'Android does not know every language by this name: take "formatNumber" or "formatDay".',
        },
        {
          selector: 'ObjectExpression > SpreadElement > LogicalExpression',
          message: 'Write "field: condition ? value : undefined", or add the field in an "if".',
        },
        {
          selector:
            ':matches(IfStatement, ConditionalExpression) > .test AwaitExpression, IfStatement > AwaitExpression.test',
          message: 'Await the result in a statement of its own, and give it a name.',
        },
        {
          selector: "JSXOpeningElement[name.name='BlurView']",
          message: 'An iPhone makes it stronger while it is out of sight: "Blur" does not change.',
        },
        {
          selector: "MemberExpression[property.name='toSorted']",
          message: 'Phones cannot: sort a copy.',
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
