import { getTextScale } from '@/ui/theme/textScale';
import { DAYS_OF_WEEK, type ChatCalendarMonth } from '../content/buildChatCalendarMonths';

export const getHeadingHeight = (): number => 18 + 22 * getTextScale();
export const WEEK_HEIGHT = 54;

const getWeekIndex = (dayIndex: number): number => Math.floor(dayIndex / DAYS_OF_WEEK);

/**
 * Returns the position and height of each month. The list needs them to draw only the visible
 * months.
 */
export function getMonthLayouts(months: ChatCalendarMonth[]): { offset: number; length: number }[] {
  let offset = 0;
  const headingHeight = getHeadingHeight();
  return months.map(({ days }) => {
    const layout = { offset, length: headingHeight + getWeekIndex(days.length) * WEEK_HEIGHT };
    offset += layout.length;
    return layout;
  });
}

/** Returns the scroll offset of the week that contains a day. */
export function getWeekOffset(months: ChatCalendarMonth[], dateKey: string): number | undefined {
  const layouts = getMonthLayouts(months);
  const monthIndex = months.findIndex(({ key }) => dateKey.startsWith(key));
  const dayIndex = months[monthIndex]?.days.findIndex((day) => day?.dateKey === dateKey) ?? -1;
  const layout = layouts[monthIndex];
  return layout && dayIndex >= 0 ? layout.offset + getWeekIndex(dayIndex) * WEEK_HEIGHT : undefined;
}
