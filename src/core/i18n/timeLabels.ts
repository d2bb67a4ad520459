import { getServerTime } from '../api/serverTime';
import { formatTime, toDate, TOKENS, type TimeValue } from './formatTime';
import { i18n } from './i18n';

/** When something ends. What ends at midnight ends with the day before. */
export function formatExpireAt(value?: TimeValue | null, pattern = 'YYYY.MM.DD HH:mm'): string {
  if (!value) return '';
  const time = toDate(value);
  if (time.getHours() || time.getMinutes()) return formatTime(time, pattern);
  time.setDate(time.getDate() - 1);
  const day = formatTime(time, pattern.split(/\s/)[0] ?? pattern);
  return day && `${day} 24:00`;
}

const MINUTE_MS = 60_000;

/** When something happened: how long ago within a day, else the date. */
export function formatTimestamp(value: TimeValue): string {
  const time = toDate(value);
  const now = getServerTime();
  const minutes = Math.trunc((now - time.getTime()) / MINUTE_MS);
  if (minutes < 5) return i18n.t('刚刚');
  if (minutes < 60) return i18n.t('{{count}}分钟前', { count: minutes });
  const hours = Math.trunc(minutes / 60);
  if (hours < 24) return i18n.t('{{count}}小时前', { count: hours });
  const isThisYear = time.getFullYear() === new Date(now).getFullYear();
  return formatTime(time, isThisYear ? 'MM.DD HH:mm' : 'YYYY.MM.DD HH:mm');
}

const escapeSigns = (text: string) => text.replace(/[.+?^${}()|[\]\\*]/g, '\\$&');

/** The time that a text names, or false unless it is written just so in the pattern. */
export function isStrictDateTime(text: string, pattern = 'YYYY-MM-DD HH:mm:ss'): Date | false {
  const tokens = pattern.match(TOKENS) ?? [];
  const shape = escapeSigns(pattern).replace(TOKENS, ({ length }) =>
    length > 1 ? `(\\d{${length}})` : '(\\d+)',
  );
  const parts = new RegExp(`^${shape}$`).exec(text)?.slice(1);
  if (!parts) return false;
  const read = (...names: string[]) => {
    const place = tokens.findIndex((token) => names.includes(token));
    return place < 0 ? undefined : Number(parts[place]);
  };
  const time = new Date(
    read('YYYY') ?? new Date().getFullYear(),
    (read('MM', 'M') ?? 1) - 1,
    read('DD', 'D') ?? 1,
    read('HH') ?? 0,
    read('mm') ?? 0,
    read('ss') ?? 0,
  );
  // Days that no month has would have rolled over, and zeros may be missing.
  return formatTime(time, pattern) === text && time;
}
