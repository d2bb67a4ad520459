import { formatTime } from '@/core/i18n/formatTime';
import type { ChatDateTarget } from '@/store/messages';

export interface ChatCalendarDay {
  /** "YYYY-MM-DD" */
  dateKey: string;
  day: number;
  /** The first message of the day, if there are any. */
  messageId?: string;
}

export interface ChatCalendarMonth {
  /** "YYYY-MM" */
  key: string;
  /** Midnight at the start of the month. */
  monthStart: number;
  /** Rows of seven days, each from Sunday. Undefined before the first and after the last day. */
  days: (ChatCalendarDay | undefined)[];
}

export const DAYS_OF_WEEK = 7;

export const toDateKey = (time: Date | number): string => formatTime(new Date(time), 'YYYY-MM-DD');

/**
 * Returns the months from the first message until today. If the last message is in the future,
 * because a device had the wrong time, until that message.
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
