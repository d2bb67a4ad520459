import { formatDay } from '@/core/i18n/formats';
import { DAYS_PER_WEEK } from '../content/buildChatCalendarMonths';

/** Returns the shortest names of the weekdays, starting with Sunday. */
export const getWeekdayNames = (language: string): string[] =>
  Array.from({ length: DAYS_PER_WEEK }, (_, day) =>
    // January 7, 2024 was a Sunday.
    formatDay(new Date(2024, 0, 7 + day), language, { weekday: 'narrow' }),
  );

/** Returns the name of a month. Adds the year unless the month is in the current year. */
export const getMonthName = (monthStart: number, now: number, language: string): string => {
  const isThisYear = new Date(monthStart).getFullYear() === new Date(now).getFullYear();
  return formatDay(new Date(monthStart), language, {
    month: 'long',
    year: isThisYear ? undefined : 'numeric',
  });
};

export const formatFullDate = (dateKey: string, language: string): string =>
  formatDay(new Date(`${dateKey}T12:00`), language, { dateStyle: 'full' });
