import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { BottomSheetWrapper, Button } from '@/ui/kit';
import { MonthDayPicker } from './MonthDayPicker';

/** The date that the wheels show first if the role has no birthday. */
export const DEFAULT_EMPTY_BIRTHDAY = '2000-06-15';

interface MonthDayPickerSheetProps {
  show: boolean;
  onClose: () => void;
  /** The initial date. Must be valid. Its year only determines the length of February. */
  value: Date;
  onConfirm: (value: Date) => void;
  title?: string;
  /**
   * Whether `value` is the role's stored birthday, not a suggestion. If so, the confirm button is
   * disabled until the user selects another date.
   */
  hasCommittedValue?: boolean;
}

const isSameMonthAndDay = (a: Date, b: Date) =>
  a.getMonth() === b.getMonth() && a.getDate() === b.getDate();

export function MonthDayPickerSheet({ show, ...sheet }: MonthDayPickerSheetProps) {
  const { t } = useTranslation();
  const title = sheet.title ?? t('生日');
  return (
    <BottomSheetWrapper
      show={show}
      onClose={sheet.onClose}
      aria-label={title}
      enableContentPanningGesture={false}
      className="px-6 pt-0"
      style={{ height: 338 }}
    >
      <MonthDayPickerForm
        // If the role's birthday changes, mount the form again, so that its wheels show the new date.
        key={`${sheet.value.getMonth()}-${sheet.value.getDate()}`}
        {...sheet}
        title={title}
      />
    </BottomSheetWrapper>
  );
}

/**
 * The content of the sheet. When the sheet closes, this component unmounts, which discards a date
 * that was not confirmed.
 */
function MonthDayPickerForm({
  onClose,
  value,
  onConfirm,
  title,
  hasCommittedValue = false,
}: Omit<MonthDayPickerSheetProps, 'show'>) {
  const { t } = useTranslation();
  const [selectedDate, setSelectedDate] = useState(value);

  const confirm = () => {
    onConfirm(selectedDate);
    onClose();
  };
  return (
    <>
      <View className="min-h-16 w-full flex-row items-center justify-between">
        <Button
          text={t('取消')}
          className="-ml-2 min-h-11 min-w-16 px-2"
          textClassName="text-[16px] leading-6 text-text/70"
          onPress={onClose}
        />
        <Text
          role="heading"
          numberOfLines={1}
          className="shrink text-[18px] font-medium leading-6 text-text"
        >
          {title}
        </Text>
        <Button
          variant="secondary"
          text={t('确认')}
          disabled={hasCommittedValue && isSameMonthAndDay(selectedDate, value)}
          className="h-8 min-w-16 self-center rounded-full px-4 py-1"
          onPress={confirm}
        />
      </View>
      <MonthDayPicker value={selectedDate} onChange={setSelectedDate} />
    </>
  );
}
