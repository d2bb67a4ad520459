import { formatTime } from '@/core/i18n/formatTime';
import type { ChatDateTarget } from '@/store/messages';

export interface ChatCalendarDay {
  /** In the format "YYYY-MM-DD". */
  dateKey: string;
  day: number;
  /** Id of the first message of the day. Undefined if there are none. */
  messageId?: string;
}

export interface ChatCalendarMonth {
  /** In the format "YYYY-MM". */
  key: string;
  /** The time at which the month begins. */
  monthStart: number;
  /**
   * Rows of seven days that begin on Sunday. Places before the first and after the last day of the
   * month are undefined.
   */
  days: (ChatCalendarDay | undefined)[];
}

export const DAYS_OF_WEEK = 7;

export const toDateKey = (time: Date | number): string => formatTime(new Date(time), 'YYYY-MM-DD');

/**
 * Returns the months from the first message until today. If the last message has a time in the
 * future, because a device had the wrong time, continues until that month.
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
    while (days.length % DAYS_OF_WEEK) days.push(undefined);
    months.push({ key: formatTime(start, 'YYYY-MM'), monthStart: +start, days });
    start = next;
  }
  return months;
}
