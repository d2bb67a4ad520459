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
  // The drag gesture must be enabled when a touch begins. If the touch is on a list, there is still
  // time to disable the gesture, because it moves the sheet only after the finger has moved some
  // points.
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
