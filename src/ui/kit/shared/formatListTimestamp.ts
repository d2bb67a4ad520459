const WEEKDAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'] as const;

const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * Returns the number of calendar days since 1970. The calculation uses UTC, because local days can
 * have 23 or 25 hours.
 */
const countDaysSince1970 = (date: Date): number =>
  Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS;

const padToTwoDigits = (value: number): string => String(value).padStart(2, '0');

/**
 * Formats a time for lists: the time of day for today, the weekday for recent days, and the date
 * for older times.
 */
export function formatListTimestamp(
  timestamp: number,
  translate: (key: string) => string,
  now: number,
): string {
  const [date, today] = [new Date(timestamp), new Date(now)];
  const daysAgo = countDaysSince1970(today) - countDaysSince1970(date);
  if (daysAgo === 0)
    return `${padToTwoDigits(date.getHours())}:${padToTwoDigits(date.getMinutes())}`;
  if (daysAgo === 1) return translate('昨天');
  if (daysAgo > 1 && daysAgo < 7) return translate(WEEKDAYS[date.getDay()]!);

  const day = `${padToTwoDigits(date.getMonth() + 1)}-${padToTwoDigits(date.getDate())}`;
  const isThisYear = date.getFullYear() === today.getFullYear();
  return isThisYear ? day : `${date.getFullYear()}-${day}`;
}
