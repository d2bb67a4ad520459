import { format } from 'date-fns/format';
import { getMonthNames } from '@/roles/birthday';

interface ItemLabel {
  kind: 'month' | 'day';
  language: string;
  /** What follows a number, in the languages that count the months. */
  suffixes: { month: string; day: string };
}

/** How a wheel shows its month or day with that number. */
export function monthDayItemLabel(item: number, { kind, language, suffixes }: ItemLabel): string {
  const locale = getMonthNames(language);
  if (!locale) return `${item}${suffixes[kind]}`;
  return kind === 'day' ? String(item) : format(new Date(2000, item - 1, 1), 'MMM', { locale });
}
