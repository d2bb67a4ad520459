import type { Locale } from 'date-fns';
import { setDefaultOptions } from 'date-fns/setDefaultOptions';
import { i18n } from './i18n';
import { getDateLocale, type DateLocale } from './languages';

/* eslint-disable @typescript-eslint/no-require-imports --
   The first date on a screen already needs the locale, so it must load synchronously. Imports would
   load all locales at each start. */
const localeLoaders: Record<DateLocale, () => Locale | undefined> = {
  en: () => undefined,
  id: () => (require('date-fns/locale/id') as typeof import('date-fns/locale/id')).id,
  ja: () => (require('date-fns/locale/ja') as typeof import('date-fns/locale/ja')).ja,
  ko: () => (require('date-fns/locale/ko') as typeof import('date-fns/locale/ko')).ko,
  'zh-tw': () => (require('date-fns/locale/zh-TW') as typeof import('date-fns/locale/zh-TW')).zhTW,
};
/* eslint-enable @typescript-eslint/no-require-imports */

function setDateLocale(language: string): void {
  setDefaultOptions({ locale: localeLoaders[getDateLocale(language)]() });
}

// Use the language of the app for all dates that are formatted without a locale.
setDateLocale(i18n.language);
i18n.on('languageChanged', setDateLocale);
