import type { Locale } from 'date-fns';
import { setDefaultOptions } from 'date-fns/setDefaultOptions';
import { i18n } from './i18n';
import { getDateLocale, type DateLocale } from './languages';

/* eslint-disable @typescript-eslint/no-require-imports --
   The locale must be there when a screen draws its first date; an import would run all four at
   every start. */
const loadLocale: Record<DateLocale, () => Locale | undefined> = {
  en: () => undefined,
  id: () => (require('date-fns/locale/id') as typeof import('date-fns/locale/id')).id,
  ja: () => (require('date-fns/locale/ja') as typeof import('date-fns/locale/ja')).ja,
  ko: () => (require('date-fns/locale/ko') as typeof import('date-fns/locale/ko')).ko,
  'zh-tw': () => (require('date-fns/locale/zh-TW') as typeof import('date-fns/locale/zh-TW')).zhTW,
};
/* eslint-enable @typescript-eslint/no-require-imports */

function applyDateLocale(language: string): void {
  setDefaultOptions({ locale: loadLocale[getDateLocale(language)]() });
}

// Dates formatted without a locale of their own speak the language of the app from now on.
applyDateLocale(i18n.language);
i18n.on('languageChanged', applyDateLocale);
