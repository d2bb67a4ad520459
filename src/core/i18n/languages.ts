/**
 * The languages that the interface supports. Simplified Chinese is not among them: the Chinese
 * texts in the code are only translation keys.
 */
export const supportedLanguages = ['zh-TW', 'en', 'ind', 'ja', 'ko'] as const;

export type AppLanguage = (typeof supportedLanguages)[number];

const LANGUAGE_PREFIXES: [prefix: string, language: AppLanguage][] = [
  ['en', 'en'],
  ['id', 'ind'],
  ['ind', 'ind'],
  ['yue', 'zh-TW'],
  ['zh-', 'zh-TW'],
  ['ja', 'ja'],
  ['jp', 'ja'],
  ['ko', 'ko'],
];

/**
 * Returns the interface language for any language tag, or English if the app does not support it.
 */
export function normalizeLanguageTag(tag?: string | null): AppLanguage {
  const name = (tag ?? '').toLowerCase().replaceAll('_', '-');
  return LANGUAGE_PREFIXES.find(([prefix]) => name.startsWith(prefix))?.[1] ?? 'en';
}

// Indonesian is "ind" in the app and "id" on the backend.
export const toBackendLanguageCode = (code: string): string => (code === 'ind' ? 'id' : code);
export const toFrontendLanguageCode = (code: string): string => (code === 'id' ? 'ind' : code);

export const toBackendLanguageTag = (tag?: string | null): string =>
  toBackendLanguageCode(normalizeLanguageTag(tag));

/** Returns the language for the names of AI models, which exist only in two languages. */
export const toModelDisplayLocale = (tag?: string | null): 'zh-TW' | 'en' =>
  normalizeLanguageTag(tag) === 'zh-TW' ? 'zh-TW' : 'en';

const DATE_LOCALES = { en: 'en', ind: 'id', 'zh-TW': 'zh-tw', ja: 'ja', ko: 'ko' } as const;

export type DateLocale = (typeof DATE_LOCALES)[AppLanguage];

export const getDateLocale = (tag?: string | null): DateLocale =>
  DATE_LOCALES[normalizeLanguageTag(tag)];

const DATE_TIME_PICKER_LOCALES = {
  ind: 'id_ID',
  'zh-TW': 'zh_TW',
  ja: 'ja_JP',
  ko: 'ko_KR',
} as const;

export function getDateTimePickerLocale(tag: string | null | undefined, is24Hour: boolean): string {
  const language = normalizeLanguageTag(tag);
  if (language === 'en') return is24Hour ? 'en_GB' : 'en_US';
  return DATE_TIME_PICKER_LOCALES[language];
}
