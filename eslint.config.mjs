import hooks from 'eslint-plugin-react-hooks';
import ts from 'typescript-eslint';
import { house } from './scripts/lint/house.mjs';

const TEXT_SIZE = 'Property[key.name=/^(fontSize|lineHeight)$/]';

/** Selects strings and template strings that match a pattern. */
const textWith = (pattern) =>
  `:matches(Literal[value=/${pattern}/], TemplateElement[value.raw=/${pattern}/])`;

/**
 * All ways to set `pointerEvents`. Android ignores this setting on components other than
 * `VIEWS_WITH_POINTER_EVENTS`.
 */
const POINTER_EVENTS = `JSXAttribute[name.name=pointerEvents], Property[key.name=pointerEvents], ${textWith('pointer-events-')}`;
const VIEWS_WITH_POINTER_EVENTS =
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
          message:
            'This import adds the whole library to the build. Import single functions, for example from "date-fns/format".',
          allowTypeImports: true,
        },
        {
          name: 'jotai',
          importNames: ['useAtom', 'useAtomValue'],
          message: 'These hooks render every component twice. Import them from "@/core/state".',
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
          selector: `:matches(Literal[regex.pattern=/\\(\\?<[=!]/], TemplateElement[value.raw=/\\(\\?<[=!]/])`,
          message:
            'Safari before 16.4 does not know "(?<=" and "(?<!", and would not load the whole file. Capture the text before the match instead.',
        },
        {
          selector: "CallExpression[callee.property.name='setOptions']",
          message:
            'On a preloaded screen, this call crashes the app. Use "useDisableSwipeBack", which checks for that.',
        },
        {
          selector:
            "Property[key.name=/^(createdAt|transferTime|responseTime|endedAt|lastMessageTime)$/] CallExpression[callee.object.name='Date'][callee.property.name='now']",
          message: 'Other devices compare this time with their own clocks. Use "getServerTime()".',
        },
        {
          selector:
            'CallExpression[callee.object.name=/^(MessageRepository|messages|repository)$/][callee.property.name=/^(update|updateContent|deleteByIds|deleteAfter)$/], CallExpression[callee.object.name="MessageRepository"][callee.property.name="delete"]',
          message:
            'The message may not be in the database yet. Use "writeMessagesToDatabase", which also changes queued messages.',
        },
        {
          selector:
            'CallExpression[callee.object.name=/^(MessageRepository|messages|repository)$/][callee.property.name=/^insert(Batch)?$/]',
          message:
            'The database may be loading, busy or full. Use "writeMessagesToDatabase", which queues the message until it can be stored.',
        },
        {
          selector:
            ':matches(CallExpression[callee.property.name="inTransaction"], CallExpression[callee.name="withTransaction"]) > :function :matches(CallExpression[callee.object.name="MessageRepository"], CallExpression[callee.name=/^(getDatabase|runSQL|getFirst|getAll|withTransaction)$/])',
          message:
            'This call would wait forever for the end of the transaction. Use what the callback receives.',
        },
        {
          selector: `JSXAttribute[name.name='className'] ${textWith('(^|\\s)group(\\s|$)')}`,
          message:
            'On phones, the class "group" turns the element into a single button, and VoiceOver cannot reach the elements inside.',
        },
        {
          selector: `:matches(${POINTER_EVENTS}):not(${VIEWS_WITH_POINTER_EVENTS} *)`,
          message:
            'Android only supports "pointerEvents" on the "View" of React Native. Wrap the component in one.',
        },
        {
          selector: `JSXOpeningElement:has(Property[key.name=fontFamily]) :matches(${textWith('font-(bold|extrabold|black)')}, Property[key.name=fontWeight]), CallExpression[callee.object.name=StyleSheet] Property[key.name=fontFamily]`,
          message:
            'The app\'s fonts have only one weight, so Android would use the system\'s font here. Set "fontFamily" directly on the text, without a weight.',
        },
        {
          selector: `:matches(JSXAttribute[name.name=className], VariableDeclarator[init.type=Literal]):has(${textWith('overflow-hidden')}):has(${textWith('(^|\\s)shadow(?!-none)')})`,
          message:
            'On an iPhone, "overflow-hidden" also cuts off the shadow. Use the style "boxShadow".',
        },
        {
          selector: 'Literal[raw=/\\(\\?<[a-z]/i], TemplateElement[value.raw=/\\(\\?<[a-z]/i]',
          message: 'On phones, "matchAll" does not return named groups. Use numbered groups.',
        },
        {
          selector:
            'CallExpression[callee.property.name=/^toLocale\\w*String$/][arguments.length>0]',
          message:
            'Android does not support all of the app\'s languages here. Use "formatNumber" or "formatDay".',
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
          message: 'On an iPhone, "BlurView" becomes stronger while it is not visible. Use "Blur".',
        },
        {
          selector: "MemberExpression[property.name='toSorted']",
          message: 'Phones do not support "toSorted". Sort a copy.',
        },
        {
          selector: `:matches(${TEXT_SIZE}, ${TEXT_SIZE} > ConditionalExpression) > Literal`,
          message:
            'A fixed size ignores the text size that users set in their browser. Use a class like "text-[14px]", or "scaleFontSizeInBrowsers". For texts in an image, which must not grow, use "[font-size:14px]".',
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
