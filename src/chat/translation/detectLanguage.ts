import type * as Detector from 'franc-min';

/** Shorter texts say too little of their language. */
const MIN_LENGTH = 10;

/** The detector cannot tell the two Chinese scripts apart. */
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

/** It prepares itself for all languages when it loads, which an import would do at every start. */
const loadDetector = () =>
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- loaded when it is first asked
  require('franc-min') as typeof Detector;

/** The language that a text is most likely written in, or null when that cannot be told. */
export function detectLanguage(text?: string): string | null {
  if (!text || text.length < MIN_LENGTH) return null;
  return APP_CODES[loadDetector().franc(text)] ?? null;
}

export const isSameLanguage = (text: string, languageCode: string): boolean =>
  detectLanguage(text) === languageCode;
