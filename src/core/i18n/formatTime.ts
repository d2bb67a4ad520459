/** A timestamp in milliseconds, or a date string from the backend. */
export type DateStringOrTimestampMs = string | number;

const TIME_WITHOUT_ZONE_PATTERN = /^(\d{4})-(\d{2})-(\d{2}) (\d{2}):(\d{2}):(\d{2})$/;

export const DATE_PATTERN_TOKENS = /YYYY|MM|DD|HH|mm|ss|M|D/g;

/**
 * Converts a time from the backend to a `Date`. Strings without a time zone are in the device's
 * time zone. Do not pass them to `new Date`, because JavaScript engines parse them differently.
 */
export function parseTime(value: DateStringOrTimestampMs): Date {
  const parts = TIME_WITHOUT_ZONE_PATTERN.exec(String(value))?.slice(1).map(Number);
  if (!parts) return new Date(value);
  const [year = 0, month = 0, day = 1, hours = 0, minutes = 0, seconds = 0] = parts;
  return new Date(year, month - 1, day, hours, minutes, seconds);
}

/** Formats a time by a pattern such as "YYYY-MM-DD HH:mm:ss". Returns '' for an invalid time. */
export function formatTime(value: DateStringOrTimestampMs | Date, pattern: string): string {
  const time = value instanceof Date ? value : parseTime(value);
  if (Number.isNaN(time.getTime())) return '';
  const toTwoDigits = (part: number) => String(part).padStart(2, '0');
  const month = time.getMonth() + 1;
  const parts: Record<string, string> = {
    YYYY: String(time.getFullYear()).padStart(4, '0'),
    MM: toTwoDigits(month),
    DD: toTwoDigits(time.getDate()),
    HH: toTwoDigits(time.getHours()),
    mm: toTwoDigits(time.getMinutes()),
    ss: toTwoDigits(time.getSeconds()),
    M: String(month),
    D: String(time.getDate()),
  };
  return pattern.replace(DATE_PATTERN_TOKENS, (token) => parts[token] ?? token);
}
