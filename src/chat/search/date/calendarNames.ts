import { toBackendLanguageCode } from '@/core/i18n';
import { DAYS_OF_WEEK } from '../content/buildChatCalendarMonths';

const SUNDAY = new Date(2024, 0, 7, 12);

/** Android knows Taiwan's Chinese by its whole name only. */
const toLocale = (language: string): string =>
  language === 'zh-TW' ? 'zh-Hant-TW' : toBackendLanguageCode(language);

/** A phone takes its time to make one, and a calendar has hundreds of days. */
const formats = new Map<string, Intl.DateTimeFormat>();

function write(time: Date | number, language: string, options: Intl.DateTimeFormatOptions): string {
  const key = language + JSON.stringify(options);
  const format = formats.get(key) ?? new Intl.DateTimeFormat(toLocale(language), options);
  formats.set(key, format);
  return format.format(time);
}

/** The names of the weekdays as short as the language allows, from Sunday on. */
export const getWeekdayNames = (language: string): string[] =>
  Array.from({ length: DAYS_OF_WEEK }, (_, day) =>
    write(new Date(SUNDAY).setDate(SUNDAY.getDate() + day), language, { weekday: 'narrow' }),
  );

/** A month of this year needs no year. */
export const getMonthName = (monthStart: number, now: number, language: string): string => {
  const isThisYear = new Date(monthStart).getFullYear() === new Date(now).getFullYear();
  return write(monthStart, language, {
    month: 'long',
    ...(!isThisYear && { year: 'numeric' }),
  });
};

export const getDayName = (dateKey: string, language: string): string =>
  write(new Date(`${dateKey}T12:00`), language, { dateStyle: 'full' });
