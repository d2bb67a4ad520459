import { useState } from 'react';
import { View, type GestureResponderEvent } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import type { SheetContentDragAreaProps } from './sheetContentDragAreaProps';

/**
 * React Native's new architecture gives native views the properties of a browser's `Element`, but
 * its types lack them. `tagName` is the name of the native view, such as `RN:ScrollView`.
 */
type NativeElement = Pick<Element, 'tagName' | 'scrollHeight' | 'clientHeight'> & {
  parentElement: NativeElement | null;
};

/** Whether a touch has begun in a list or text that can scroll vertically. */
function isTouchInScrollView({ target }: GestureResponderEvent): boolean {
  let view = target as unknown as NativeElement | null;
  while (view) {
    const canScroll = view.scrollHeight > view.clientHeight + 1;
    if (canScroll && view.tagName.includes('ScrollView')) return true;
    view = view.parentElement;
  }
  return false;
}

/**
 * Lets the user drag a sheet by its content. A drag on a scrollable list scrolls the list instead.
 */
export function SheetContentDragArea({
  createDragGesture,
  canDrag,
  children,
}: SheetContentDragAreaProps) {
  // The gesture must be on when a touch begins. It begins to move the sheet only after the finger has
  // moved some points, so there is time to turn it off for this touch.
  const [isFingerOnList, setIsFingerOnList] = useState(false);
  const handleTouchEnd = () => setIsFingerOnList(false);
  return (
    <GestureDetector gesture={createDragGesture(canDrag && !isFingerOnList)}>
      <View
        className="shrink"
        onTouchStart={(event) => setIsFingerOnList(isTouchInScrollView(event))}
        onTouchEnd={handleTouchEnd}
        onTouchCancel={handleTouchEnd}
      >
        {children}
      </View>
    </GestureDetector>
  );
}
