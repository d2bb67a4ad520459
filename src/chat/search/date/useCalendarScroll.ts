import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { FlatList } from 'react-native';
import type { ChatCalendarMonth } from '../content/buildChatCalendarMonths';
import { getScrollOffsetForDate } from './calendarLayout';

/**
 * Scrolls the calendar to the current week when the screen opens. When the user comes back from a
 * chat, scrolls to the week of the pressed day.
 */
export function useCalendarScroll(months: ChatCalendarMonth[], pressedKey?: string) {
  const navigation = useNavigation();
  const list = useRef<FlatList<ChatCalendarMonth>>(null);
  const [isPositioned, setIsPositioned] = useState(false);
  const offset = pressedKey === undefined ? undefined : getScrollOffsetForDate(months, pressedKey);

  const showPressedWeek = () => {
    if (offset !== undefined) list.current?.scrollToOffset({ offset, animated: false });
  };
  // Scroll only when the user comes back from the chat. If the calendar scrolled at the moment of
  // the press, the day would move away under the user's finger.
  const showOnReturn = useEffectEvent(showPressedWeek);
  useEffect(() => navigation.addListener('focus', () => showOnReturn()), [navigation]);

  const onContentSizeChange = () => {
    if (offset !== undefined) showPressedWeek();
    else if (!isPositioned) list.current?.scrollToEnd({ animated: false });
    setIsPositioned(true);
  };
  return { list, isPlaced: isPositioned, onContentSizeChange };
}
