import { format } from 'date-fns/format';
import { getDaysInMonth } from 'date-fns/getDaysInMonth';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { getMonthNameLocale } from '@/roles/birthday';
import { WheelColumn } from './WheelColumn';

const createNumbersUpTo = (max: number) => Array.from({ length: max }, (_, index) => index + 1);

const MONTHS = createNumbersUpTo(12);

/** Creates a date. If the month has fewer days than `day`, uses the last day of the month. */
function createDateWithClampedDay(year: number, month: number, day: number): Date {
  const lastDay = getDaysInMonth(new Date(year, month - 1));
  return new Date(year, month - 1, Math.min(day, lastDay));
}

interface MonthDayPickerProps {
  value: Date;
  onChange: (value: Date) => void;
}

interface WheelLabelOptions {
  kind: 'month' | 'day';
  language: string;
  /**
   * The words after a number, such as "月" (month) and "日" (day), for languages that write the month
   * as a number.
   */
  suffixes: { month: string; day: string };
}

/** Returns the text for a month or a day, such as "Mar" and "15", or "3月" and "15日". */
function monthDayItemLabel(item: number, { kind, language, suffixes }: WheelLabelOptions): string {
  const locale = getMonthNameLocale(language);
  if (!locale) return `${item}${suffixes[kind]}`;
  return kind === 'day' ? String(item) : format(new Date(2000, item - 1, 1), 'MMM', { locale });
}

/**
 * Two wheels for the month and the day. Keeps the year of `value`, which determines the length of
 * February.
 */
export function MonthDayPicker({ value, onChange }: MonthDayPickerProps) {
  const { t, i18n } = useTranslation();
  const [year, month, day] = [value.getFullYear(), value.getMonth() + 1, value.getDate()];
  const dayCount = getDaysInMonth(value);
  // A short month reduces the day, for example from 31 January to 29 February. Remember the chosen
  // day, so that March shows 31 again.
  const [chosenDay, setChosenDay] = useState(day);
  const isDayReducedToFit = chosenDay > day && day === dayCount;
  const suffixes = { month: t('月'), day: t('日') };
  const createLabelGetter = (kind: 'month' | 'day') => (item: number) =>
    monthDayItemLabel(item, { kind, language: i18n.language, suffixes });

  return (
    <View className="h-[200px] w-full flex-row">
      <View
        pointerEvents="none"
        className="absolute inset-x-0 top-20 h-10 border-y border-text/10"
      />
      <WheelColumn
        label={t('月')}
        items={MONTHS}
        value={month}
        onChange={(selected) =>
          onChange(createDateWithClampedDay(year, selected, isDayReducedToFit ? chosenDay : day))
        }
        getLabel={createLabelGetter('month')}
      />
      <WheelColumn
        key={dayCount}
        label={t('日')}
        items={createNumbersUpTo(dayCount)}
        value={day}
        onChange={(selected) => {
          setChosenDay(selected);
          onChange(createDateWithClampedDay(year, month, selected));
        }}
        getLabel={createLabelGetter('day')}
      />
    </View>
  );
}
