import { getServerTime } from '../api/serverTime';
import {
  DATE_PATTERN_TOKENS,
  formatTime,
  parseTime,
  type DateStringOrTimestampMs,
} from './formatTime';
import { i18n } from './i18n';

/** Formats the end of a period. Midnight is written as 24:00 of the day before. */
export function formatExpireAt(
  value?: DateStringOrTimestampMs | null,
  pattern = 'YYYY.MM.DD HH:mm',
): string {
  if (!value) return '';
  const time = parseTime(value);
  if (time.getHours() || time.getMinutes()) return formatTime(time, pattern);
  time.setDate(time.getDate() - 1);
  const datePattern = pattern.split(/\s/)[0] ?? pattern;
  const date = formatTime(time, datePattern);
  return date && `${date} 24:00`;
}

const MINUTE_MS = 60_000;

/**
 * Formats a past time. Times in the last 24 hours become texts such as "5 minutes ago", and older
 * times become dates.
 */
export function formatTimestamp(value: DateStringOrTimestampMs): string {
  const time = parseTime(value);
  const now = getServerTime();
  const minutesAgo = Math.trunc((now - time.getTime()) / MINUTE_MS);
  if (minutesAgo < 5) return i18n.t('刚刚');
  if (minutesAgo < 60) return i18n.t('{{count}}分钟前', { count: minutesAgo });
  const hoursAgo = Math.trunc(minutesAgo / 60);
  if (hoursAgo < 24) return i18n.t('{{count}}小时前', { count: hoursAgo });
  const isThisYear = time.getFullYear() === new Date(now).getFullYear();
  return formatTime(time, isThisYear ? 'MM.DD HH:mm' : 'YYYY.MM.DD HH:mm');
}

const escapeRegExp = (text: string) => text.replace(/[.+?^${}()|[\]\\*]/g, '\\$&');

/**
 * Parses a date and time. Returns false if the text does not match the pattern exactly, or if the
 * date or time does not exist.
 */
export function isStrictDateTime(text: string, pattern = 'YYYY-MM-DD HH:mm:ss'): Date | false {
  const tokens = pattern.match(DATE_PATTERN_TOKENS) ?? [];
  const source = escapeRegExp(pattern).replace(DATE_PATTERN_TOKENS, ({ length }) =>
    length > 1 ? `(\\d{${length}})` : '(\\d+)',
  );
  const values = new RegExp(`^${source}$`).exec(text)?.slice(1);
  if (!values) return false;
  const getValue = (...names: string[]) => {
    const index = tokens.findIndex((token) => names.includes(token));
    return index < 0 ? undefined : Number(values[index]);
  };
  const time = new Date(
    getValue('YYYY') ?? new Date().getFullYear(),
    (getValue('MM', 'M') ?? 1) - 1,
    getValue('DD', 'D') ?? 1,
    getValue('HH') ?? 0,
    getValue('mm') ?? 0,
    getValue('ss') ?? 0,
  );
  // Format the result again and compare it with the text. This detects dates that do not exist,
  // such as February 30, and wrong leading zeros.
  return formatTime(time, pattern) === text && time;
}
