import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { enUS } from 'date-fns/locale/en-US';
import { id } from 'date-fns/locale/id';
import { parseISO } from 'date-fns/parseISO';

const MONTH_DAY_PATTERN = /^\d{2}-\d{2}$/;

/**
 * Adds a year to a birthday such as "06-15", so that it can be parsed as a date. The default year
 * is a leap year, so that "02-29" is valid.
 */
export function toMonthDayParseValue(value: string, year = 2000): string {
  const text = value.trim();
  return MONTH_DAY_PATTERN.test(text) ? `${year}-${text}` : text;
}

/** Parses a birthday such as "06-15". Returns null if the text is not a valid date. */
export function parseMonthDay(value?: string | null): Date | null {
  const date = parseISO(toMonthDayParseValue(value ?? ''));
  return isValid(date) ? date : null;
}

/**
 * Returns the locale for languages that write the month of a birthday as a name, such as "Jun 15".
 * Returns undefined for languages that write the month as a number.
 */
export function getMonthNameLocale(language: string) {
  const code = language.toLowerCase();
  if (code.startsWith('en')) return enUS;
  return code.startsWith('id') || code.startsWith('ind') ? id : undefined;
}

/** Formats a birthday for a language, such as "Jun 15". Returns an invalid birthday unchanged. */
export function formatMonthDayDisplay(value: string | null | undefined, language: string): string {
  const date = parseMonthDay(value);
  if (!date) return value ?? '';
  const locale = getMonthNameLocale(language);
  if (locale) return format(date, locale === id ? 'd MMM' : 'MMM d', { locale });
  const [month, day] = [date.getMonth() + 1, date.getDate()];
  return language.toLowerCase().startsWith('ko') ? `${month}월 ${day}일` : `${month}月${day}日`;
}
