import { getTextScale } from '@/ui/theme/textScale';
import { DAYS_PER_WEEK, type ChatCalendarMonth } from '../content/buildChatCalendarMonths';

export const getMonthHeadingHeight = (): number => 18 + 22 * getTextScale();
export const WEEK_HEIGHT = 54;

const getWeekIndex = (dayIndex: number): number => Math.floor(dayIndex / DAYS_PER_WEEK);

/**
 * Returns the position and the height of each month. With these values, the list renders only the
 * visible months.
 */
export function getMonthLayouts(months: ChatCalendarMonth[]): { offset: number; length: number }[] {
  let offset = 0;
  const headingHeight = getMonthHeadingHeight();
  return months.map(({ days }) => {
    const layout = { offset, length: headingHeight + getWeekIndex(days.length) * WEEK_HEIGHT };
    offset += layout.length;
    return layout;
  });
}

/**
 * Returns the scroll offset of the week that contains a day, or undefined if the calendar does not
 * contain the day.
 */
export function getScrollOffsetForDate(
  months: ChatCalendarMonth[],
  dateKey: string,
): number | undefined {
  const layouts = getMonthLayouts(months);
  const monthIndex = months.findIndex(({ key }) => dateKey.startsWith(key));
  const dayIndex = months[monthIndex]?.days.findIndex((day) => day?.dateKey === dateKey) ?? -1;
  const layout = layouts[monthIndex];
  return layout && dayIndex >= 0 ? layout.offset + getWeekIndex(dayIndex) * WEEK_HEIGHT : undefined;
}
