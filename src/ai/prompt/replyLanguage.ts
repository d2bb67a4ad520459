/** The language of roles without a language setting. */
export const DEFAULT_REPLY_LANGUAGE_CODE = 'zh-TW';

/** The Chinese names of the reply languages, because the prompts are in Chinese. */
export const LANGUAGE_NAME_MAP: Readonly<Record<string, string>> = {
  zh: '簡體中文',
  'zh-TW': '繁體中文',
  en: '英語',
  ind: '印尼語',
  ko: '韓語',
  ja: '日語',
  es: '西班牙語',
  fr: '法語',
};

export const getReplyLanguageName = (code: string): string => LANGUAGE_NAME_MAP[code] ?? code;
