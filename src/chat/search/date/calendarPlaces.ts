import { getTextScale } from '@/ui/theme/textScale';
import { DAYS_OF_WEEK, type ChatCalendarMonth } from '../content/buildChatCalendarMonths';

export const getHeadingHeight = (): number => 18 + 22 * getTextScale();
export const WEEK_HEIGHT = 54;

const getWeek = (cell: number): number => Math.floor(cell / DAYS_OF_WEEK);

/**
 * Returns the position and height of each month. The list needs them to draw only the visible
 * months.
 */
export function getMonthPlaces(months: ChatCalendarMonth[]): { offset: number; length: number }[] {
  let offset = 0;
  const headingHeight = getHeadingHeight();
  return months.map(({ days }) => {
    const place = { offset, length: headingHeight + getWeek(days.length) * WEEK_HEIGHT };
    offset += place.length;
    return place;
  });
}

/** Returns the scroll offset of the week that contains a day. */
export function getWeekOffset(months: ChatCalendarMonth[], dateKey: string): number | undefined {
  const places = getMonthPlaces(months);
  const month = months.findIndex(({ key }) => dateKey.startsWith(key));
  const cell = months[month]?.days.findIndex((day) => day?.dateKey === dateKey) ?? -1;
  const place = places[month];
  return place && cell >= 0 ? place.offset + getWeek(cell) * WEEK_HEIGHT : undefined;
}
