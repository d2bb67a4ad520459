import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { FlatList } from 'react-native';
import type { ChatCalendarMonth } from '../content/buildChatCalendarMonths';
import { getWeekOffset } from './calendarLayout';

/**
 * Scrolls the calendar to today when it opens. When the user returns from a chat, scrolls to the
 * week of the pressed day.
 */
export function useCalendarScroll(months: ChatCalendarMonth[], pressedKey?: string) {
  const navigation = useNavigation();
  const list = useRef<FlatList<ChatCalendarMonth>>(null);
  const [isPositioned, setIsPositioned] = useState(false);
  const offset = pressedKey === undefined ? undefined : getWeekOffset(months, pressedKey);

  const showPressedWeek = () => {
    if (offset !== undefined) list.current?.scrollToOffset({ offset, animated: false });
  };
  // Scroll when the user returns, not at once. Otherwise the day would move while the user is
  // pressing it.
  const showOnReturn = useEffectEvent(showPressedWeek);
  useEffect(() => navigation.addListener('focus', () => showOnReturn()), [navigation]);

  const onContentSizeChange = () => {
    if (offset !== undefined) showPressedWeek();
    else if (!isPositioned) list.current?.scrollToEnd({ animated: false });
    setIsPositioned(true);
  };
  return { list, isPlaced: isPositioned, onContentSizeChange };
}
