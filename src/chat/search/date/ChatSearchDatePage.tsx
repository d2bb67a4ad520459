import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useState } from 'react';
import { Text, View } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import { MessageRepository, type ChatDateTarget } from '@/store/messages';
import { LoadingState, Navbar } from '@/ui/kit';
import { buildChatCalendarMonths } from '../content/buildChatCalendarMonths';
import { reportSearchFailure } from '../data/reportSearchFailure';
import { useChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking } from '../data/useChatSearchTracking';
import { useSearchScreenColors } from '../rows/useSearchScreenColors';
import { Calendar } from './Calendar';
import { getWeekdayNames } from './calendarNames';

/**
 * Returns the days on which the chat has messages. Reads the messages each time the screen gains
 * focus.
 */
function useChatDateTargets(chatId: string) {
  const [targets, setTargets] = useState<ChatDateTarget[]>([]);
  const [isLoading, setIsLoading] = useState(true);

  useFocusEffect(
    useCallback(() => {
      let isCurrent = true;
      const read = async () => {
        setIsLoading(true);
        try {
          const found = await MessageRepository.getChatDateTargets(chatId);
          if (isCurrent) setTargets(found);
        } catch (error) {
          // After a failure, keep the days from the previous visit, if any. The next visit tries
          // again.
          if (isCurrent) reportSearchFailure(error, 'loadDateTargets', chatId);
        } finally {
          if (isCurrent) setIsLoading(false);
        }
      };
      void read();
      return () => {
        isCurrent = false;
      };
    }, [chatId]),
  );
  return { targets, isLoading };
}

/** A screen with a calendar. A press on a day opens the chat at the first message of that day. */
export function ChatSearchDatePage() {
  const { t } = useTranslation();
  const today = useStartOfToday();
  const context = useChatSearchContext();
  const { trackItemClick } = useChatSearchTracking('CHAT_SEARCH_DATE', context);
  const { openMessage } = useChatSearchResultNavigation(context);
  const { targets, isLoading } = useChatDateTargets(context.chatId);
  const months = useMemo(() => buildChatCalendarMonths(targets, today), [targets, today]);
  const [pressedKey, setPressedKey] = useState<string>();
  // The user may have cleared the chat since the press. Ignore the pressed day if it no longer has
  // messages.
  const existingPressedKey = targets.find(({ dateKey }) => dateKey === pressedKey)?.dateKey;

  const openDay = (dateKey: string, messageId: string) => {
    trackItemClick('date');
    setPressedKey(dateKey);
    openMessage(messageId);
  };

  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t('按日期查找')} />
      <WeekdayRow />
      {isLoading && targets.length === 0 ? (
        <LoadingState />
      ) : (
        <Calendar
          months={months}
          today={today}
          pressedKey={existingPressedKey}
          onPressDay={openDay}
        />
      )}
    </View>
  );
}

function WeekdayRow() {
  const { language } = useTranslation();
  const { line } = useSearchScreenColors();
  return (
    // Hide the weekday names from screen readers, which read the full date of each day.
    <View aria-hidden className="flex-row border-b px-3 pb-2 pt-1" style={{ borderColor: line }}>
      {getWeekdayNames(language).map((name, day) => (
        <Text
          key={day}
          className="flex-1 text-center text-[13px] font-semibold leading-5 text-text/70"
        >
          {name}
        </Text>
      ))}
    </View>
  );
}
