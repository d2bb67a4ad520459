/**
 * The languages in which roles (AI characters) can reply, and into which messages can be
 * translated. Menus list the languages in this order. Each name is written in its own language.
 */
export const LANGUAGE_MAP: Readonly<Record<string, string>> = {
  zh: '简体中文',
  'zh-TW': '繁體中文',
  en: 'English',
  ind: 'Bahasa Indonesia',
  ko: '한국어',
  ja: '日本語',
  es: 'Español',
  fr: 'Français',
};

export const TRANSLATE_LANGUAGES: readonly string[] = Object.keys(LANGUAGE_MAP);
