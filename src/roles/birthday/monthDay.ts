import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { enUS } from 'date-fns/locale/en-US';
import { id } from 'date-fns/locale/id';
import { parseISO } from 'date-fns/parseISO';

const MONTH_DAY = /^\d{2}-\d{2}$/;

/** A whole date for a birthday, which has no year. 2000 had a 29th of February. */
export function toMonthDayParseValue(value: string, year = 2000): string {
  const text = value.trim();
  return MONTH_DAY.test(text) ? `${year}-${text}` : text;
}

/** The birthday as a day of the calendar, at midnight where the user is. */
export function readMonthDay(value?: string | null): Date | null {
  const date = parseISO(toMonthDayParseValue(value ?? ''));
  return isValid(date) ? date : null;
}

/**
 * The locale of the languages that name their months; the others count them. It is named here,
 * since a birthday may be written in another language than the app's.
 */
export function getMonthNames(language: string) {
  const code = language.toLowerCase();
  if (code.startsWith('en')) return enUS;
  return code.startsWith('id') || code.startsWith('ind') ? id : undefined;
}

/** A birthday as people of the language write it. */
export function formatMonthDayDisplay(value: string | null | undefined, language: string): string {
  const date = readMonthDay(value);
  if (!date) return value ?? '';
  const locale = getMonthNames(language);
  if (locale) return format(date, locale === id ? 'd MMM' : 'MMM d', { locale });
  const [month, day] = [date.getMonth() + 1, date.getDate()];
  return language.toLowerCase().startsWith('ko') ? `${month}월 ${day}일` : `${month}月${day}日`;
}
