import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { FlatList } from 'react-native';
import type { ChatCalendarMonth } from '../content/buildChatCalendarMonths';
import { getWeekOffset } from './calendarLayout';

/**
 * Opens the calendar at today. When the user returns from a chat, shows the week that was pressed.
 */
export function useCalendarScroll(months: ChatCalendarMonth[], pressedKey?: string) {
  const navigation = useNavigation();
  const list = useRef<FlatList<ChatCalendarMonth>>(null);
  const [isPositioned, setIsPlaced] = useState(false);
  const offset = pressedKey === undefined ? undefined : getWeekOffset(months, pressedKey);

  const showPressedWeek = () => {
    if (offset !== undefined) list.current?.scrollToOffset({ offset, animated: false });
  };
  // Scroll on return and not on the press, or the day would move away from the finger.
  const showOnReturn = useEffectEvent(showPressedWeek);
  useEffect(() => navigation.addListener('focus', () => showOnReturn()), [navigation]);

  const onContentSizeChange = () => {
    if (offset !== undefined) showPressedWeek();
    else if (!isPositioned) list.current?.scrollToEnd({ animated: false });
    setIsPlaced(true);
  };
  return { list, isPlaced: isPositioned, onContentSizeChange };
}
