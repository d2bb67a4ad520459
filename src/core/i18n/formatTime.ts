export type TimeValue = string | number;

const LOCAL_TIME = /^(\d{4})-(\d{2})-(\d{2}) (\d{2}):(\d{2}):(\d{2})$/;

/** What a pattern has for the parts of a time. */
export const TOKENS = /YYYY|MM|DD|HH|mm|ss|M|D/g;

/** Times as the backend writes them. Engines read those without a zone differently. */
export function toDate(value: TimeValue): Date {
  const parts = LOCAL_TIME.exec(String(value))?.slice(1).map(Number);
  if (!parts) return new Date(value);
  const [year = 0, month = 0, ...rest] = parts;
  return new Date(year, month - 1, ...(rest as [number]));
}

/**
 * Writes a time by a pattern such as "YYYY-MM-DD HH:mm:ss", which may come from a dictionary. One
 * that cannot be read gives nothing.
 */
export function formatTime(value: TimeValue | Date, pattern: string): string {
  const time = value instanceof Date ? value : toDate(value);
  if (Number.isNaN(time.getTime())) return '';
  const two = (part: number) => String(part).padStart(2, '0');
  const month = time.getMonth() + 1;
  const parts: Record<string, string> = {
    YYYY: String(time.getFullYear()).padStart(4, '0'),
    MM: two(month),
    DD: two(time.getDate()),
    HH: two(time.getHours()),
    mm: two(time.getMinutes()),
    ss: two(time.getSeconds()),
    M: String(month),
    D: String(time.getDate()),
  };
  return pattern.replace(TOKENS, (token) => parts[token] ?? token);
}
