import { formatDay } from '@/core/i18n/formats';
import { DAYS_OF_WEEK } from '../content/buildChatCalendarMonths';

/** The names of the weekdays as short as the language allows, from Sunday on. */
export const getWeekdayNames = (language: string): string[] =>
  Array.from({ length: DAYS_OF_WEEK }, (_, day) =>
    // The 7th of January 2024 was a Sunday.
    formatDay(new Date(2024, 0, 7 + day), language, { weekday: 'narrow' }),
  );

/** A month of this year needs no year. */
export const getMonthName = (monthStart: number, now: number, language: string): string => {
  const isThisYear = new Date(monthStart).getFullYear() === new Date(now).getFullYear();
  return formatDay(new Date(monthStart), language, {
    month: 'long',
    ...(!isThisYear && { year: 'numeric' }),
  });
};

export const getDayName = (dateKey: string, language: string): string =>
  formatDay(new Date(`${dateKey}T12:00`), language, { dateStyle: 'full' });
