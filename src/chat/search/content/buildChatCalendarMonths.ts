import { formatTime } from '@/core/i18n/formatTime';
import type { ChatDateTarget } from '@/store/messages';

export interface ChatCalendarDay {
  /** The day in the format "YYYY-MM-DD". */
  dateKey: string;
  day: number;
  /** Id of the day's first message. Undefined if the day has no messages. */
  messageId?: string;
}

export interface ChatCalendarMonth {
  /** The month in the format "YYYY-MM". */
  key: string;
  /** The time at which the month begins, in milliseconds. */
  monthStart: number;
  /**
   * The days in rows of seven, starting on Sunday. Undefined entries fill the first and the last
   * row.
   */
  days: (ChatCalendarDay | undefined)[];
}

export const DAYS_PER_WEEK = 7;

export const toDateKey = (time: Date | number): string => formatTime(new Date(time), 'YYYY-MM-DD');

/**
 * Returns all months from the first message until today. If the last message has a time in the
 * future, because a device's clock was wrong, continues until the month of that message.
 */
export function buildChatCalendarMonths(
  targets: ChatDateTarget[],
  now: number,
): ChatCalendarMonth[] {
  const today = new Date(Math.max(now, targets.at(-1)?.timestamp ?? 0));
  const messageIds = new Map(targets.map(({ dateKey, messageId }) => [dateKey, messageId]));
  const [year = 0, month = 0] = (targets[0]?.dateKey ?? toDateKey(now)).split('-').map(Number);

  const months: ChatCalendarMonth[] = [];
  for (let start = new Date(year, month - 1, 1); start <= today;) {
    const next = new Date(start.getFullYear(), start.getMonth() + 1, 1);
    const lastDay = next > today ? today.getDate() : new Date(+next - 1).getDate();
    const days: ChatCalendarMonth['days'] = Array.from({ length: start.getDay() });
    for (let day = 1; day <= lastDay; day += 1) {
      const dateKey = toDateKey(new Date(start.getFullYear(), start.getMonth(), day));
      days.push({ dateKey, day, messageId: messageIds.get(dateKey) });
    }
    while (days.length % DAYS_PER_WEEK) days.push(undefined);
    months.push({ key: formatTime(start, 'YYYY-MM'), monthStart: +start, days });
    start = next;
  }
  return months;
}
