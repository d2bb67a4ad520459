import { format } from 'date-fns/format';
import { isToday } from 'date-fns/isToday';
import { isTomorrow } from 'date-fns/isTomorrow';
import { isYesterday } from 'date-fns/isYesterday';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ChatSystemHintText } from './ChatSystemHint';

function getDayWord(time: number): string | undefined {
  if (isToday(time)) return '今天';
  if (isYesterday(time)) return '昨天';
  // Of a message from a phone whose clock is ahead.
  return isTomorrow(time) ? '明天' : undefined;
}

/** The day on which the messages below it were written. */
export function TimeMsgTag({ time }: { time: number }) {
  const { t } = useTranslation();
  const word = getDayWord(time);
  return (
    <View className="items-center pb-4">
      <View className="rounded-md bg-surface/60 px-2 py-1">
        <ChatSystemHintText type="sm">{word ? t(word) : format(time, 'MM-dd')}</ChatSystemHintText>
      </View>
    </View>
  );
}
