import * as languages from './languages';

const mockTexts: Record<string, Record<string, string>> = {
  en: { '你好，{{name}}': 'Hello, {{name}}', '提示: 1.5 倍': 'Hint: 1.5 times', 空: 'Empty' },
  ind: { '你好，{{name}}': 'Halo, {{name}}', 空: '' },
  ja: { 空: '空き' },
  ko: { 空: '비어 있음' },
  'zh-TW': {},
};
/** The texts that a browser has at the start. Undefined for a phone, which has all texts. */
let mockFirstTexts: typeof mockTexts | undefined;
let mockLoading: Promise<void> | undefined;
jest.mock('@/locales', () => ({
  translationsLoadedAtStart: mockFirstTexts ?? mockTexts,
  translationLoader:
    mockFirstTexts && ((language: string) => mockLoading!.then(() => mockTexts[language])),
}));
const mockGetLocales = jest.fn();
jest.mock('expo-localization', () => ({ getLocales: () => mockGetLocales() }));

/** Loads the module again, to simulate an app start. */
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
])('the tag "%s" selects the language %s', (tag, language, backend, dates, picker) => {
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
])(
  'with "%s" stored on a device in %s, the app starts in %s and stores that',
  (stored, device, language) => {
    const { i18n, systemLanguage } = start(stored, device);
    expect(i18n.language).toBe(language);
    expect(localStorage.getItem('language')).toBe(language);
    expect(systemLanguage).toBe(device);
  },
);

test('the app starts in English on a device without a list of locales', () => {
  mockGetLocales.mockImplementationOnce(() => {
    throw new Error('no locales');
  });
  expect(start(null).i18n.language).toBe('en');
});

test('the lang attribute of the page follows the language', () => {
  const { i18n } = start('ind');
  expect(document.documentElement.lang).toBe('id');
  void i18n.changeLanguage('ja');
  expect(document.documentElement.lang).toBe('ja');
});

test('missing texts fall back to English, then to the key, and separators in keys have no effect', () => {
  const { i18n } = start('ind');
  expect(i18n.t('你好，{{name}}', { name: 'A & B' })).toBe('Halo, A & B');
  expect(i18n.t('空')).toBe('Empty');
  expect(i18n.t('提示: 1.5 倍')).toBe('Hint: 1.5 times');
  expect(i18n.t('没有: 译文.')).toBe('没有: 译文.');
});

describe('in a browser, which loads most texts after the first page', () => {
  let finishLoading!: () => void;
  beforeEach(() => {
    mockFirstTexts = { en: { 消息: 'Messages' }, ja: { 消息: 'メッセージ' }, ko: {} };
    mockLoading = new Promise((resolve) => (finishLoading = resolve));
  });
  afterEach(() => (mockFirstTexts = undefined));

  test('the first page has its texts immediately, and missing texts are empty until they are loaded', async () => {
    const { i18n, waitForTranslations: waitForTexts } = start('ja');
    const isReady = waitForTexts();
    expect(i18n.t('消息')).toBe('メッセージ');
    expect(i18n.t('空')).toBe('');
    expect(i18n.t('没有译文')).toBe('');
    finishLoading();
    await isReady;
    expect(i18n.t('空')).toBe('空き');
    expect(i18n.t('提示: 1.5 倍')).toBe('Hint: 1.5 times');
    expect(i18n.t('没有译文')).toBe('没有译文');
  });

  test('a change of language waits for its texts, and the last choice wins', async () => {
    const { i18n, isLanguageLoaded, switchLanguage } = start('en');
    expect(isLanguageLoaded('ko')).toBe(false);
    const changes = [switchLanguage('ja'), switchLanguage('ko')];
    expect(i18n.language).toBe('en');
    finishLoading();
    await Promise.all(changes);
    expect(i18n.language).toBe('ko');
    expect(isLanguageLoaded('ko')).toBe(true);
    expect(i18n.t('空')).toBe('비어 있음');
  });

  test('texts are loaded again after a failure', async () => {
    const { i18n, loadLanguage, switchLanguage } = start('en');
    mockLoading = Promise.reject(new Error('The response is a web page'));
    await expect(loadLanguage('ja')).rejects.toThrow('web page');
    mockLoading = Promise.resolve();
    await switchLanguage('ja');
    expect(i18n.t('空')).toBe('空き');
  });
});
