import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { View } from 'react-native';
import { formatTime } from '@/core/i18n/formatTime';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ChatSystemHintText } from './ChatSystemHint';

function getTodayOrYesterdayTranslationKey(time: number, startOfToday: number): string | undefined {
  const days = differenceInCalendarDays(time, startOfToday);
  if (days === 0) return '今天';
  if (days === -1) return '昨天';
  // A message can have tomorrow's date if the clock of the device that sent the message is fast.
  return days === 1 ? '明天' : undefined;
}

/** The date above the first message of each day. */
export function TimeMsgTag({ time }: { time: number }) {
  const { t } = useTranslation();
  const dayTranslationKey = getTodayOrYesterdayTranslationKey(time, useStartOfToday());
  return (
    <View className="items-center pb-4">
      <View className="rounded-md bg-surface/60 px-2 py-1">
        <ChatSystemHintText type="sm">
          {dayTranslationKey ? t(dayTranslationKey) : formatTime(time, 'MM-DD')}
        </ChatSystemHintText>
      </View>
    </View>
  );
}
