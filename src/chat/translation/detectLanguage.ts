import type * as Detector from 'franc-min';

/** The minimum length of texts. For shorter ones, the detected language is often wrong. */
const MIN_LENGTH = 10;

/**
 * Maps the detector's language codes (ISO 639-3) to those of the app. The detector has the same
 * code for traditional and simplified Chinese.
 */
const APP_CODES: Readonly<Record<string, string>> = {
  cmn: 'zh-TW',
  zho: 'zh-TW',
  eng: 'en',
  ind: 'ind',
  jpn: 'ja',
  kor: 'ko',
  spa: 'es',
  fra: 'fr',
};

/** Loads the detector on first use, because its initialization would slow down each app start. */
const loadDetector = () =>
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- an import would load it at app start
  require('franc-min') as typeof Detector;

/**
 * Returns the most likely language of a text. Returns null if the text is too short or the app does
 * not support the language.
 */
export function detectLanguage(text?: string): string | null {
  if (!text || text.length < MIN_LENGTH) return null;
  return APP_CODES[loadDetector().franc(text)] ?? null;
}

export const isSameLanguage = (text: string, languageCode: string): boolean =>
  detectLanguage(text) === languageCode;
