import { toBackendLanguageTag } from './languages';

/**
 * Returns the tag for number and date formats. Android does not support "zh-TW" and would use the
 * device's language, so this function uses the longer tag "zh-Hant-TW".
 */
function toFormatLocale(language: string): string {
  const tag = toBackendLanguageTag(language);
  return tag === 'zh-TW' ? 'zh-Hant-TW' : tag;
}

// Cache the formatters, because creating a formatter is slow on phones, and some screens show many
// prices or dates.
const numberFormats = new Map<string, Intl.NumberFormat>();
const dayFormats = new Map<string, Intl.DateTimeFormat>();

/** Formats a number with the thousands separators of a language. */
export function formatNumber(value: number, language: string): string {
  const format = numberFormats.get(language) ?? new Intl.NumberFormat(toFormatLocale(language));
  numberFormats.set(language, format);
  return format.format(value);
}

/**
 * Formats a date without its time, in the device's time zone. `options` select the shown parts,
 * such as the weekday.
 */
export function formatDay(
  day: Date,
  language: string,
  options: Intl.DateTimeFormatOptions,
): string {
  const key = language + JSON.stringify(options);
  // A cached format keeps its time zone, but the user may travel to another one. So convert the day
  // to UTC, and format it in UTC.
  const format =
    dayFormats.get(key) ??
    new Intl.DateTimeFormat(toFormatLocale(language), { ...options, timeZone: 'UTC' });
  dayFormats.set(key, format);
  return format.format(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()));
}
