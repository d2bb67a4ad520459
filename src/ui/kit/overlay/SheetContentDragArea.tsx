import { useState } from 'react';
import { View, type GestureResponderEvent } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import type { SheetContentDragAreaProps } from './sheetContentDragAreaProps';

/** Whether the touched element is in a list or text that can scroll vertically. */
function isInScrollView(touched: Element | null): boolean {
  for (let element = touched; element; element = element.parentElement) {
    const { tagName, scrollHeight, clientHeight } = element;
    if (tagName.includes('ScrollView') && scrollHeight > clientHeight + 1) return true;
  }
  return false;
}

/**
 * The content of a sheet, by which the user can drag the sheet. A drag on a list scrolls the list
 * instead.
 */
export function SheetContentDragArea({
  createDragGesture,
  canDrag,
  children,
}: SheetContentDragAreaProps) {
  const [isFingerOnList, setIsFingerOnList] = useState(false);
  const handleTouchStart = ({ target }: GestureResponderEvent) =>
    setIsFingerOnList(isInScrollView(target as unknown as Element));
  // Turn the gesture on again when the finger lifts, because it must be on before the next touch
  // begins.
  const handleTouchEnd = () => setIsFingerOnList(false);
  return (
    <GestureDetector gesture={createDragGesture(canDrag && !isFingerOnList)}>
      <View
        className="shrink"
        onTouchStart={handleTouchStart}
        onTouchEnd={handleTouchEnd}
        onTouchCancel={handleTouchEnd}
      >
        {children}
      </View>
    </GestureDetector>
  );
}
