import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { FlatList } from 'react-native';
import type { ChatCalendarMonth } from '../content/buildChatCalendarMonths';
import { getWeekOffset } from './calendarPlaces';

/** Opens the calendar at today, and after a visit to a chat at the week that led there. */
export function useCalendarScroll(months: ChatCalendarMonth[], tappedKey?: string) {
  const navigation = useNavigation();
  const list = useRef<FlatList<ChatCalendarMonth>>(null);
  const [isPlaced, setIsPlaced] = useState(false);
  const offset = tappedKey === undefined ? undefined : getWeekOffset(months, tappedKey);

  const showTappedWeek = () => {
    if (offset !== undefined) list.current?.scrollToOffset({ offset, animated: false });
  };
  // Not with the press itself: the day would leave the finger.
  const showOnReturn = useEffectEvent(showTappedWeek);
  useEffect(() => navigation.addListener('focus', () => showOnReturn()), [navigation]);

  const onContentSizeChange = () => {
    if (offset !== undefined) showTappedWeek();
    else if (!isPlaced) list.current?.scrollToEnd({ animated: false });
    setIsPlaced(true);
  };
  return { list, isPlaced, onContentSizeChange };
}
