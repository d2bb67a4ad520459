import { format as formatDate } from 'date-fns/format';
import { parse } from 'date-fns/parse';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { DateTimePickerProps } from './dateTimePickerProps';

const FIELD_FORMATS = { date: 'yyyy-MM-dd', time: 'HH:mm' };

/** A button that opens the browser's date or time picker. */
export function DateTimePickerRN({
  value,
  onChange,
  mode,
  minimumDate,
  maximumDate,
  format = 'HH:mm',
  androidClassName,
  accessibilityLabel,
}: DateTimePickerProps) {
  const fieldFormat = FIELD_FORMATS[mode];
  const formatForField = (date?: Date) => date && formatDate(date, fieldFormat);
  return (
    <View
      className={cn(
        'my-4 min-h-11 items-center justify-center rounded-xl bg-cancel/20 px-4 py-2',
        'outline-2 outline-offset-2 outline-primary focus-within:outline',
        androidClassName,
      )}
    >
      <Text className="text-[18px] font-medium text-text">{formatDate(value, format)}</Text>
      <input
        type={mode}
        aria-label={accessibilityLabel}
        className="absolute inset-0 h-full w-full cursor-pointer rounded-xl opacity-0"
        value={formatForField(value)}
        min={formatForField(minimumDate)}
        max={formatForField(maximumDate)}
        onClick={(event) => event.currentTarget.showPicker()}
        onChange={(event) => {
          // While the user has typed only a part of the date or time, the field's value is empty.
          // Keep the last complete value.
          if (event.target.value) onChange(parse(event.target.value, fieldFormat, value));
        }}
      />
    </View>
  );
}
