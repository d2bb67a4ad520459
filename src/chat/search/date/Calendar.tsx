import { FlatList } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useAppWidth } from '@/ui/kit';
import {
  DAYS_PER_WEEK,
  toDateKey,
  type ChatCalendarMonth,
} from '../content/buildChatCalendarMonths';
import { CalendarMonth } from './CalendarMonth';
import { getMonthLayouts } from './calendarLayout';
import { useCalendarScroll } from './useCalendarScroll';

const CALENDAR_MARGIN = 12;
const DAY_SIZE = 38;

interface CalendarProps {
  /** The months to show. Contains at least one month. */
  months: ChatCalendarMonth[];
  today: number;
  /** The day that the user has pressed most recently. */
  pressedKey?: string;
  onPressDay: (dateKey: string, messageId: string) => void;
}

/**
 * A calendar with the days on which the chat has messages. Opens at the current month. Highlights
 * the pressed day or, before the first press, today.
 */
export function Calendar({ months, today, pressedKey, onPressDay }: CalendarProps) {
  const { language } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const columnWidth = (useAppWidth() - 2 * CALENDAR_MARGIN) / DAYS_PER_WEEK;
  const layouts = getMonthLayouts(months);
  const { list, isPlaced, onContentSizeChange } = useCalendarScroll(months, pressedKey);
  return (
    <FlatList
      ref={list}
      className="flex-1"
      style={{ opacity: isPlaced ? 1 : 0 }}
      contentContainerStyle={{ paddingHorizontal: CALENDAR_MARGIN, paddingBottom: bottom + 16 }}
      showsVerticalScrollIndicator={false}
      data={months}
      keyExtractor={({ key }) => key}
      getItemLayout={(_, index) => ({ index, offset: 0, length: 0, ...layouts[index] })}
      initialScrollIndex={months.length - 1}
      windowSize={5}
      onContentSizeChange={onContentSizeChange}
      renderItem={({ item }) => (
        <CalendarMonth
          month={item}
          selectedKey={pressedKey ?? toDateKey(today)}
          today={today}
          language={language}
          inset={(columnWidth - DAY_SIZE) / 2}
          onPressDay={onPressDay}
        />
      )}
    />
  );
}
