import * as languages from './languages';

const mockTexts: Record<string, Record<string, string>> = {
  en: { '你好，{{name}}': 'Hello, {{name}}', '提示: 1.5 倍': 'Hint: 1.5 times', 空: 'Empty' },
  ind: { '你好，{{name}}': 'Halo, {{name}}', 空: '' },
  ja: { 空: '空き' },
  ko: { 空: '비어 있음' },
  'zh-TW': {},
};
/** What a browser has from the start; a phone has all. */
let mockFirstTexts: typeof mockTexts | undefined;
let mockArrival: Promise<void> | undefined;
jest.mock('@/locales', () => ({
  firstTexts: mockFirstTexts ?? mockTexts,
  loadTexts: mockFirstTexts && ((language: string) => mockArrival!.then(() => mockTexts[language])),
}));
const mockGetLocales = jest.fn();
jest.mock('expo-localization', () => ({ getLocales: () => mockGetLocales() }));

/** The module as a start of the app loads it. */
function start(storedLanguage: string | null, deviceTag = 'en-GB') {
  localStorage.clear();
  if (storedLanguage !== null) localStorage.setItem('language', storedLanguage);
  mockGetLocales.mockReturnValue([{ languageTag: deviceTag }]);
  let loaded!: typeof import('.');
  jest.isolateModules(() => {
    loaded = require('.');
  });
  return loaded;
}

test.each([
  ['en-US', 'en', 'en', 'en', 'en_US'],
  ['id-ID', 'ind', 'id', 'id', 'id_ID'],
  ['ind', 'ind', 'id', 'id', 'id_ID'],
  ['in', 'en', 'en', 'en', 'en_US'],
  ['zh_Hant_TW', 'zh-TW', 'zh-TW', 'zh-tw', 'zh_TW'],
  ['zh-CN', 'zh-TW', 'zh-TW', 'zh-tw', 'zh_TW'],
  ['zh', 'en', 'en', 'en', 'en_US'],
  ['yue-HK', 'zh-TW', 'zh-TW', 'zh-tw', 'zh_TW'],
  ['ja_JP', 'ja', 'ja', 'ja', 'ja_JP'],
  ['jp', 'ja', 'ja', 'ja', 'ja_JP'],
  ['KO', 'ko', 'ko', 'ko', 'ko_KR'],
  ['fr', 'en', 'en', 'en', 'en_US'],
  ['', 'en', 'en', 'en', 'en_US'],
])('the tag "%s" is spoken as %s', (tag, language, backend, dates, picker) => {
  expect(languages.normalizeLanguageTag(tag)).toBe(language);
  expect(languages.toBackendLanguageTag(tag)).toBe(backend);
  expect(languages.getDateLocale(tag)).toBe(dates);
  expect(languages.getDateTimePickerLocale(tag, false)).toBe(picker);
});

test.each([
  ['ko-KR', 'ja-JP', 'ko'],
  ['fr', 'ja-JP', 'en'],
  [null, 'ja-JP', 'ja'],
  ['', 'id-ID', 'ind'],
])('stored "%s" on a device in %s starts in %s and is stored so', (stored, device, language) => {
  const { i18n, systemLanguage } = start(stored, device);
  expect(i18n.language).toBe(language);
  expect(localStorage.getItem('language')).toBe(language);
  expect(systemLanguage).toBe(device);
});

test('a device that does not list its locales still starts', () => {
  mockGetLocales.mockImplementationOnce(() => {
    throw new Error('no locales');
  });
  expect(start(null).i18n.language).toBe('en');
});

test('the page names the language in which it is written', () => {
  const { i18n } = start('ind');
  expect(document.documentElement.lang).toBe('id');
  void i18n.changeLanguage('ja');
  expect(document.documentElement.lang).toBe('ja');
});

test('texts fall back to English, then to the key, and keys are looked up whole', () => {
  const { i18n } = start('ind');
  expect(i18n.t('你好，{{name}}', { name: 'A & B' })).toBe('Halo, A & B');
  expect(i18n.t('空')).toBe('Empty');
  expect(i18n.t('提示: 1.5 倍')).toBe('Hint: 1.5 times');
  expect(i18n.t('没有: 译文.')).toBe('没有: 译文.');
});

describe('in a browser, where the texts arrive after the first page', () => {
  let arrive!: () => void;
  beforeEach(() => {
    mockFirstTexts = { en: { 消息: 'Messages' }, ja: { 消息: 'メッセージ' }, ko: {} };
    mockArrival = new Promise((resolve) => (arrive = resolve));
  });
  afterEach(() => (mockFirstTexts = undefined));

  test('the first page reads at once, and no key shows in place of a text on its way', async () => {
    const { i18n, textsReady } = start('ja');
    const isReady = textsReady();
    expect(i18n.t('消息')).toBe('メッセージ');
    expect(i18n.t('空')).toBe('');
    expect(i18n.t('没有译文')).toBe('');
    arrive();
    await isReady;
    expect(i18n.t('空')).toBe('空き');
    expect(i18n.t('提示: 1.5 倍')).toBe('Hint: 1.5 times');
    expect(i18n.t('没有译文')).toBe('没有译文');
  });

  test('a language is spoken once its texts are there, and the last choice counts', async () => {
    const { i18n, isLearned } = start('en');
    expect(isLearned('ko')).toBe(false);
    const changes = [i18n.changeLanguage('ja'), i18n.changeLanguage('ko')];
    expect(i18n.language).toBe('en');
    arrive();
    await Promise.all(changes);
    expect(i18n.language).toBe('ko');
    expect(isLearned('ko')).toBe(true);
    expect(i18n.t('空')).toBe('비어 있음');
  });

  test('texts that could not be read are asked for again', async () => {
    const { i18n, learn } = start('en');
    mockArrival = Promise.reject(new Error('a page of the hotel'));
    await expect(learn('ja')).rejects.toThrow('hotel');
    mockArrival = Promise.resolve();
    await i18n.changeLanguage('ja');
    expect(i18n.t('空')).toBe('空き');
  });
});
