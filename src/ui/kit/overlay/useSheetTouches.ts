import { useState, type RefObject } from 'react';
import type { GestureResponderEvent, View } from 'react-native';

/** Whether the touched element is in a list or text that can scroll vertically. */
function isInScrollView(touched: Element | null): boolean {
  for (let element = touched; element; element = element.parentElement) {
    const { tagName, scrollHeight, clientHeight } = element;
    if (tagName.includes('ScrollView') && scrollHeight > clientHeight + 1) return true;
  }
  return false;
}

/**
 * Reports whether the finger is on a list. A drag should then scroll the list, and not move the
 * sheet as well. Pass the returned handlers to the sheet's content.
 */
export function useSheetTouches(_sheet: RefObject<View | null>, _content: RefObject<View | null>) {
  const [isOnList, setIsOnList] = useState(false);
  // Reset this as soon as the finger lifts. A reset at the next touch would enable the drag gesture
  // too late for that touch.
  const handleTouchEnd = () => setIsOnList(false);
  return {
    isOnList,
    onTouchStart: ({ target }: GestureResponderEvent) =>
      setIsOnList(isInScrollView(target as unknown as Element)),
    onTouchEnd: handleTouchEnd,
    onTouchCancel: handleTouchEnd,
  };
}
