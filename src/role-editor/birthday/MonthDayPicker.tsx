import { format } from 'date-fns/format';
import { getDaysInMonth } from 'date-fns/getDaysInMonth';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { getMonthNameLocale } from '@/roles/birthday';
import { WHEEL_ITEM_HEIGHT, WHEEL_PADDING, WheelColumn } from './WheelColumn';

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
  /**
   * The day that the user has chosen. A short month reduces `day`, for example from 31 January to 29
   * February, but March shows 31 again.
   */
  const [chosenDay, setChosenDay] = useState(day);
  const suffixes = { month: t('月'), day: t('日') };
  const createLabelGetter = (kind: 'month' | 'day') => (item: number) =>
    monthDayItemLabel(item, { kind, language: i18n.language, suffixes });

  return (
    <View className="w-full flex-row">
      <View
        pointerEvents="none"
        className="absolute inset-x-0 border-y border-text/10"
        style={{ top: WHEEL_PADDING, height: WHEEL_ITEM_HEIGHT }}
      />
      <WheelColumn
        label={t('月')}
        items={MONTHS}
        value={month}
        onChange={(selected) => onChange(createDateWithClampedDay(year, selected, chosenDay))}
        getLabel={createLabelGetter('month')}
      />
      <WheelColumn
        // Mount a new wheel for a month of another length. The old wheel would scroll when its last
        // days disappear, which would count as a choice of the user.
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
