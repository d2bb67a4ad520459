import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { findMissingAndUnusedTranslations } from './findMissingAndUnusedTranslations';
import {
  checkDictionaries,
  type Dictionaries,
  type DictionaryCheckExemptions,
} from './checkDictionaries';

describe('findMissingAndUnusedTranslations', () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-texts-'));
  const write = (file: string, source: string) => {
    fs.mkdirSync(path.dirname(path.join(folder, file)), { recursive: true });
    fs.writeFileSync(path.join(folder, file), source);
  };
  const check = (...keys: string[]) => findMissingAndUnusedTranslations(folder, new Set(keys));

  beforeEach(() => fs.mkdirSync(folder, { recursive: true }));
  afterEach(() => fs.rmSync(folder, { recursive: true }));

  test('reports all texts for users that have no dictionary entry', () => {
    write(
      'chat/Title.tsx',
      `const LABELS = { open: '打开', '键': 1 };
       const title = isOpen ? '关闭' : t('取消');
       const name = t(isTest ? 'beta' : 'final');
       const joined = \`共\${count}条\`;
       export const Title = () => <Text hint="提示">你好</Text>;`,
    );
    expect(check('取消').missing).toEqual([
      'chat/Title.tsx:1 "打开" has no dictionary entry',
      'chat/Title.tsx:2 "关闭" has no dictionary entry',
      'chat/Title.tsx:3 "beta" has no dictionary entry',
      'chat/Title.tsx:3 "final" has no dictionary entry',
      'chat/Title.tsx:4 "共\${count}条" has no dictionary entry',
      'chat/Title.tsx:5 "提示" has no dictionary entry',
      'chat/Title.tsx:5 "你好" has no dictionary entry',
    ]);
  });

  test('ignores texts for developers and for the AI', () => {
    write('core/a.ts', `logger.log('日志', x); throw new ApiError('错误'); reportError('报告');`);
    write('ai/b.ts', `export const prompt = '你是一个角色' + i18n.t('名称');`);
    write('devtools/c.ts', `export const title = '开发';`);
    write('core/a.test.ts', `test('测试', () => {});`);
    expect(check().missing).toEqual(['ai/b.ts:1 "名称" has no dictionary entry']);
  });

  test('an entry is used if its key appears in the code or matches a template', () => {
    write('a.ts', `const key = '打开'; t(\`gift.\${code}.name\`);`);
    expect(check('打开', 'gift.ring.name', 'gift.ring.price', '关闭').unused).toEqual([
      'gift.ring.price',
      '关闭',
    ]);
  });
});

describe('checkTables', () => {
  const exceptions: DictionaryCheckExemptions = {
    lineBreaks: { 一: ['ja'] },
    spaceBefore: {},
    spaceAfter: { 共计: ['en'] },
  };
  const valid: Dictionaries = {
    en: { '{{a}}在{{b}}': '{{b}} has {{a}}', '一\n二': 'one\ntwo', 共计: 'Total ' },
    id: { '{{a}}在{{b}}': '{{a}} di {{b}}', '一\n二': 'satu\ndua', 共计: 'Total' },
    ja: { '{{a}}在{{b}}': '{{b}}の{{a}}', '一\n二': '一、二', 共计: '合計' },
    ko: { '{{a}}在{{b}}': '{{b}}의 {{a}}', '一\n二': '하나\n둘', 共计: '합계' },
    zh_tw: { '{{a}}在{{b}}': '{{a}}在{{b}}', '一\n二': '一\n二', 共计: '共計' },
  };

  test('accepts valid dictionaries', () =>
    expect(checkDictionaries(valid, exceptions)).toEqual([]));

  test.each([
    ['en', '{{a}}在{{b}}', '{{b}} has {{b}}', 'placeholders'],
    ['id', '一\n二', 'satu dua', 'line breaks'],
    ['en', '共计', 'Total', 'must end with a space'],
    ['ko', '共计', ' 합계', 'must not begin with a space'],
    ['ko', '共计', '', 'is empty'],
    ['en', '共计', 'Total： ', '"："'],
    ['ja', '共计', '合計!', '"!"'],
    ['zh_tw', '共计', '共计', '"计"'],
  ] as const)('reports an invalid text: %s, key %j, text %j', (language, key, text, fault) => {
    const tables = { ...valid, [language]: { ...valid[language], [key]: text } };
    expect(checkDictionaries(tables, exceptions)).toEqual([expect.stringContaining(fault)]);
  });

  test('reports missing and unsorted keys', () => {
    const { 共计: total = '', ...rest } = valid.ko;
    expect(checkDictionaries({ ...valid, ko: rest }, exceptions)).toEqual([
      'ko.json has no entry for "共计"',
    ]);
    expect(checkDictionaries({ ...valid, ko: { 共计: total, ...rest } }, exceptions)).toEqual([
      'ko.json is not sorted: "{{a}}在{{b}}" is in the wrong place',
    ]);
  });
});
