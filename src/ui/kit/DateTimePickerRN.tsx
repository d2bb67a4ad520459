import { format as formatDate } from 'date-fns/format';
import { lazy, Suspense } from 'react';
import { useTranslation } from 'react-i18next';
import { cn, isIos } from '@/core/app';
import { getDateTimePickerLocale } from '@/core/i18n';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Button } from './Button';
import type { DateTimePickerProps } from './dateTimePickerProps';

const InlinePicker = lazy(() => import('@react-native-community/datetimepicker'));

/** A date or time picker. On iOS, it is part of the page. On Android, it is a system dialog. */
export const DateTimePickerRN = (props: DateTimePickerProps) =>
  isIos ? <InlineDateTimePicker {...props} /> : <DateTimeDialogButton {...props} />;

function InlineDateTimePicker({
  value,
  onChange,
  mode,
  display,
  minimumDate,
  maximumDate,
  is24h = false,
}: DateTimePickerProps) {
  const { colors, colorScheme } = useTheme();
  const { i18n } = useTranslation();
  return (
    <Suspense>
      <InlinePicker
        value={value}
        mode={mode}
        display={display?.ios ?? 'inline'}
        minimumDate={minimumDate}
        maximumDate={maximumDate}
        locale={getDateTimePickerLocale(i18n.language, is24h)}
        themeVariant={colorScheme}
        accentColor={rgbToHex(colors.primary)}
        onValueChange={(_event, date) => onChange(date)}
      />
    </Suspense>
  );
}

function DateTimeDialogButton({
  value,
  onChange,
  mode,
  display,
  minimumDate,
  maximumDate,
  format = 'HH:mm',
  is24h = false,
  androidClassName,
  accessibilityLabel,
}: DateTimePickerProps) {
  /**
   * Opens Android's dialog for a date or time. The import needs no error handling, because phones
   * load the module from the app's own files, not from the network.
   */
  const openDialog = async () => {
    const { DateTimePickerAndroid } = await import('@react-native-community/datetimepicker');
    DateTimePickerAndroid.open({
      value,
      mode,
      display: display?.android ?? 'default',
      is24Hour: is24h,
      minimumDate,
      maximumDate,
      onValueChange: (_event, date) => onChange(date),
    });
  };
  const formattedValue = formatDate(value, format);
  return (
    <Button
      text={formattedValue}
      accessibilityLabel={accessibilityLabel}
      // Screen readers read the label instead of the button's text, so pass them the value, too.
      accessibilityValue={{ text: formattedValue }}
      textClassName="text-[18px] text-text"
      className={cn('my-4 min-h-11 rounded-xl bg-cancel/20 px-4 py-2', androidClassName)}
      onPress={() => void openDialog()}
    />
  );
}
