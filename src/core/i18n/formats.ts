import { toBackendLanguageTag } from './languages';

/** By its short name Android does not know Taiwan's Chinese, and writes in the device's language. */
function toLocale(language: string): string {
  const tag = toBackendLanguageTag(language);
  return tag === 'zh-TW' ? 'zh-Hant-TW' : tag;
}

/** A phone takes long to make one, and a shop has many prices, a calendar many days. */
const numberFormats = new Map<string, Intl.NumberFormat>();
const dayFormats = new Map<string, Intl.DateTimeFormat>();

/** A number with the marks between its thousands, as the language sets them. */
export function formatNumber(value: number, language: string): string {
  const format = numberFormats.get(language) ?? new Intl.NumberFormat(toLocale(language));
  numberFormats.set(language, format);
  return format.format(value);
}

/** The user's own day, in no time zone: a format keeps the one in which it was made, and users travel. */
export function formatDay(
  day: Date,
  language: string,
  options: Intl.DateTimeFormatOptions,
): string {
  const key = language + JSON.stringify(options);
  const format =
    dayFormats.get(key) ??
    new Intl.DateTimeFormat(toLocale(language), { ...options, timeZone: 'UTC' });
  dayFormats.set(key, format);
  return format.format(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()));
}
