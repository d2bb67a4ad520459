import type * as Detector from 'franc-min';

/** For shorter texts, the detected language is often wrong. */
const MIN_TEXT_LENGTH = 10;

/**
 * Maps the detector's language codes (ISO 639-3) to the app's codes. The detector does not
 * distinguish traditional and simplified Chinese, so both are mapped to `zh-TW`.
 */
const APP_LANGUAGE_BY_ISO_CODE: Readonly<Record<string, string>> = {
  cmn: 'zh-TW',
  zho: 'zh-TW',
  eng: 'en',
  ind: 'ind',
  jpn: 'ja',
  kor: 'ko',
  spa: 'es',
  fra: 'fr',
};

/**
 * Loads the language detector when it is first used, because loading it at the start would delay
 * the app.
 */
const loadDetector = () =>
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- an import would load it at app start
  require('franc-min') as typeof Detector;

/**
 * Returns the most probable language of a text. Returns null if the text is too short or the app
 * does not support the language.
 */
export function detectLanguage(text?: string): string | null {
  if (!text || text.length < MIN_TEXT_LENGTH) return null;
  return APP_LANGUAGE_BY_ISO_CODE[loadDetector().franc(text)] ?? null;
}

export const isSameLanguage = (text: string, languageCode: string): boolean =>
  detectLanguage(text) === languageCode;
