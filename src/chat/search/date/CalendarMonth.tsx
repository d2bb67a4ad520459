import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { ChatCalendarDay, ChatCalendarMonth } from '../content/buildChatCalendarMonths';
import { formatFullDate, getMonthName } from './calendarNames';
import { getMonthHeadingHeight, WEEK_HEIGHT } from './calendarLayout';

interface CalendarMonthProps {
  month: ChatCalendarMonth;
  /** The selected day in the format "YYYY-MM-DD". */
  selectedKey: string;
  today: number;
  language: string;
  /**
   * The left padding of the month's name in points. Aligns the name with the numbers of the first
   * column.
   */
  inset: number;
  onPressDay: (dateKey: string, messageId: string) => void;
}

/** One month of the calendar. Only days with messages can be pressed. */
export function CalendarMonth({
  month: { monthStart, days },
  selectedKey,
  today,
  language,
  inset,
  onPressDay,
}: CalendarMonthProps) {
  return (
    <View>
      <View
        className="justify-end pb-1"
        style={{ height: getMonthHeadingHeight(), paddingLeft: inset }}
      >
        <Text role="heading" className="text-[17px] font-semibold leading-[22px] text-text">
          {getMonthName(monthStart, today, language)}
        </Text>
      </View>
      <View className="flex-row flex-wrap">
        {days.map((day, cell) => (
          <View
            key={day?.dateKey ?? cell}
            className="items-center justify-center"
            style={{ width: '14.2857%', height: WEEK_HEIGHT }}
          >
            {day ? (
              <CalendarDay
                day={day}
                isSelected={day.dateKey === selectedKey}
                language={language}
                onPress={onPressDay}
              />
            ) : null}
          </View>
        ))}
      </View>
    </View>
  );
}

interface CalendarDayProps {
  day: ChatCalendarDay;
  isSelected: boolean;
  language: string;
  onPress: CalendarMonthProps['onPressDay'];
}

function CalendarDay({
  day: { day, dateKey, messageId },
  isSelected,
  language,
  onPress,
}: CalendarDayProps) {
  const circleClasses = cn(
    'h-[38px] w-[38px] items-center justify-center rounded-full',
    isSelected && 'bg-primary',
  );
  const number = (
    <Text
      maxFontSizeMultiplier={1.7}
      className={cn(
        'text-[16px] leading-[22px]',
        isSelected ? 'font-bold text-white' : messageId ? 'text-text' : 'text-text-muted/40',
      )}
    >
      {day}
    </Text>
  );
  if (!messageId) return <View className={circleClasses}>{number}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={formatFullDate(dateKey, language)}
      aria-current={isSelected ? 'date' : undefined}
      hitSlop={4}
      onPress={() => onPress(dateKey, messageId)}
      className={cn(circleClasses, !isSelected && 'hover:bg-text/5 active:bg-text/10')}
    >
      {number}
    </Pressable>
  );
}
