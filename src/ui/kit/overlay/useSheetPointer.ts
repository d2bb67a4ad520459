import { useState, type RefObject } from 'react';
import type { GestureResponderEvent, View } from 'react-native';

/** Whether this stands in something that scrolls up and down. */
function isInList(touched: Element | null): boolean {
  for (let element = touched; element; element = element.parentElement) {
    const { tagName, scrollHeight, clientHeight } = element;
    if (tagName.includes('ScrollView') && scrollHeight > clientHeight + 1) return true;
  }
  return false;
}

/** Leaves a drag to the list on which the finger went down: the sheet would move along with it. */
export function useSheetPointer(_sheet: RefObject<View | null>, _content: RefObject<View | null>) {
  const [isOnList, setIsOnList] = useState(false);
  // The next finger finds the sheet ready: a gesture hears nothing of one that came down before.
  const letGo = () => setIsOnList(false);
  return {
    isOnList,
    onTouchStart: ({ target }: GestureResponderEvent) =>
      setIsOnList(isInList(target as unknown as Element)),
    onTouchEnd: letGo,
    onTouchCancel: letGo,
  };
}
