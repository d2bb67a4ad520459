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
 * Detects whether the finger is on a scrollable list. If so, a drag must scroll the list, not move
 * the sheet. Pass the returned handlers to the sheet's content. Only the browser version of this
 * hook uses the parameters.
 */
export function useSheetContentDragHandling(
  _sheet: RefObject<View | null>,
  _content: RefObject<View | null>,
) {
  const [isOnList, setIsOnList] = useState(false);
  // Turn the sheet's drag gesture on again when the finger lifts, because the gesture must be on
  // before the next touch begins.
  const handleTouchEnd = () => setIsOnList(false);
  return {
    isOnList,
    onTouchStart: ({ target }: GestureResponderEvent) =>
      setIsOnList(isInScrollView(target as unknown as Element)),
    onTouchEnd: handleTouchEnd,
    onTouchCancel: handleTouchEnd,
  };
}
