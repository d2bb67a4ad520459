import { useMemo, useState } from 'react';
import { Text, View } from 'react-native';
import { useToday } from '@/core/i18n/useToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import { LoadingState, Navbar } from '@/ui/kit';
import { buildChatCalendarMonths, toDateKey } from '../content/buildChatCalendarMonths';
import { useChatDateTargets } from '../data/useChatDateTargets';
import { useChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking } from '../data/useChatSearchTracking';
import { useSearchColors } from '../rows/useSearchColors';
import { Calendar } from './Calendar';
import { getWeekdayNames } from './calendarNames';

/** Opens a chat at the first message of a day. */
export function ChatSearchDatePage() {
  const { t } = useTranslation();
  const today = useToday();
  const context = useChatSearchContext();
  const { trackItemClick } = useChatSearchTracking('CHAT_SEARCH_DATE', context);
  const { openMessage } = useChatSearchResultNavigation(context);
  const { targets, isLoading } = useChatDateTargets(context.chatId);
  const months = useMemo(() => buildChatCalendarMonths(targets, today), [targets, today]);
  const [tappedKey, setTappedKey] = useState<string>();
  // The chat may have been cleared since.
  const chosenKey = targets.find(({ dateKey }) => dateKey === tappedKey)?.dateKey;

  const openDay = (dateKey: string, messageId: string) => {
    trackItemClick('date');
    setTappedKey(dateKey);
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
          chosenKey={chosenKey}
          selectedKey={chosenKey ?? toDateKey(today)}
          onPressDay={openDay}
        />
      )}
    </View>
  );
}

function WeekdayRow() {
  const { language } = useTranslation();
  const { line } = useSearchColors();
  return (
    // Each day says its whole date.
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
